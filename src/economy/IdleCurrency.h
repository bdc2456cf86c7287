#pragma once

// An amount of money, or of anything else that grows without bound. Below 10^150 it is just its double, so whole
// numbers stay exact; beyond that a power of 10^150 stands beside it. Sums, differences and products never fall below
// zero: only negating gives a negative amount.
class IdleCurrency {
 public:
  constexpr IdleCurrency() = default;
  constexpr IdleCurrency(double value) : amount(value) {
    if (!(value > -limit && value < limit)) *this = Beyond(value);
  }
  // value × 10^exponent, as exact as its decimal digits.
  IdleCurrency(double value, int exponent);
  static const IdleCurrency Zero;

  constexpr IdleCurrency& operator+=(IdleCurrency other) {
    const double sum = amount + other.amount;
    if ((tier | other.tier) != 0 || !(sum >= 0 && sum < limit)) [[unlikely]]
      return *this = Sum(*this, other);
    amount = sum;
    return *this;
  }
  friend constexpr IdleCurrency operator+(IdleCurrency a, IdleCurrency b) { return a += b; }
  friend constexpr IdleCurrency operator-(IdleCurrency a, IdleCurrency b) { return a + -b; }
  friend constexpr IdleCurrency operator*(IdleCurrency a, IdleCurrency b) {
    const double product = a.amount * b.amount;
    if ((a.tier | b.tier) != 0 || !(product >= 0 && product < limit)) [[unlikely]]
      return Product(a, b);
    return Make(product, 0);
  }
  // Throws when b is zero.
  friend IdleCurrency operator/(IdleCurrency a, IdleCurrency b);
  constexpr IdleCurrency operator-() const { return Make(-amount, tier); }
  constexpr IdleCurrency& operator-=(IdleCurrency other) { return *this += -other; }
  constexpr IdleCurrency& operator*=(IdleCurrency other) { return *this = *this * other; }

  friend constexpr bool operator==(IdleCurrency a, IdleCurrency b) { return a.amount == b.amount && a.tier == b.tier; }
  friend constexpr bool operator<(IdleCurrency a, IdleCurrency b) {
    return a.tier == b.tier ? a.amount < b.amount : Less(a, b);
  }
  friend constexpr bool operator>(IdleCurrency a, IdleCurrency b) { return b < a; }
  friend constexpr bool operator<=(IdleCurrency a, IdleCurrency b) { return !(b < a); }
  friend constexpr bool operator>=(IdleCurrency a, IdleCurrency b) { return !(a < b); }
  constexpr int Sign() const { return amount > 0 ? 1 : amount < 0 ? -1 : 0; }

  // The largest double when the amount is beyond it.
  constexpr double RealValue() const { return tier == 0 ? amount : LargeValue(); }
  float GetFloat() const { return float(RealValue()); }
  // Throws when the amount doesn't fit into the type; whole types cut off the part behind the point.
  template <class T>
  requires std::is_arithmetic_v<T>
  explicit operator T() const {
    if constexpr (std::is_same_v<T, bool>) {
      return amount != 0;
    } else {
      return T(Checked(double(std::numeric_limits<T>::lowest()), double(std::numeric_limits<T>::max())));
    }
  }
  explicit operator std::string() const { return ToShortString(); }

  // "999", "1.23K", "15.2M", "3aa". Below 1000 whole numbers only, unless forced.
  std::string ToShortString(bool isForceDecimal, std::string_view format) const;
  std::string ToShortString(std::string_view format = "#.##") const { return ToShortString(false, format); }
  std::string ToString() const { return ToShortString(); }
  // "1K" for 1990.
  std::string ToShortStringIntRound(bool isForceDecimal, std::string_view format) const;
  // Whole numbers below 1000 are cut, not rounded: nobody is shown a coin that they don't have.
  std::string ToShortStringIntRoundForBizCash(std::string_view format) const;
  std::string GetShortStringSuffix() const;
  // "1.5 Million"
  std::string ToLongString() const;
  // "1.5+e6"
  std::string ToExponentForm() const;

  // "0.15,7", and back. A broken text throws.
  std::string GetStringForSave() const;
  void SetValueFromString(std::string_view text);

  // {"Value": 0.15, "Exp": 7}, as saves have it.
  boost::json::value ToOwnJson() const;
  void FromOwnJson(const boost::json::value& json);

 private:
  // An amount as players read it: between 1 and 1000 with an exponent of 3, 6, 9, …, or any amount below 1000 with
  // exponent 0.
  struct Display {
    double value;
    int exponent;
  };
  // An amount as saves hold it: a number between 0.1 and 1 with an exponent.
  struct Saved {
    double value;
    int exponent;
  };
  static constexpr double limit = 1e150;

  static constexpr IdleCurrency Make(double amount, int tier) {
    IdleCurrency made;
    made.amount = amount;
    made.tier = tier;
    return made;
  }
  static IdleCurrency Beyond(double value);
  static IdleCurrency Settle(double amount, int tier);
  static IdleCurrency Sum(IdleCurrency a, IdleCurrency b);
  static IdleCurrency Product(IdleCurrency a, IdleCurrency b);
  static bool Less(IdleCurrency a, IdleCurrency b);
  double LargeValue() const;
  double Checked(double least, double most) const;
  Display Shown() const;
  Saved ToSaved() const;

  // The amount is amount × 10^(150 × tier); above tier 0 the first lies between 1 and the limit.
  double amount = 0;
  int tier = 0;
};

inline constexpr IdleCurrency IdleCurrency::Zero{};
