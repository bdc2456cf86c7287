#include <gtest/gtest.h>

#include "economy/IdleCurrency.h"
#include "engine/Log.h"
#include "engine/Record.h"

namespace {

IdleCurrency Ten(int exponent) { return IdleCurrency(1, exponent); }

TEST(IdleCurrency, SumsStopAtZeroAndReachBeyondDoubles) {
  EXPECT_EQ(IdleCurrency(5) - 7, IdleCurrency::Zero);
  EXPECT_EQ(IdleCurrency(5) - Ten(400), IdleCurrency::Zero);
  EXPECT_EQ(Ten(20) + 1, Ten(20));
  EXPECT_EQ(Ten(400) + Ten(20), Ten(400));
  EXPECT_EQ(Ten(200) * Ten(281), Ten(481));
  EXPECT_EQ(Ten(481) / Ten(480), 10);
  EXPECT_EQ(Ten(150) * 1.5 - Ten(150), Ten(149) * 5);
  EXPECT_EQ(IdleCurrency(3) * 0, 0);
  EXPECT_THROW(IdleCurrency(5) / 0, std::domain_error);
  EXPECT_EQ(IdleCurrency(std::nan("")), 0);
  EXPECT_EQ(IdleCurrency(std::numeric_limits<double>::infinity()).RealValue(), std::numeric_limits<double>::max());
}

TEST(IdleCurrency, ComparesAcrossAllSizes) {
  const std::vector<IdleCurrency> ascending = {-Ten(400), -5000,    -5,       0,        0.05,    999,
                                               1000,      Ten(149), Ten(150), Ten(151), Ten(400)};
  for (size_t i = 0; i < ascending.size(); ++i) {
    for (size_t j = 0; j < ascending.size(); ++j) {
      EXPECT_EQ(ascending[i] < ascending[j], i < j) << i << " " << j;
      EXPECT_EQ(ascending[i] == ascending[j], i == j) << i << " " << j;
    }
  }
}

TEST(IdleCurrency, BecomesPlainNumbersOnlyWhenTheyFit) {
  EXPECT_EQ(int(IdleCurrency(29.9)), 29);
  EXPECT_EQ(IdleCurrency(0.05).RealValue(), 0.05);
  EXPECT_THROW(int(IdleCurrency(3e9)), std::overflow_error);
  EXPECT_THROW(double(Ten(400)), std::overflow_error);
  EXPECT_EQ(Ten(400).RealValue(), std::numeric_limits<double>::max());
}

TEST(IdleCurrency, ShowsShortTexts) {
  const std::pair<IdleCurrency, const char*> cases[] = {
      {0, "0"},      {0.0005, "0"},    {12.6, "13"},       {999, "999"},      {999.5, "999.5"},
      {1000, "1K"},  {1234, "1.23K"},  {999'999, "1000K"}, {1e6, "1M"},       {2.5e14, "250T"},
      {1e15, "1aa"}, {Ten(93), "1ba"}, {Ten(150), "1bt"},  {Ten(480), "1fz"}, {Ten(483) * 1.5, "1.5+e483"}};
  for (const auto& [amount, text] : cases) EXPECT_EQ(amount.ToShortString(), text);
  EXPECT_EQ(IdleCurrency(0.5).ToShortString(true, "#.##"), ".5");
  EXPECT_EQ(IdleCurrency(1990).ToShortStringIntRound(false, "#.##"), "1K");
  EXPECT_EQ(IdleCurrency(1990).ToShortStringIntRoundForBizCash("#.##"), "1.99K");
  EXPECT_EQ(IdleCurrency(12.6).ToShortStringIntRoundForBizCash("#.##"), "12");
  EXPECT_EQ(IdleCurrency(2.5e15).ToLongString(), "2.5 Quadrillion");
  EXPECT_EQ(Ten(240).ToLongString(), "1 Novemseptuagintillion");
  EXPECT_EQ(Ten(243).ToLongString(), "1+e243");
  EXPECT_EQ(IdleCurrency(1.5e6).ToExponentForm(), "1.5+e6");
}

TEST(IdleCurrency, SavesReadBackExactly) {
  for (const IdleCurrency amount :
       {IdleCurrency(29), IdleCurrency(0.1), IdleCurrency(12345.67), IdleCurrency(0), Ten(-5), Ten(301) * 7}) {
    IdleCurrency read;
    EXPECT_TRUE(FromJsonText(read, ToJsonText(amount), "save"));
    EXPECT_EQ(read, amount);
    read.SetValueFromString(amount.GetStringForSave());
    EXPECT_EQ(read, amount);
  }
  EXPECT_EQ(ToJsonText(IdleCurrency(2000)), R"({"Value":0.2,"Exp":4})");
  IdleCurrency balance = 7;
  LogCapture log;
  for (const char* bad : {"-1", R"({"Value":-1,"Exp":4})"}) EXPECT_FALSE(FromJsonText(balance, bad, "save"));
  EXPECT_EQ(balance, 7);
  IdleCurrency amount = 7;
  EXPECT_THROW(amount.SetValueFromString("x,3"), std::invalid_argument);
  amount.SetValueFromString("500");
  EXPECT_EQ(amount, 500);
}

}  // namespace
