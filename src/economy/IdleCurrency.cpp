/*
 * Handles amounts that outgrow a double, where the inline operators can't finish the work
 * themselves, and turns amounts into texts and stored values. Arithmetic results go through
 * Settle, which picks the one valid pair of amount and tier; comparisons rely on that pair being
 * unique. Shown splits an amount for the display texts, and ToSaved splits it for the save text
 * and the JSON. Reading either form back ends in the constructor with an exponent.
 */
#include "economy/IdleCurrency.h"

#include <charconv>

#include "engine/Enum.h"
#include "engine/Format.h"
#include "engine/Record.h"

// Must agree with limit in the header, which is 10 to this power. Two amounts below 10^150
// multiply to less than 10^300, which still fits a double.
static constexpr int digitsPerTier = 150;

// digits × 10^exponent with one rounding only: 0.29 and 2 give exactly 29.
static double Decimal(double digits, int exponent) {
  // Multiplying instead would round more than once: 0.29 * 100 gives 28.999999999999996.
  char text[48];
  char* end = std::to_chars(text, text + 32, digits).ptr;
  // A number such as 1e+30 brings its own exponent, which is added to the wanted one. The plus is
  // skipped because from_chars doesn't accept it.
  if (char* e = std::find(text, end, 'e'); e != end) {
    int own = 0;
    std::from_chars(e[1] == '+' ? e + 2 : e + 1, end, own);
    exponent += own;
    end = e;
  }
  *end++ = 'e';
  end = std::to_chars(end, text + sizeof text, exponent).ptr;
  double value = 0;
  // from_chars leaves value alone here, so the sign of the exponent has to tell too large from too
  // small.
  if (std::from_chars(text, end, value).ec == std::errc::result_out_of_range) {
    value = exponent > 0 ? std::copysign(std::numeric_limits<double>::max(), digits) : 0;
  }
  return value;
}

// Puts a result into its tier. What isn't above zero is zero.
IdleCurrency IdleCurrency::Settle(double amount, int tier) {
  // Written as a negation so that NaN becomes zero too.
  if (!(amount > 0)) return {};
  // Infinity stays infinite however often it is divided, so the next loop would not end.
  amount = std::min(amount, std::numeric_limits<double>::max());
  // 5e200 in tier 0 becomes 5e50 in tier 1; 0.5 in tier 1 becomes 5e149 in tier 0; 3 in tier -1,
  // as a division can leave it, becomes 3e-150 in tier 0.
  for (; amount >= limit; ++tier) amount /= limit;
  for (; tier > 0 && amount < 1; --tier) amount *= limit;
  for (; tier < 0; ++tier) amount /= limit;
  return Make(amount, tier);
}

// Settle would turn a negative value into zero, so the sign is taken off first and put back after.
IdleCurrency IdleCurrency::Beyond(double value) {
  const IdleCurrency size = Settle(std::abs(value), 0);
  return value < 0 ? -size : size;
}

IdleCurrency::IdleCurrency(double value, int exponent) {
  // Whole tiers are split off so that Decimal gets a small exponent: 2 and 310 give two tiers and
  // 2 × 10^10. A negative exponent makes no tiers and goes to Decimal whole.
  const int tiers = std::max(0, exponent / digitsPerTier);
  const IdleCurrency size = Settle(Decimal(std::abs(value), exponent - tiers * digitsPerTier), tiers);
  *this = value < 0 ? -size : size;
}

// Beside an amount of a larger tier one of a smaller tier is too small to count, except right at the edge between them.
IdleCurrency IdleCurrency::Sum(IdleCurrency a, IdleCurrency b) {
  // After the swap a has the higher tier, and dividing by the limit expresses b in it: 1 in tier 1
  // plus 9e149 in tier 0 is 1.9 in tier 1.
  if (a.tier < b.tier) std::swap(a, b);
  return Settle(a.amount + (a.tier - b.tier > 1 ? 0 : a.tier == b.tier ? b.amount : b.amount / limit), a.tier);
}

IdleCurrency IdleCurrency::Product(IdleCurrency a, IdleCurrency b) {
  return Settle(a.amount * b.amount, a.tier + b.tier);
}

IdleCurrency operator/(IdleCurrency a, IdleCurrency b) {
  if (b.amount == 0) throw std::domain_error("an amount can't be divided by zero");
  // The difference of the tiers may be negative, which Settle resolves.
  return IdleCurrency::Settle(a.amount / b.amount, a.tier - b.tier);
}

bool IdleCurrency::Less(IdleCurrency a, IdleCurrency b) {
  // The amount of the higher tier is larger, or smaller if both are negative. Zero is in the lowest tier.
  if ((a.amount < 0) != (b.amount < 0)) return a.amount < b.amount;
  // Called for different tiers only. With -3e200 in tier 1 and -5 in tier 0 the tier test is false
  // and the sign test true, so -3e200 is less.
  return (a.tier < b.tier) != (a.amount < 0);
}

double IdleCurrency::LargeValue() const {
  // From tier 3 on the power is infinite anyway, so the min changes no result and keeps the
  // whole-number product from overflowing.
  const double value = amount * std::pow(10.0, digitsPerTier * std::min(tier, 3));
  return std::clamp(value, std::numeric_limits<double>::lowest(), std::numeric_limits<double>::max());
}

double IdleCurrency::Checked(double least, double most) const {
  const double value = RealValue();
  // LargeValue gives the largest double for anything beyond it. That would pass the range check
  // for double, so it counts as too large.
  const bool isBeyondDoubles = std::abs(value) == std::numeric_limits<double>::max();
  if (isBeyondDoubles || value < least || value > most)
    throw std::overflow_error("the amount " + ToString() + " is too large here");
  return value;
}

IdleCurrency::Display IdleCurrency::Shown() const {
  const double size = std::abs(amount);
  if (tier == 0 && size < 1000) return {amount, 0};
  // 15200000 has the logarithm 7.18; 7 goes down to 6, and the value shown is 15.2.
  int exponent = int(std::floor(std::log10(size)));
  exponent -= exponent % 3;
  // Has 51 entries because the logarithm of an amount just below 10^150 can round up to 150, which
  // is index 50.
  static const std::array<double, digitsPerTier / 3 + 1> thousands = [] {
    std::array<double, digitsPerTier / 3 + 1> powers;
    for (size_t i = 0; i < powers.size(); ++i) powers[i] = Decimal(1, int(i) * 3);
    return powers;
  }();
  double value = amount / thousands[size_t(exponent / 3)];
  // The logarithm may miss by one right at a power of 1000.
  if (std::abs(value) >= 1000) value /= 1000, exponent += 3;
  if (std::abs(value) < 1) value *= 1000, exponent -= 3;
  return {value, exponent + tier * digitsPerTier};
}

static std::string Suffix(int exponent) {
  if (exponent < 3) return {};
  if (exponent < 15) return std::string(1, "KMBT"[exponent / 3 - 1]);
  if (exponent > 482) return "+e" + std::to_string(exponent);
  // Exponent 15 gives index 0, "aa"; 93 gives 26, "ba"; 480 gives 155, "fz", the last pair before
  // exponents are written out.
  const int index = (exponent - 15) / 3;
  return {char('a' + index / 26), char('a' + index % 26)};
}

static bool IsNothing(double value, int exponent) { return exponent == 0 && value < 0.001 && value > -0.001; }

std::string IdleCurrency::ToShortString(bool isForceDecimal, std::string_view format) const {
  const auto [value, exponent] = Shown();
  if (IsNothing(value, exponent)) return "0";
  return Format(value, !isForceDecimal && exponent == 0 && value <= 999 ? "0" : format) + Suffix(exponent);
}

std::string IdleCurrency::ToShortStringIntRound(bool isForceDecimal, std::string_view format) const {
  const auto [value, exponent] = Shown();
  if (IsNothing(value, exponent)) return "0";
  return Format(std::trunc(value), !isForceDecimal && exponent == 0 && value <= 999 ? "0" : format) + Suffix(exponent);
}

std::string IdleCurrency::ToShortStringIntRoundForBizCash(std::string_view format) const {
  const auto [value, exponent] = Shown();
  // Cutting already makes 0 of an amount between 0 and 1, so IsNothing isn't asked.
  if (exponent == 0 && value <= 999) return Format(std::trunc(value), "0");
  return Format(value, format) + Suffix(exponent);
}

std::string IdleCurrency::GetShortStringSuffix() const { return Suffix(Shown().exponent); }

std::string IdleCurrency::ToLongString() const {
  static const EnumTable names(
      "Thousand, Million, Billion, Trillion, Quadrillion, Quintillion, Sextillion, Septillion, Octillion, Nonillion, "
      "Decillion, Undecillion, Duodecillion, Tredecillion, Quattuordecillion, Quindecillion, Sexdecillion, "
      "Septendecillion, Octodecillion, Novemdecillion, Vigintillion, Unvigintillion, Duovigintillion, "
      "Trevigintillion, Quattuorvigintillion, Quinvigintillion, Sexvigintillion, Septenvigintillion, "
      "Octovigintillion, Novemvigintillion, Trigintillion, Untrigintillion, Duotrigintillion, Tretrigintillion, "
      "Quattuortrigintillion, Quintrigintillion, Sextrigintillion, Septentrigintillion, Octotrigintillion, "
      "Novemtrigintillion, Quadragintillion, Unquadragintillion, Duoquadragintillion, Trequadragintillion, "
      "Quattuorquadragintillion, Quinquadragintillion, Sexquadragintillion, Septenquadragintillion, "
      "Octaquadragintillion, Novemquadragintillion, Quinragintillion, Unquinquagintillion, Duoquinquagintillion, "
      "Trequinquagintillion, Quattuorquinquagintillion, Quinquinquagintillion, Sexquinquagintillion, "
      "Septenquinquagintillion, Octoquinquagintillion, Novemquinquagintillion, Sexagintillion, Unsexagintillion, "
      "Duosexagintillion, Tresexagintillion, Quattuorsexagintillion, Quinsexagintillion, Sexsexagintillion, "
      "Septsexagintillion, Octosexagintillion, Novemsexagintillion, Septuagintillion, Unseptuagintillion, "
      "Duoseptuagintillion, Treseptuagintillion, Quattuorseptuagintillion, Quinseptuagintillion, Sexseptuagintillion, "
      "Septseptuagintillion, Octoseptuagintillion, Novemseptuagintillion");
  const auto [value, exponent] = Shown();
  if (IsNothing(value, exponent)) return "0";
  const std::string number = Format(value, "#.##");
  if (exponent == 0) return number;
  // Exponent 6 gives 6 / 3 - 1 = 1, "Million". Past the last name the exponent itself is written.
  const int name = exponent / 3 - 1;
  return number + (name < int(names.members.size()) ? " " + names.NameOf(name) : "+e" + std::to_string(exponent));
}

std::string IdleCurrency::ToExponentForm() const {
  const auto [value, exponent] = Shown();
  if (IsNothing(value, exponent)) return "0";
  const std::string number = Format(value, "#.##");
  return exponent == 0 ? number : number + "+e" + std::to_string(exponent);
}

IdleCurrency::Saved IdleCurrency::ToSaved() const {
  if (amount == 0) return {0, 0};
  // 1500000 has the logarithm 6.18, so the exponent is 7 and the value 0.15. Where the logarithm
  // misses, the value is worked out again from amount, which avoids a second rounding.
  int exponent = int(std::floor(std::log10(std::abs(amount)))) + 1;
  double value = Decimal(amount, -exponent);
  if (std::abs(value) >= 1) value = Decimal(amount, -++exponent);
  if (std::abs(value) < 0.1) value = Decimal(amount, -(--exponent));
  return {value, exponent + tier * digitsPerTier};
}

std::string IdleCurrency::GetStringForSave() const {
  const auto [value, exponent] = ToSaved();
  return fmt::format("{},{}", value, exponent);
}

void IdleCurrency::SetValueFromString(std::string_view text) {
  const size_t comma = std::min(text.find(','), text.size());
  // Without a comma this is empty; the min keeps substr from throwing over a start past the end.
  const std::string_view exponentText = text.substr(std::min(comma + 1, text.size()));
  double value = 0;
  int exponent = 0;
  const char* valueEnd = text.data() + comma;
  const auto number = std::from_chars(text.data(), valueEnd, value);
  const auto power = std::from_chars(exponentText.data(), exponentText.data() + exponentText.size(), exponent);
  const bool hasPower = comma < text.size();
  // Both parts must be used up to their last character. "5" passes with exponent 0, while "5," and
  // "5x" throw. The old amount stays when this throws.
  if (number.ec != std::errc() || number.ptr != valueEnd || !std::isfinite(value) ||
      (hasPower && (power.ec != std::errc() || power.ptr != exponentText.data() + exponentText.size()))) {
    throw std::invalid_argument("\"" + std::string(text) + "\" is no amount");
  }
  *this = IdleCurrency(value, exponent);
}

boost::json::value IdleCurrency::ToOwnJson() const {
  const auto [value, exponent] = ToSaved();
  return {{"Value", value}, {"Exp", exponent}};
}

// Tuning files may give a plain number.
void IdleCurrency::FromOwnJson(const boost::json::value& json) {
  // Serves the plain number and the Value field alike, so neither may be negative.
  // SetValueFromString does accept a negative amount.
  const auto read = [](const boost::json::value& number) {
    if (ReadNumber(number) < 0) throw WrongValue("an amount can't be below 0");
    return ReadNumber(number);
  };
  if (json.is_number()) {
    *this = read(json);
    return;
  }
  const boost::json::object& object = ReadObject(json);
  const boost::json::value* value = object.if_contains("Value");
  const boost::json::value* exponent = object.if_contains("Exp");
  if (!value) throw WrongValue("an amount needs its Value");
  *this = IdleCurrency(read(*value), exponent ? int(ReadWhole(*exponent, -400, 1'000'000)) : 0);
}
