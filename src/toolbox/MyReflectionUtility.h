#pragma once

#include "engine/Json.h"
#include "engine/Log.h"

// Any tree of values as JSON text and back. A broken text throws.
struct MyJsonUtility {
  static std::string encode(const boost::json::value& tree) { return WriteJson(tree); }
  static boost::json::value decode(std::string_view text) { return ParseJson(text, "a JSON text"); }
};

// Makes things by the names of their classes, for those that data names. A class enters once, with the bases under
// which it can be asked for: MyReflectionUtility::Register<OpenGate, ICommandSequenceExecute>("OpenGate").
class MyReflectionUtility {
 public:
  template <class T, class... Bases>
  static void Register(const std::string& typeName) {
    (Makers<Bases>().insert_or_assign(typeName, [] { return std::make_shared<T>(); }), ...);
  }
  // Empty, with an error logged, when there is no such class or it can't be made.
  template <class Base>
  static std::shared_ptr<Base> CreateInstance(const std::string& typeName) {
    try {
      const auto found = Makers<Base>().find(typeName);
      if (found == Makers<Base>().end()) throw std::invalid_argument("there is no such class");
      return found->second();
    } catch (const std::exception& problem) {
      LogError("{} can't be made: {}", typeName, problem.what());
      return {};
    }
  }
  // The names of all that were registered with this base.
  template <class Base>
  static std::vector<std::string> GetClassWithBase() {
    std::vector<std::string> names;
    for (const auto& [name, make] : Makers<Base>()) names.push_back(name);
    return names;
  }

 private:
  template <class Base>
  static auto& Makers() {
    static std::map<std::string, std::function<std::shared_ptr<Base>()>> makers;
    return makers;
  }
};
