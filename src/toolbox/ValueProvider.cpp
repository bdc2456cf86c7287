#include "toolbox/ValueProvider.h"

#include "engine/Log.h"
#include "engine/PerGame.h"

namespace {

using Value = std::variant<double, bool>;

// Calculates a condition. What binds least is read first: || before &&, and so on down to single values.
class Reader {
 public:
  Reader(std::string_view text, const std::map<std::string, double>& names) : text(text), names(names) {}

  Value ReadAll() {
    const Value value = Either();
    if (Next()) Fail("something is left over at");
    return value;
  }

 private:
  [[noreturn]] void Fail(const std::string& problem) const {
    throw std::invalid_argument(fmt::format("{} \"{}\"", problem, text.substr(at)));
  }
  char Next() {
    while (at < text.size() && text[at] == ' ') ++at;
    return at < text.size() ? text[at] : 0;
  }
  bool Takes(std::string_view sign) {
    Next();
    if (!text.substr(at).starts_with(sign)) return false;
    at += sign.size();
    return true;
  }
  template <class T>
  T As(const Value& value) const {
    if (!std::holds_alternative<T>(value)) Fail("numbers and conditions are mixed up before");
    return std::get<T>(value);
  }

  Value Either() {
    Value left = Both();
    while (Takes("||")) {
      const bool right = As<bool>(Both());
      left = As<bool>(left) || right;
    }
    return left;
  }
  Value Both() {
    Value left = Compared();
    while (Takes("&&")) {
      const bool right = As<bool>(Compared());
      left = As<bool>(left) && right;
    }
    return left;
  }
  Value Compared() {
    const Value left = Sum();
    if (Takes("==")) return As<double>(left) == As<double>(Sum());
    if (Takes("!=")) return As<double>(left) != As<double>(Sum());
    if (Takes("<=")) return As<double>(left) <= As<double>(Sum());
    if (Takes(">=")) return As<double>(left) >= As<double>(Sum());
    if (Takes("<")) return As<double>(left) < As<double>(Sum());
    if (Takes(">")) return As<double>(left) > As<double>(Sum());
    return left;
  }
  Value Sum() {
    Value left = Product();
    for (;;) {
      if (Takes("+")) {
        left = As<double>(left) + As<double>(Product());
      } else if (Takes("-")) {
        left = As<double>(left) - As<double>(Product());
      } else {
        return left;
      }
    }
  }
  Value Product() {
    Value left = Single();
    for (;;) {
      if (Takes("*")) {
        left = As<double>(left) * As<double>(Single());
      } else if (Takes("/")) {
        left = As<double>(left) / As<double>(Single());
      } else {
        return left;
      }
    }
  }
  Value Single() {
    if (Takes("-")) return -As<double>(Single());
    if (Takes("!")) return !As<bool>(Single());
    if (Takes("(")) {
      const Value inner = Either();
      if (!Takes(")")) Fail("a bracket is open at");
      return inner;
    }
    const size_t start = (Next(), at);
    while (at < text.size() && (std::isalnum(uint8_t(text[at])) || text[at] == '_' || text[at] == '.')) ++at;
    const std::string word(text.substr(start, at - start));
    if (word.empty()) Fail("a value is missing at");
    if (std::isdigit(uint8_t(word[0]))) return std::stod(word);
    if (word == "true" || word == "false") return word == "true";
    const auto found = names.find(word);
    if (found == names.end()) throw std::invalid_argument(word + " is unknown");
    return found->second;
  }

  std::string_view text;
  const std::map<std::string, double>& names;
  size_t at = 0;
};

}  // namespace

bool Condition::Holds(const GameModel& model) {
  if (!values) values = model;
  if (!values) throw std::invalid_argument("there is no model for \"" + text + '"');
  const Value value = Reader(text, *values).ReadAll();
  if (!std::holds_alternative<bool>(value)) throw std::invalid_argument('"' + text + "\" is a number, no condition");
  return std::get<bool>(value);
}

void LogBrokenCondition(const std::exception& failure) { LogError("condition: {}", failure.what()); }

static PerGame<std::map<std::string, std::shared_ptr<IConfig>>> configs;

void ConfigProvider::Add(std::shared_ptr<IConfig> config) {
  const std::string key = config->Key();
  if (!configs->emplace(key, std::move(config)).second) throw std::invalid_argument("a second configuration " + key);
}
bool ConfigProvider::Contain(const std::string& key) { return configs->contains(key); }
IConfig& ConfigProvider::Get(const std::string& key) { return *configs->at(key); }
bool ConfigProvider::Remove(const std::string& key) { return configs->erase(key) > 0; }
void ConfigProvider::Clear() { configs->clear(); }
