#include "engine/Json.h"

#include <charconv>

#include "engine/Log.h"

namespace json = boost::json;

json::value ParseJson(std::string_view text, std::string_view what) {
  json::stream_parser parser({}, {.max_depth = 64});
  json::error_code failure;
  const size_t read = parser.write_some(text.data(), text.size(), failure);
  if (!failure && text.find_first_not_of(" \t\r\n", read) != text.npos) failure = json::error::extra_data;
  if (!failure) parser.finish(failure);
  if (!failure) return parser.release();
  const size_t line =
      1 + size_t(std::count(text.begin(), text.begin() + std::ptrdiff_t(std::min(read, text.size())), '\n'));
  throw std::runtime_error(fmt::format("{}: line {}: {}", what, line, failure.message()));
}

bool TryParseJson(json::value& into, std::string_view text, std::string_view what) {
  try {
    into = ParseJson(text, what);
    return true;
  } catch (const std::exception& problem) {
    LogError("{}", problem.what());
    return false;
  }
}

namespace {

struct Walker {
  std::string_view text;
  size_t at = 0;

  // Reads the text whose first quote is here, and goes on behind its last one.
  std::string_view PassText() {
    const size_t from = ++at;
    while (at < text.size() && text[at] != '"') at += text[at] == '\\' ? 2 : 1;
    return text.substr(from, std::min(at++, text.size()) - from);
  }
  void PassValue() {
    for (int depth = 0; at < text.size();) {
      const char letter = text[at];
      if (depth == 0 && (letter == ',' || letter == ']' || letter == '}')) return;
      if (letter == '"') {
        PassText();
        continue;
      }
      depth += (letter == '{' || letter == '[') - (letter == '}' || letter == ']');
      ++at;
    }
  }
  void PassSpace() { at = std::min(text.find_first_not_of(" \t\r\n,", at), text.size()); }

  // Goes to the value's part of that name, and answers where that begins.
  std::optional<size_t> Enter(const std::string& step) {
    PassSpace();
    const char open = at < text.size() ? text[at++] : ' ';
    if (open != '{' && open != '[') return {};
    for (int index = 0;; ++index) {
      PassSpace();
      if (at >= text.size() || text[at] == ']' || text[at] == '}') return {};
      const size_t begin = at;
      std::string name = fmt::format("[{}]", index);
      if (open == '{') {
        name = PassText();
        at = std::min(text.find(':', at), text.size() - 1) + 1;
      }
      if (name == step) return begin;
      PassValue();
    }
  }
};

}  // namespace

int FindLine(std::string_view text, const std::vector<std::string>& steps) {
  Walker walker{text};
  size_t found = 0;
  for (const std::string& step : steps) {
    const std::optional<size_t> place = walker.Enter(step);
    if (!place) break;
    found = *place;
  }
  return 1 + int(std::count(text.begin(), text.begin() + std::ptrdiff_t(found), '\n'));
}

double ShortDouble(float value) {
  if (!std::isfinite(value)) return value;
  char text[32];
  const auto end = std::to_chars(text, text + sizeof text, value).ptr;
  double result = 0;
  std::from_chars(text, end, result);
  return result;
}

static void AppendNumber(std::string& out, double value) {
  char text[40];
  const auto end = std::to_chars(text, text + sizeof text, value).ptr;
  out.append(text, end);
  if (std::find_if(text, end, [](char c) { return c == '.' || c == 'e' || c == 'n'; }) == end) out += ".0";
}

std::string NumberText(double value) {
  std::string text;
  AppendNumber(text, value);
  return text;
}

namespace {

struct Writer {
  std::string out;
  JsonStyle style;

  void Line(int depth) {
    if (style.indent == 0) return;
    out += '\n';
    out.append(size_t(depth * style.indent), ' ');
  }

  // The length of the character that begins here, 0 when it is broken.
  static size_t CharacterLength(std::string_view text, size_t at, uint32_t& code) {
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
    const uint8_t first = byte(at);
    const size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    if (length == 0) return 0;
    code = length == 1 ? first : first & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
      if (byte(at + i) >> 6 != 2) return 0;
      code = code << 6 | (byte(at + i) & 0x3F);
    }
    const uint32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = code >= 0xD800 && code < 0xE000;
    return code < smallest[length] || code > 0x10FFFF || isSurrogate ? 0 : length;
  }

  void Escape(uint32_t unit) { fmt::format_to(std::back_inserter(out), "\\u{:04X}", unit); }

  // Copies what comes before the first unusual character and answers where that is. Records are kept as long texts full
  // of quotes; most of a save passes through here.
  size_t CopyPlain(std::string_view text) {
    const size_t start = out.size();
    out.resize(start + 2 * text.size());
    char* to = out.data() + start;
    size_t i = 0;
    for (; i < text.size() && int8_t(text[i]) >= 0x20; ++i) {
      *to = '\\';
      to += text[i] == '"' || text[i] == '\\';
      *to++ = text[i];
    }
    out.resize(size_t(to - out.data()));
    return i;
  }

  void Text(std::string_view text) {
    out += '"';
    size_t plain = CopyPlain(text);
    for (size_t i = plain; i < text.size();) {
      const uint8_t c = uint8_t(text[i]);
      if (c >= 0x20 && c < 0x80 && c != '"' && c != '\\') {
        ++i;
        continue;
      }
      out.append(text, plain, i - plain);
      uint32_t code = 0;
      const size_t length = CharacterLength(text, i, code);
      if (length == 0) code = 0xFFFD;
      if (c == '"' || c == '\\') {
        out += '\\';
        out += char(c);
      } else if (c == '\n') {
        out += "\\n";
      } else if (code < 0x20) {
        Escape(code);
      } else if (!style.ascii) {
        if (length == 0) {
          out += "\xEF\xBF\xBD";
        } else {
          out.append(text, i, length);
        }
      } else if (code < 0x10000) {
        Escape(code);
      } else {
        Escape(0xD800 + ((code - 0x10000) >> 10));
        Escape(0xDC00 + ((code - 0x10000) & 0x3FF));
      }
      i += std::max<size_t>(length, 1);
      plain = i;
    }
    out.append(text, plain, text.size() - plain);
    out += '"';
  }

  void Value(const json::value& value, int depth) {
    switch (value.kind()) {
      case json::kind::null:
        out += "null";
        break;
      case json::kind::bool_:
        out += value.get_bool() ? "true" : "false";
        break;
      case json::kind::int64:
        out += std::to_string(value.get_int64());
        break;
      case json::kind::uint64:
        out += std::to_string(value.get_uint64());
        break;
      case json::kind::double_:
        if (std::isfinite(value.get_double())) {
          AppendNumber(out, value.get_double());
        } else {
          LogError("a number that isn't finite was written as null");
          out += "null";
        }
        break;
      case json::kind::string:
        Text({value.get_string().data(), value.get_string().size()});
        break;
      case json::kind::array: {
        out += '[';
        bool isFirst = true;
        for (const json::value& item : value.get_array()) {
          if (!std::exchange(isFirst, false)) out += ',';
          Line(depth + 1);
          Value(item, depth + 1);
        }
        if (!isFirst) Line(depth);
        out += ']';
        break;
      }
      case json::kind::object: {
        out += '{';
        bool isFirst = true;
        for (const auto& member : value.get_object()) {
          if (!std::exchange(isFirst, false)) out += ',';
          Line(depth + 1);
          Text({member.key().data(), member.key().size()});
          out += style.indent > 0 ? ": " : ":";
          Value(member.value(), depth + 1);
        }
        if (!isFirst) Line(depth);
        out += '}';
        break;
      }
    }
  }
};

}  // namespace

std::string WriteJson(const json::value& value, JsonStyle style) {
  Writer writer{{}, style};
  writer.Value(value, 0);
  return std::move(writer.out);
}
