#pragma once

#include "engine/File.h"
#include "engine/Record.h"

// What designers set lives as data in content/: found beside the program, above it, or where it was built.
class Content {
 public:
  static const Path& Folder();
  static void SetFolder(Path folder);

  // "tuning/camera" is content/tuning/camera.json. Null when it is missing or broken, which is logged once. It
  // stays loaded as long as the process lives.
  static const boost::json::value* Find(const std::string& key);
  static bool Exists(const std::string& key);
  // All keys in a folder of content/, sorted.
  static std::vector<std::string> List(const std::string& folder);

  // Merges the file into the record; what the file leaves out keeps its default. With isWhole the file must name all
  // members that aren't optional.
  template <class T>
  static bool Load(T& record, const std::string& key, bool isWhole = false) {
    const boost::json::value* found = Find(key);
    if (!found) return false;
    const std::string name = key + ".json";
    const Path file = Folder() / name;
    JsonPlace place(name, &file);
    place.isTuning = key.starts_with("tuning/");
    place.isWhole = isWhole;
    try {
      FromJson(record, *found, place);
      return true;
    } catch (const std::exception& problem) {
      place.Complain(problem);
      return false;
    }
  }
};
