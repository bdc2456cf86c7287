#pragma once

#include "engine/File.h"

// What developers take out of a game and put into another one: files in the folder "exports" beside the save, which
// nobody else may read.
struct ProgressFiles {
  static Path Folder();
  static void Export(const std::string& fileName, const std::string& data);

  // Writes the whole town into a file. A colleague who imports that file goes on in the same town.
  static void ExportUserProgressFile();
  // If the file holds no town, nothing changes.
  static void ImportProgressFile();
  // Each remote value in a file of its name.
  static void DumpAllRcDataToFolder();

  // Changes what is stored; the town then begins anew from there.
  static void Restart(const std::function<void()>& change);
};
