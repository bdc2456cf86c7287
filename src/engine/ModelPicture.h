#pragma once

#include "engine/SolidModel.h"

// How a model is taken for a panel or a portrait.
struct ModelShot {
  std::string model;
  // Colours that differ from the file, and parts that stay out of the picture.
  std::map<std::string, Color> paints;
  std::set<std::string> hidden;
  // The part that fills the picture, turned up to the viewer: "head" makes a portrait. Nothing means the whole model.
  std::string focus;
  // Degrees about y: 180 looks straight at the viewer.
  float turn = 140;
  bool hasShadow = true;
  auto operator<=>(const ModelShot&) const = default;
};

// The model on a clear background, as large as fits. The same shot is drawn only once.
std::shared_ptr<const Picture> TakePicture(const ModelShot& shot, int width, int height);
