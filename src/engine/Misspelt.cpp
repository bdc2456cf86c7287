#include "engine/Misspelt.h"

void TellMisspelt(const boost::json::value& written, const boost::json::value& record, const JsonPlace& place) {
  if (written.is_array() && record.is_array()) {
    const boost::json::array &parts = written.get_array(), &known = record.get_array();
    for (size_t i = 0; i < std::min(parts.size(), known.size()); ++i) TellMisspelt(parts[i], known[i], {place, i});
  }
  if (!written.is_object() || !record.is_object()) return;
  for (const auto& [name, value] : written.get_object()) {
    const JsonPlace member(place, std::string_view(name));
    if (const boost::json::value* known = record.get_object().if_contains(name)) {
      TellMisspelt(value, *known, member);
    } else {
      member.Complain(WrongValue("nothing has this name"));
    }
  }
}
