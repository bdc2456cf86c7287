#pragma once

#include "engine/Record.h"
#include "engine/Spline.h"

// What content/towns/NAME_scenery.json says, in the measure of the town's grid.
struct SceneryRecord {
  using Place = std::array<float, 2>;
  // Seen while so many plots are cleared.
  struct Shown {
    int from = 0, until = 99;
    bool At(int cleared) const { return cleared >= from && cleared <= until; }
  };
  // Something flat, in thin sheets: the higher layers lie over the lower ones.
  struct Flat : Shown {
    std::string color = "meadow";
    int layer = 1;
    bool IsWater() const { return color.ends_with("water"); }
  };
  // Something long: a river, a path. It bends gently at its points, and may be broken into dashes.
  struct Strip : Flat {
    std::vector<Place> line;
    float width = 10, bend = 20, dash = 0, gap = 0;
    void Check() const;
    FIELDS(line, width, bend, dash, gap, color, layer, from, until)
  };
  struct Patch : Flat {
    Place at{}, size{10, 10};
    float turn = 0;
    bool round = true;
    // The colour of the furrows of a field.
    std::string rows;
    FIELDS(at, size, turn, color, layer, round, rows, from, until)
  };
  // Trees and the like strewn over an area, wherever there is room.
  struct Wood : Shown {
    Place at{}, size{40, 40};
    int count = 10;
    std::vector<std::string> models{"tree"};
    FIELDS(at, size, count, models, from, until)
  };
  struct Things : Shown {
    std::string model;
    // Where each stands, and how it is turned.
    std::vector<std::array<float, 3>> at;
    float scale = 1;
    FIELDS(model, at, scale, from, until)
  };
  // What moves along a line, there and back: boats, a balloon.
  struct Mover : Shown {
    std::string model;
    std::vector<Place> line;
    float speed = 4, height = 0, scale = 1;
    FIELDS(model, line, speed, height, scale, from, until)
  };
  // Animals that graze on an area.
  struct Herd : Shown {
    std::string model;
    Place at{}, size{20, 20};
    int count = 5;
    FIELDS(model, at, size, count, from, until)
  };
  // The colours and models that take the place of the usual ones. Of all seasons that have begun the last one counts.
  struct Season : Shown {
    int chapter = 1;
    std::map<std::string, std::string> colors;
    std::map<std::string, std::vector<std::string>> models;
    FIELDS(chapter, colors, models, from, until)
  };
  std::vector<Season> seasons;
  std::vector<Strip> strips;
  std::vector<Patch> patches;
  std::vector<Wood> woods;
  std::vector<Things> things;
  // Where people stroll, and the track of the train, which ends where it begins.
  std::vector<std::vector<Place>> walks;
  std::vector<Place> railway;
  Spline Track() const { return Spline(ToWorld(railway), 34); }
  std::vector<Mover> movers;
  std::vector<Herd> herds;
  FIELDS(seasons, strips, patches, woods, things, walks, railway, movers, herds)

  static SceneryRecord Load(const std::string& town);
  // A line of places as it runs through the world.
  static std::vector<Vec3> ToWorld(const std::vector<Place>& line, float height = 0);
};
