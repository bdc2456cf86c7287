#include "platform/Journal.h"

#include "engine/Log.h"
#include "engine/PerGame.h"

static PerGame<std::deque<Journal::Entry>> entries;

void Journal::Add(std::string service, std::string name, boost::json::object details) {
  if (entries->size() == 1000) entries->pop_front();
  entries->push_back({std::move(service), std::move(name), std::move(details)});
}

const std::deque<Journal::Entry>& Journal::Entries() { return entries; }

const Journal::Entry* Journal::Find(std::string_view name) {
  const auto found =
      std::find_if(entries->rbegin(), entries->rend(), [&](const Entry& entry) { return entry.name == name; });
  return found == entries->rend() ? nullptr : &*found;
}

int Journal::Count(std::string_view name) {
  return int(std::count_if(entries->begin(), entries->end(), [&](const Entry& entry) { return entry.name == name; }));
}
