#pragma once

#include "engine/SolidModel.h"
#include "engine/Widget.h"

// Marrowby along one street: ahead of the truck it lies in trash, and behind it everything lives again. The truck is as
// far as the loading is.
class LoadingPicture : public Widget {
 public:
  LoadingPicture();
  void Set(float part) { truck = part; }
  void LetTouchesThrough() { isSolid = false; }
  bool TakesTouch() const override { return isSolid; }
  void Draw(Canvas& canvas) override;

 private:
  // A place in the picture: what stands there at first, and what stands there once the truck has passed.
  struct Place {
    std::string before, after;
    Vec3 at;
    float turn;
    // How far the change was when "faces" were built; below 0 if they never were.
    float change = -1;
    FaceList faces;
  };
  // Along the street and away from it, towards the viewer.
  static Vec3 At(float along, float aside);
  void BuildScenery();
  void BuildTown();
  void Update(Place& place) const;

  float truck = 0;
  bool isSolid = true;
  FaceList scenery;
  std::vector<Place> places;
  Raster raster;
  Picture picture;
};
