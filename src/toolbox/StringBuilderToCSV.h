#pragma once

#include "engine/Enum.h"
#include "engine/Format.h"

// A table as text: one line for each row, with a tab between the cells unless told otherwise. Nothing is quoted, so
// cells must not hold what separates them.
class StringBuilderToCSV {
 public:
  struct Cell {
    std::string header, rowValue;
    const std::string& GetAsString() const { return rowValue; }
    // "true", "1" and "yes", however they are written.
    bool GetAsBoolean() const;
    // The cell's number, 0 when it has none. It may be written as people do: "1,000", and "(5)" or "5-" for minus five.
    double GetAsFloat() const;
    int64_t GetAsLong() const;
    int GetAsInt() const;
    // Seconds since 1970; a time without a zone counts as UTC. "2026-12-31" and "12/31/2026 17:04:09" are dates too.
    std::optional<double> GetAsDate() const;
    // Finds the enumerator by its name, whatever the case, or by its number; the first one when the cell has neither.
    template <class E>
    E GetAsEnum() const {
      return E(FindIn(EnumTableOf(E())).value_or(0));
    }

   private:
    std::optional<int> FindIn(const EnumTable& names) const;
  };
  struct Row {
    std::vector<Cell> cells;
    void AddCell(Cell cell) { cells.push_back(std::move(cell)); }
    size_t CellCount() const { return cells.size(); }
    // Empty beyond the last one.
    Cell GetValue(size_t index) const { return index < cells.size() ? cells[index] : Cell(); }
    // By name, whatever the case; null when there is none.
    const Cell* GetValue(std::string_view header) const;
  };

  void SetDelimiter(std::string text) { delimiter = std::move(text); }
  // Names the columns. The names also become a row.
  void SetHeader(const std::vector<std::string>& names);
  // As many cells as there are columns: what lacks is empty, what is too much is dropped.
  void AddRow(const std::vector<std::string>& values);
  // Adds the row with all its cells. If it has more than the table has columns, the table gets wider.
  void AddRow(Row row);
  const std::vector<Row>& GetRows() const { return rows; }
  const Row& GetRow(size_t index) const { return rows.at(index); }
  std::string ToString() const;
  // Replaces the table; the first line names the columns.
  void LoadCSV(const std::vector<std::string>& lines);

 private:
  std::vector<std::string> Split(std::string_view line) const;

  std::string delimiter = "\t";
  std::vector<std::string> headers;
  size_t columnCount = 0;
  std::vector<Row> rows;
};
