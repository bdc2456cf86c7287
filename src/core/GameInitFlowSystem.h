#pragma once

#include "engine/Record.h"
#include "engine/Ref.h"

struct IDataInitialize;
class Object;

// Which modules start up in which chapters, in this order.
struct GameInitFlowData {
  struct Module {
    std::string name;
    int firstChapter = 1, lastChapter = 4;
    FIELDS(name, firstChapter, lastChapter)
  };
  std::vector<Module> modules;
  FIELDS(modules)
};

// Finds the modules of a scene by the names in the chapter's list.
struct GameInitFlowSystem {
  // Names without a module, and modules without a name, are errors in the log. The chapter level counts from 0.
  static std::vector<Ref<IDataInitialize>> GetList(const Object& root, const GameInitFlowData& data, int chapterLevel);
};
