#pragma once

// A table as text: one line for each row, with a tab between the cells unless told otherwise. Nothing is quoted, so
// cells must not hold what separates them.
class StringBuilderToCSV {
 public:
  struct Cell {
    std::string header, rowValue;
    // "true", "1" and "yes", however they are written.
    bool GetAsBoolean() const;
    // 0 when it is none; "1,000" is a thousand.
    double GetAsFloat() const;
    int GetAsInt() const;
  };
  struct Row {
    std::vector<Cell> cells;
    // By name, whatever the case; null when there is none.
    const Cell* GetValue(std::string_view header) const;
  };

  void SetDelimiter(std::string text) { delimiter = std::move(text); }
  // Becomes a row of its own.
  void SetHeader(const std::vector<std::string>& names);
  // As many cells as there are columns: what lacks is empty, what is too much is dropped.
  void AddRow(const std::vector<std::string>& values);
  const std::vector<Row>& GetRows() const { return rows; }
  std::string ToString() const;
  // Replaces the table; the first line names the columns.
  void LoadCSV(const std::vector<std::string>& lines);

 private:
  std::vector<std::string> Split(std::string_view line) const;

  std::string delimiter = "\t";
  std::vector<std::string> headers;
  std::vector<Row> rows;
};
