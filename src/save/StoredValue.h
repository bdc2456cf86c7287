#pragma once

#include "save/AppStatic.h"

// A value that lives in the store alone, used like a plain member: StoredValue<int> level{"ftue_common", "level"};
template <class T>
class StoredValue {
 public:
  constexpr StoredValue(const char* scope, const char* key, T fallback = {})
      : scope(scope), key(key), fallback(fallback) {}
  T Get() const { return AppStatic::DataSystem().GetValue<T>(scope, key, fallback); }
  operator T() const { return Get(); }
  void operator=(const T& value) const { AppStatic::DataSystem().SetValue(scope, key, value); }

 private:
  const char *scope, *key;
  T fallback;
};

// A yes or no that is kept as 1 or 0; only 1 means yes.
class StoredFlag {
 public:
  constexpr StoredFlag(const char* scope, const char* key) : number(scope, key) {}
  operator bool() const { return number == 1; }
  void operator=(bool value) const { number = int(value); }

 private:
  StoredValue<int> number;
};
