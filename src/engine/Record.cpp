#include "engine/Record.h"

#include <charconv>

#include "engine/Enum.h"
#include "engine/File.h"
#include "engine/Log.h"

std::string_view FieldVisitor::NextName(std::string_view& names) {
  const size_t first = std::min(names.find_first_not_of(" \n"), names.size());
  const size_t end = std::min(names.find(',', first), names.size());
  std::string_view name = names.substr(first, end - first);
  names.remove_prefix(std::min(end + 1, names.size()));
  isOptional = name.ends_with(')');
  if (isOptional) {
    name.remove_suffix(1);
    name.remove_prefix(name.find('(') + 1);
  }
  return name;
}

void JsonPlace::Complain(const std::exception& problem) const {
  ++complaints;
  std::vector<std::string> steps;
  if (const auto* wrong = dynamic_cast<const WrongValue*>(&problem)) steps = wrong->within;
  const JsonPlace* root = this;
  for (; root->outer; root = root->outer) {
    steps.insert(steps.begin(), root->Step());
  }
  std::string place(root->name);
  if (root->file) place += fmt::format(", line {}", FindLine(ReadFile(*root->file).value_or(""), steps));
  for (size_t i = 0; i < steps.size(); ++i) place += (i > 0 && steps[i].starts_with('[') ? "" : ": ") + steps[i];
  LogError("{}: {}; the old value stays", place, problem.what());
}

static const char* KindName(const boost::json::value& json) {
  switch (json.kind()) {
    case boost::json::kind::null:
      return "nothing";
    case boost::json::kind::bool_:
      return "true or false";
    case boost::json::kind::string:
      return "a text";
    case boost::json::kind::array:
      return "a list";
    case boost::json::kind::object:
      return "an object";
    default:
      return "a number";
  }
}

[[noreturn]] static void Expected(const char* wanted, const boost::json::value& found) {
  throw WrongValue(fmt::format("expected {}, found {}", wanted, KindName(found)));
}

int64_t ReadWhole(const boost::json::value& json, int64_t least, uint64_t most) {
  // Whole numbers may have been written as doubles.
  if (const double* number = json.if_double()) {
    if (*number != std::floor(*number) || std::abs(*number) > 9e15) throw WrongValue("expected a whole number");
    return ReadWhole(int64_t(*number), least, most);
  }
  if (const uint64_t* number = json.if_uint64()) {
    if (*number > most) throw WrongValue(fmt::format("{} is too large", *number));
    return int64_t(*number);
  }
  const int64_t* number = json.if_int64();
  if (!number) Expected("a whole number", json);
  if (*number < least || (*number > 0 && uint64_t(*number) > most))
    throw WrongValue(fmt::format("{} is out of range", *number));
  return *number;
}

int ReadEnum(const boost::json::value& json, const EnumTable& table) {
  const bool isName = json.is_string();
  for (const EnumTable::Member& member : table.members) {
    if (isName ? member.name == json.get_string() : member.value == ReadWhole(json, INT_MIN, INT_MAX))
      return member.value;
  }
  throw WrongValue("unknown " + (isName ? "name " + ReadText(json) : "number " + WriteJson(json)));
}

int64_t ReadWholeKey(const std::string& text) {
  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw WrongValue(fmt::format("the key \"{}\" is no whole number", text));
  return number;
}

double ReadNumber(const boost::json::value& json) {
  if (!json.is_number()) Expected("a number", json);
  const double number = json.to_number<double>();
  if (!std::isfinite(number)) throw WrongValue("the number isn't finite");
  return number;
}

bool ReadFlag(const boost::json::value& json) {
  if (const bool* flag = json.if_bool()) return *flag;
  if (json.is_number()) return ReadNumber(json) != 0;
  Expected("true or false", json);
}

std::string ReadText(const boost::json::value& json) {
  if (const auto* text = json.if_string()) return std::string(text->data(), text->size());
  Expected("a text", json);
}

const boost::json::array& ReadList(const boost::json::value& json) {
  if (const auto* list = json.if_array()) return *list;
  Expected("a list", json);
}

const boost::json::object& ReadObject(const boost::json::value& json) {
  if (const auto* object = json.if_object()) return *object;
  Expected("an object", json);
}
