#pragma once

#include "engine/File.h"

// What developers take out of a game and put into another one: files in the folder "exports" beside the save, which
// nobody else may read.
struct ProgressFiles {
  static Path Folder();
  static void Export(const std::string& fileName, const std::string& data);

  // The whole town as a text. Put into somebody else's folder, he stands in the same town a moment later.
  static void ExportUserProgressFile();
  // A text that is no town changes nothing.
  static void ImportProgressFile();
  // Each remote value in a file of its name.
  static void DumpAllRcDataToFolder();

  // Changes what is stored; the town then begins anew from there.
  static void Restart(const std::function<void()>& change);
};
