/*
 * Builds and reads tables of delimited text and turns single cells into typed values. LoadCSV()
 * splits the lines, the first going through SetHeader() and the others through AddRow(), and
 * ToString() goes the other way. The column count links them: SetHeader() sets it, a wide row
 * raises it, and it decides how many cells a new row and a written line get.
 */
#include "toolbox/StringBuilderToCSV.h"

#include <charconv>

#include "engine/Letters.h"

bool StringBuilderToCSV::Cell::GetAsBoolean() const {
  const std::string text = LowerCase(Trim(rowValue));
  return text == "true" || text == "1" || text == "yes";
}

// The plain form of a number; empty when it is none.
static std::string PlainNumber(std::string_view written) {
  // Brackets go first, then the currency sign and the commas, so "(¤1,250.50)" ends as "-1250.50".
  std::string text = Trim(written);
  const bool isInBrackets = text.starts_with('(') && text.ends_with(')');
  if (isInBrackets) text = text.substr(1, text.size() - 2);
  if (const size_t sign = text.find("¤"); sign != text.npos) text.erase(sign, std::string_view("¤").size());
  text = Trim(text);
  std::erase(text, ',');
  if (text.ends_with('-') || text.ends_with('+')) std::rotate(text.begin(), text.end() - 1, text.end());
  if (isInBrackets) text.insert(0, "-");
  // Only these characters may pass, which keeps strtod() from reading "inf", "nan" or "0x10".
  return text.find_first_not_of("0123456789.eE+-") == text.npos ? text : "";
}

double StringBuilderToCSV::Cell::GetAsFloat() const {
  const std::string text = PlainNumber(rowValue);
  char* end = nullptr;
  const double number = std::strtod(text.c_str(), &end);
  // Text left over, as in "1.2.3", or an overflow such as "1e999" gives 0.
  return *end || !std::isfinite(number) ? 0 : number;
}

int64_t StringBuilderToCSV::Cell::GetAsLong() const {
  const std::string text = PlainNumber(rowValue);
  int64_t whole = 0;
  // Whole numbers are read directly because a double is exact only up to 2^53. "1e3" and "+5" fail
  // here and take the way over the double.
  const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), whole);
  if (failure == std::errc() && end == text.data() + text.size()) return whole;
  const double number = GetAsFloat();
  // A fraction such as 2.5 gives 0 and isn't rounded. The limit lies just below 2^63, so the cast
  // can't overflow.
  return number == std::trunc(number) && std::abs(number) < 9.2e18 ? int64_t(number) : 0;
}

int StringBuilderToCSV::Cell::GetAsInt() const {
  const int64_t number = GetAsLong();
  return std::in_range<int>(number) ? int(number) : 0;
}

std::optional<double> StringBuilderToCSV::Cell::GetAsDate() const {
  std::string text = Trim(rowValue);
  if (text.size() >= 10 && text[2] == '/' && text[5] == '/') {
    // "12/31/2026 17:04:09" becomes "2026-12-31 17:04:09"; the space turns into a "T" below.
    text = text.substr(6, 4) + "-" + text.substr(0, 2) + "-" + text.substr(3, 2) + text.substr(10);
  }
  if (text.size() == 10) text += " 00:00:00";
  if (text.size() > 10 && text[10] == ' ') text[10] = 'T';
  return ParseDate(text);
}

std::optional<int> StringBuilderToCSV::Cell::FindIn(const EnumTable& names) const {
  const std::string text = LowerCase(Trim(rowValue));
  for (const EnumTable::Member& member : names.members) {
    if (text == LowerCase(member.name) || text == std::to_string(member.value)) return member.value;
  }
  return {};
}

const StringBuilderToCSV::Cell* StringBuilderToCSV::Row::GetValue(std::string_view header) const {
  const auto found = std::find_if(cells.begin(), cells.end(), [&](const Cell& cell) {
    return LowerCase(cell.header) == LowerCase(std::string(header));
  });
  return found == cells.end() ? nullptr : &*found;
}

void StringBuilderToCSV::SetHeader(const std::vector<std::string>& names) {
  headers = names;
  columnCount = names.size();
  AddRow(names);
}

void StringBuilderToCSV::AddRow(const std::vector<std::string>& values) {
  Row row;
  // With the headers A and B and a table widened to three columns, the value "1" alone gives A
  // "1", B "" and Column2 "".
  for (size_t i = 0; i < columnCount; ++i) {
    row.AddCell({i < headers.size() ? headers[i] : fmt::format("Column{}", i), i < values.size() ? values[i] : ""});
  }
  rows.push_back(std::move(row));
}

void StringBuilderToCSV::AddRow(Row row) {
  columnCount = std::max(columnCount, row.CellCount());
  rows.push_back(std::move(row));
}

std::string StringBuilderToCSV::ToString() const {
  std::string text;
  for (const Row& row : rows) {
    // Rows that were added before the table grew are filled up with empty cells here.
    for (size_t i = 0; i < columnCount; ++i) text += (i > 0 ? delimiter : "") + row.GetValue(i).rowValue;
    text += '\n';
  }
  return text;
}

std::vector<std::string> StringBuilderToCSV::Split(std::string_view line) const {
  std::vector<std::string> cells;
  for (size_t next = 0; next != line.npos;) {
    // An empty delimiter can't be searched for, so the whole line is one cell.
    next = delimiter.empty() ? line.npos : line.find(delimiter);
    cells.emplace_back(line.substr(0, next));
    if (next != line.npos) line.remove_prefix(next + delimiter.size());
  }
  return cells;
}

void StringBuilderToCSV::LoadCSV(const std::vector<std::string>& lines) {
  rows.clear();
  for (const std::string& line : lines) {
    if (&line == lines.data()) {
      SetHeader(Split(line));
    } else if (!Trim(line).empty()) {
      std::vector<std::string> values = Split(line);
      for (std::string& value : values) value = Trim(value);
      AddRow(values);
    }
  }
}
