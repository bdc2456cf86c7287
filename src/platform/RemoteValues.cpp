#include "platform/RemoteValues.h"

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/File.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "engine/Record.h"
#include "platform/Journal.h"

static Path RemoteFile() { return Engine::Get().options.data / "remote.json"; }

namespace {

struct Values {
  Values() { Read(); }
  bool Read() {
    const Path file = RemoteFile();
    const std::optional<std::string> text = ReadFile(file);
    boost::json::value read = boost::json::object();
    if (text && !TryParseJson(read, *text, file.string())) return false;
    if (!read.is_object()) {
      LogError("{}: expected an object with a member for each value", file.string());
      return false;
    }
    members = std::move(read.get_object());
    return true;
  }
  boost::json::object members;
};

PerGame<Values> values;

template <class T, class Read>
T ReadOr(std::string_view key, T fallback, Read read) {
  const boost::json::value* found = values->members.if_contains(key);
  if (!found || found->is_null()) return fallback;
  try {
    return T(read(*found));
  } catch (const WrongValue& problem) {
    LogError("remote.json: {}: {}", key, problem.what());
    return fallback;
  }
}

}  // namespace

Answer<> RemoteValues::Fetch(const boost::json::object& playerAttributes) {
  Journal::Add("publisher", "remote_fetch", playerAttributes);
  const Answer<> answer;
  if (values->Read()) {
    // To try out a service that never answers.
    if (!Flag("stays_silent")) answer.Give();
  } else {
    answer.Fail({ServiceFailure::Kind::Refused, "the remote values can't be read"});
  }
  return answer;
}

bool RemoteValues::Has(std::string_view key) { return values->members.contains(key); }

std::vector<std::string> RemoteValues::Keys() {
  std::vector<std::string> keys;
  for (const auto& member : values->members) keys.emplace_back(member.key());
  return keys;
}

bool RemoteValues::Flag(std::string_view key, bool fallback) { return ReadOr(key, fallback, ReadFlag); }

int RemoteValues::Int(std::string_view key, int fallback) {
  return ReadOr(key, fallback, [](const boost::json::value& json) {
    return ReadWhole(json, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
  });
}

double RemoteValues::Number(std::string_view key, double fallback) { return ReadOr(key, fallback, ReadNumber); }
std::string RemoteValues::Text(std::string_view key, std::string fallback) {
  return ReadOr(key, std::move(fallback), ReadText);
}

std::string RemoteValues::Json(std::string_view key, std::string fallback) {
  return ReadOr(key, std::move(fallback),
                [](const boost::json::value& json) { return json.is_string() ? ReadText(json) : WriteJson(json); });
}

RemoteValues::Source RemoteValues::Find(const std::string& key, bool onlyForEverybody) {
  if (const boost::json::value* const own = onlyForEverybody ? nullptr : values->members.if_contains(key)) {
    // Some records in remote.json are written as texts.
    boost::json::value json = *own;
    if (own->is_string()) TryParseJson(json, ReadText(*own), "remote.json: " + key);
    return {json, RemoteFile(), key};
  }
  const std::string place = "remote/" + key;
  if (!Content::Exists(place)) return {};
  const boost::json::value* const found = Content::Find(place);
  return {found ? *found : boost::json::value(), Content::Folder() / (place + ".json"), ""};
}

std::string RemoteValues::Environment() { return Text("environment", "local"); }
