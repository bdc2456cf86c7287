/*
 * Keeps timed multipliers under their ids, in memory and in the save, and folds those of one id
 * into a single factor. Changes are made in the table and written out at once; entries that are
 * over are dropped when their factor is next asked for. Ends are moments on OfferClock, so they
 * are shifted after a calendar change before new ends are added or old ones dropped.
 */
#include "economy/Mults.h"

#include "economy/OfferClock.h"
#include "engine/NumberMarks.h"
#include "save/KeptMoment.h"

namespace {

struct Mult {
  float value = 1;
  double expireTime = 0;
  MultType type = MultType::Additive;

  void VisitFields(FieldVisitor& visitor) {
    static constexpr const char* never = "9999-12-31T23:59:59.9999999";
    std::string date = expireTime == OfferClock::never ? never : DateText(expireTime);
    visitor("Value", value);
    visitor("ExpireTime", date);
    visitor("Type", type);
    // An unreadable date becomes 0, so the entry counts as over once the clock stands at 0 or
    // later.
    expireTime = date == never ? OfferClock::never : ParseDate(date).value_or(0);
  }
};

struct Table {
  Table() { Read(); }
  void Read() { all = stored; }
  void Write() const { stored = all; }
  static inline const SerializeObjectJsonProperty<std::map<std::string, std::vector<Mult>>> stored{"Mults_"};
  std::map<std::string, std::vector<Mult>> all;
};

PerGame<Table> table;

// If the player has changed the calendar, all ends move with it.
void FollowCalendar() {
  static const KeptMoment compared("persistent", "MultsTicks", "MultsRealtime", "MultsBoot");
  const double turned = compared.FollowCalendar();
  if (turned == 0) return;
  for (auto& [id, mults] : table->all) {
    for (Mult& one : mults) one.expireTime += turned;
  }
  table->Write();
}

struct Rate {
  explicit Rate(const std::vector<std::string>& arguments) {
    if (arguments.size() < 3) throw std::invalid_argument("a rate needs its value, minutes, and \"add\" or \"mult\"");
    value = float(ParsePlain(arguments[0]));
    const double minutes = ParsePlain(arguments[1]);
    // 30 minutes give 1800 seconds; a negative number lasts for ever.
    seconds = minutes < 0 ? OfferClock::never : minutes * 60;
    if (arguments[2] != "add" && arguments[2] != "mult")
      throw std::invalid_argument(fmt::format("a rate is \"add\" or \"mult\", not \"{}\"", arguments[2]));
    type = arguments[2] == "add" ? MultType::Additive : MultType::Multiplicative;
  }
  float value;
  double seconds;
  MultType type;
};

}  // namespace

void Mults::Init() {
  // Reading first lets the shift work on the entries just loaded. The other way round it could
  // write an earlier table back over them.
  table->Read();
  FollowCalendar();
}
void Mults::Check(const std::vector<std::string>& arguments) {
  const Rate rate(arguments);
  if (rate.value <= (rate.type == MultType::Additive ? 0 : 1)) throw std::invalid_argument("it raises nothing");
}

void Mults::Add(const std::string& id, const std::vector<std::string>& arguments) {
  const Rate rate(arguments);
  Add(id, rate.value, rate.seconds, rate.type);
}

void Mults::Add(const std::string& id, float value, double seconds, MultType type) {
  // Must come before the new entry, whose end already follows the changed calendar and would
  // otherwise be shifted later as well.
  FollowCalendar();
  table->all[id].push_back({value, OfferClock::Now() + seconds, type});
  table->Write();
}

float Mults::GetTotalMult(const std::string& id) {
  const auto found = table->all.find(id);
  if (found == table->all.end() || found->second.empty()) return 1;
  std::vector<Mult>& mults = found->second;
  const auto isOver = [now = OfferClock::Now()](const Mult& one) { return one.expireTime <= now; };
  if (std::ranges::any_of(mults, isOver)) {
    // An entry may look over just because the calendar was moved ahead, so the ends are corrected
    // before anything is erased.
    FollowCalendar();
    std::erase_if(mults, isOver);
    table->Write();
  }
  // Additive 0.5 and 1 with a multiplier of 2 give (1 + 0.5 + 1) × 2 = 5.
  float product = 1, sum = 1;
  for (const Mult& one : mults) {
    if (one.type == MultType::Additive) {
      sum += one.value;
    } else {
      product *= one.value;
    }
  }
  return product * sum;
}
