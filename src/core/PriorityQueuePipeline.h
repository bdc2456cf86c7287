#pragma once

// Popups that must not overlap take turns here: the lowest rank first, and among equals who came first.
class PriorityQueuePipeline {
 public:
  // A popup keeps its item while it is shown and ends it when it closes. An item that nobody keeps any more has ended
  // too, so a popup that is destroyed never blocks the next one.
  class PipelineItem : public std::enable_shared_from_this<PipelineItem> {
   public:
    explicit PipelineItem(PriorityQueuePipeline& pipeline) : pipeline(pipeline) {}
    void AddToQueue() { pipeline.AddToQueue(shared_from_this()); }
    void End() { pipeline.RemoveFromQueue(shared_from_this()); }
    // Waiting, not running.
    bool CheckIsItemInQueue() const;

    std::string pipeline_Id;
    int rank = 0;
    std::function<void(const std::shared_ptr<PipelineItem>&)> onStart, onEnd;

   private:
    PriorityQueuePipeline& pipeline;
  };
  using Item = std::shared_ptr<PipelineItem>;

  Item GetNewQueueItem() { return std::make_shared<PipelineItem>(*this); }
  void AddToQueue(const Item& item);
  void RemoveFromQueue(const Item& item);
  void StartPipeline(bool isStart);
  // Whether it was started, not whether an item runs.
  bool IsRunning() const { return _isRunning; }
  void Clear() { queue.clear(); }
  // Starts the next item if none runs.
  void CheckAndExecute();

 private:
  std::vector<Item> queue;
  std::weak_ptr<PipelineItem> _currentRunningItem;
  bool _isRunning = false;
};
