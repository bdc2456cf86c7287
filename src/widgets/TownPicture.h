#pragma once

#include "engine/Model.h"
#include "engine/Widget.h"

// A picture from the town with which a window begins: something that stands there, with all that is around it now. It
// is taken when the window comes up, and costs nothing from then on. A wide window has it beside its content.
//   window->Create<TownPicture>("trash_hub");
class TownPicture : public Widget {
 public:
  // Of all things with that model the first that is there. What the town has none of stands on a lawn of its own.
  explicit TownPicture(std::string model, float height = 340);
  explicit TownPicture(const Ref<Component>& thing, float height = 340);
  // It takes the place of the one before it.
  void OnCreate() override;
  // As it was wanted, wherever it stands.
  float Height() const { return height; }
  void OnEnable() override { picture = {}; }
  void Draw(Canvas& canvas) override;

  // Words at its lower edge, beside somebody so wide. The thing looks out above them.
  Ref<Text> AddBubble(float speaker = 0, float bubbleHeight = 150);

 protected:
  // Fills the picture, which is as large as the view.
  virtual void Take(const View& view);
  // Where the view stands for this place, and for so many world units from its middle to its upper edge.
  void LookAt(View& view, Vec3 place, float around) const;
  void RoundCorners(Picture& picture) const;
  Picture picture;

 private:
  const std::string model;
  const Ref<Component> thing;
  const float height;
  // What words take of its height.
  float wordsHeight = 0;
};
