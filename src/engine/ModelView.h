#pragma once

#include "engine/SolidModel.h"
#include "engine/Widget.h"

// Shows a thing of the world in a panel, as it looks in town: a truck to hire, a building to unlock. It is drawn once
// and kept until it changes.
class ModelView : public Widget {
 public:
  // Turned so many degrees about the upright axis.
  explicit ModelView(std::string model, Vec2 size = {160, 160}, float turn = 140);
  void SetModel(const std::string& name);
  // Replaces a colour of the file: "wall", "roof".
  void SetPaint(std::string_view paint, Color color);
  // Fills the picture with one part and turns it up to the viewer: "head" makes a portrait. With room 2 it takes half.
  void SetFocus(std::string_view part, float room = 1);
  // Shows or leaves out a part in the picture. Another model begins with all of its parts.
  void ShowPart(std::string_view part, bool shown);
  // Turns and scales a part, beginning from how it stands in the file: so a face gets its expression.
  void MovePart(std::string_view part, Vec3 turn, Vec3 scale = {1, 1, 1});
  // A locked thing is shown as a grey shape.
  void SetLocked(bool locked);
  void Draw(Canvas& canvas) override;

 private:
  void Render(int pixels);
  ModelLook::PartLook& LookOf(std::string_view part);

  const SolidModel* model;
  ModelLook look;
  float turn;
  int focus = 0;
  float room = 1;
  Picture picture;
  int drawnPixels = 0;
};
