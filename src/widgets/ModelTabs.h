#pragma once

#include "engine/ModelView.h"

// One of several models of a thing, such as a truck or a cleaner, and the chapter from which it can be had.
struct ModelTab {
  std::string name;
  const char* model;
  int chapter;
  bool IsAvailable() const;
};

// A tab for each model, under which stand the rows of the chosen one. What comes in a later chapter can be seen
// already.
class ModelTabs : public Column {
 public:
  ModelTabs(std::vector<ModelTab> tabs, std::function<void(size_t)> choose);
  void OnCreate() override;
  // A locked model shows in place of its rows when it comes, beside that chapter's cup: the text "locked" of that
  // table.
  void Show(size_t chosen, const char* table);

  Ref<Column> rows;

 private:
  const std::vector<ModelTab> tabs;
  const std::function<void(size_t)> choose;
  std::vector<Ref<Button>> buttons;
  Ref<Surface> locked;
  Ref<ModelView> lockedModel;
  Ref<Text> lockedText;
};
