#pragma once

// A few flags, and whether all or any of them are set: can the player afford an upgrade? At first all are.
class BoolAllWrapper {
 public:
  explicit BoolAllWrapper(int length) : list(size_t(length), char(true)) {}
  bool Get(int index) const { return list.at(size_t(index)); }
  void Set(int index, bool value) { list.at(size_t(index)) = value; }
  bool GetAllValue() const { return std::find(list.begin(), list.end(), false) == list.end(); }
  bool GetAnyValue() const { return std::find(list.begin(), list.end(), true) != list.end(); }

 private:
  std::vector<char> list;
};
