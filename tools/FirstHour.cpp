// Plays a new game with taps alone and prints what was reached when, so that whoever changes the balance sees whether
// something new keeps coming: tools/build opt firsthour && build/opt/firsthour [best|lazy|random] [minutes] [seed]
// The best player buys what pays back soonest, the lazy one does so every ninety seconds only, the last buys anything.
// With a file at the end it also leaves a picture: firsthour best 30 1 docs/town.png renews that of the README.
#include <unistd.h>

#include "economy/DataStructure.h"
#include "economy/Global_Data_Provider.h"
#include "engine/Camera.h"
#include "engine/Screen.h"
#include "engine/Script.h"
#include "plants/Data_incinerator.h"
#include "start/Game.h"
#include "town/Controller_Housing.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/NewTruckHandler.h"
#include "town/TrashPileData.h"
#include "town/View_IndiHousing.h"
#include "ui/SpendButton.h"
#include "ui/UpgradeRow.h"

// --- What an upgrade is worth

// The least of them, or a little less where others are close to it: an upgrade of those helps a little, too.
static double SoftLeast(std::initializer_list<double> values) {
  double sum = 0;
  for (const double value : values) sum += std::pow(std::max(value, 1e-3), -4);
  return std::pow(sum, -0.25);
}

// Tons a minute that can be had from some places, and what they pay.
struct Source {
  double tons = 0, pay = 0;
  void Add(double more, double payPerTon) { tons += more, pay += more * payPerTon; }
  double PayFor(double taken) const { return tons > 0 ? pay / tons * taken : 0; }
};

// What the town earns in a minute, roughly, if this line had one level more. Trash goes from piles and houses through
// the trucks and the yard into the fire, and every step pays. How long drives and walks take was measured in the game.
static double Income(const UpgradeLine* better, bool hasFire) {
  const auto value = [better](const UpgradeLine& line) {
    return line.ValueAt(line.Level() + (&line == better ? 1 : 0)).RealValue();
  };
  Source trucks;
  for (const TruckModel model : {TruckModel::Type1, TruckModel::Type2}) {
    const TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(model);
    const double trips = value(data.hire) * 60 / (50 + 6 / value(data.loadingSpeed));
    trucks.Add(trips * data.tuning.capacity, value(data.earning) / data.tuning.capacity);
  }
  Source bins, piles;
  for (int id = 0; id <= TrashPileData::Instance()->trashPileLimit; ++id) {
    const TrashPileScript& pile = *TrashPileData::Instance()->trashPiles[size_t(id)];
    const HousingCurrentData& house = Controller_Housing::Instance()->GetHousingData(id)->currentData;
    if (pile.isComplete) {
      bins.Add(60 / (value(house.trashGeneration) + 8), value(house.earning));
    } else {
      piles.Add(pile.remainTrashToClean() / 5.0, house.earning.Value().RealValue());
    }
  }
  const CurrentIncineratorData& fire = Data_incinerator::Instance()->currentIncin_data;
  const int fireTrucks = Data_incinerator::Instance()->GetTotalTruckTogenerate() + (&fire.hire == better ? 1 : 0);
  const double cycle = 25 / value(fire.truckSpeed) + 9 + value(fire.processing);
  const double burnt = hasFire ? fireTrucks * value(fire.truckCapacity) * 60 / cycle : 0;
  // The yard hinders nobody until it is nearly full, and more room helps only once.
  const CurrentDumpyardData& yard = Data_DumpYard::Instance()->currentDumpyardData;
  const double capacity = yard.GetFinalCapacityOfManager();
  const double room = (capacity - DumpYard::Instance()->totalDumpCollected) / 4 +
                      (value(yard.capacity) + value(yard.expand) - capacity) / 10;

  const double moved = SoftLeast({trucks.tons, bins.tons + piles.tons, burnt + room});
  // Every other truck goes to a pile as long as there is one.
  const double fromBins = std::min(bins.tons, piles.tons > 0 ? moved / 2 : moved);
  return bins.PayFor(fromBins) + piles.PayFor(moved - fromBins) + trucks.PayFor(moved) + moved * value(yard.earning) +
         (hasFire ? SoftLeast({moved, burnt}) * value(fire.earning) : 0);
}

// --- What there is to see

// Everything in town that a player is proud of, with how far it is.
static std::map<std::string, int> Achievements() {
  std::map<std::string, int> all;
  all["small trucks"] = NewTruckHandler::Instance()->GetData(TruckModel::Type1)->truckCurrentQuantity();
  all["press trucks"] = NewTruckHandler::Instance()->GetData(TruckModel::Type2)->truckCurrentQuantity();
  all["piles cleared"] = TrashPileData::Instance()->currentTrashPile;
  for (const Ref<View_IndiHousing>& house : Controller_Housing::Instance()->listHousingView) {
    // The first one comes with the clean plot.
    const int look = house->ModelName().back() - '1';
    if (look > 1) all["look of " + house->HousingData->currentData.BaseData()._name] = look;
  }
  all["expansions of the yard"] = Data_DumpYard::Instance()->currentDumpyardData.expand.Level();
  all["incinerators"] = Data_incinerator::Instance()->IsUnlocked();
  all["trucks hired for the fire"] = Data_incinerator::Instance()->currentIncin_data.hire.Level();
  return all;
}

static std::string ClockText(double seconds) { return fmt::format("{:3}:{:02}", int(seconds) / 60, int(seconds) % 60); }

// Watches the town, once a second, and writes down what changes.
class Diary {
 public:
  // What the player saves for.
  std::string goal;
  void Watch() {
    const double now = Time::Now(Clock::Real);
    if (now < next) return;
    next = now + 1;
    secondsFull += !Data_DumpYard::Instance()->CanTruckDumpInDumpYard(1);
    secondsIdle += NewTruckHandler::Instance()->truckInWaiting;
    const std::map<std::string, int> seen = Achievements();
    for (const auto& [what, count] : seen) {
      if (known[what] == count) continue;
      fmt::print("{}  {}: {}\n", ClockText(now), what, count);
      if (now - lastNew > longest) longest = now - lastNew, longestFrom = lastNew;
      lastNew = now;
    }
    known = seen;
    if (now >= nextSummary) Sum(now);
  }
  void End() {
    fmt::print("the longest time without anything new: {} from {} on\nlevels:", ClockText(longest),
               ClockText(longestFrom));
    for (const UpgradeLine* line : Global_Data_Provider::Get().GetProperties()) {
      if (line->Level() > 0) fmt::print(" {} {}", EnumName(line->GetRules().id), line->Level());
    }
    fmt::print("\n");
  }

 private:
  void Sum(double now) {
    const DataStructure& wallet = *DataStructure::Instance();
    fmt::print(
        "{}  ${} a minute, ${} unspent for {}; {:.0f} of {:.0f} t in the yard, which was full for {} s; for {} s a "
        "truck had nothing to fetch\n",
        ClockText(now), wallet.avgIncome().ToShortString(), wallet.gameCurrency().ToShortString(), goal,
        DumpYard::Instance()->totalDumpCollected,
        Data_DumpYard::Instance()->currentDumpyardData.GetFinalCapacityOfManager(), std::exchange(secondsFull, 0),
        std::exchange(secondsIdle, 0));
    nextSummary += 300;
  }

  std::map<std::string, int> known;
  double next = 0, nextSummary = 300, lastNew = 0, longest = 0, longestFrom = 0;
  int secondsFull = 0, secondsIdle = 0;
};

// --- Who plays

// Something that the player could buy, and what it would bring in a minute.
struct Wish {
  std::string name;
  Currency currency;
  double price, gain;
  std::function<void()> buy;
  bool IsAffordable() const { return DataStructure::Instance()->CanPay(currency, price); }
};

class Mayor {
 public:
  Mayor(Game& game, std::string style) : game(game), style(std::move(style)) {
    script.frame = [this] {
      this->game.engine.Frame(1.0f / 60);
      if (NewTruckHandler::Instance()) diary.Watch();
    };
  }

  // The town with a panel over it, in the size that the README shows.
  void TakePicture(const Path& file) {
    Leave(8);
    Screen::Resize(540, 960);
    Tap("town");
    script.Wait(1.5f);
    script.Shot(file);
  }

  void Play(double seconds) {
    script.Wait(8);
    while (Time::Now(Clock::Real) < seconds) {
      const std::vector<Wish> wishes = FindWishes();
      const Wish* next = style == "random" ? PickAny(wishes) : PickBest(wishes);
      if (next) next->buy();
      if (!next || style == "lazy") Leave(style == "lazy" ? 90 : game.engine.random.Float(1, 4));
    }
    diary.End();
  }

 private:
  std::vector<Wish> FindWishes() {
    std::vector<Wish> wishes;
    const Data_incinerator& incinerator = *Data_incinerator::Instance();
    const bool hasFire = incinerator.IsUnlocked();
    const double income = Income(nullptr, hasFire);
    const auto add = [&](std::string name, Currency currency, IdleCurrency price, double better,
                         std::function<void()> buy) {
      if (better > income * 1.00001) wishes.push_back({name, currency, price.RealValue(), better - income, buy});
    };
    for (UpgradeLine* line : Global_Data_Provider::Get().GetProperties()) {
      if (line->IsAtMaximum()) continue;
      add(EnumName(line->GetRules().id), line->GetRules().currency, line->Price(), Income(line, hasFire),
          [this, line] { Upgrade(*line); });
    }
    if (!hasFire) {
      const CurrencyCost& cost = incinerator.gate.GetRules().details.unlockCost.front();
      const bool isFree = incinerator.gate.state == UnlockGate::State::Forced;
      add("incinerator", cost.currency, isFree ? 0 : cost.unlockCost, Income(nullptr, true),
          [this] { OpenIncinerator(); });
    }
    return wishes;
  }

  const Wish* PickAny(const std::vector<Wish>& wishes) {
    std::vector<const Wish*> affordable;
    for (const Wish& wish : wishes) {
      if (wish.IsAffordable()) affordable.push_back(&wish);
    }
    return affordable.empty() ? nullptr : game.engine.random.Pick(affordable);
  }

  // What has paid for itself soonest, counted from now: he also saves for it. Gems are spent as they come.
  const Wish* PickBest(const std::vector<Wish>& wishes) {
    const double income = Income(nullptr, true);
    const double cash = DataStructure::Instance()->gameCurrency().RealValue();
    const Wish* best = nullptr;
    double soonest = 1e300;
    for (const Wish& wish : wishes) {
      const bool isForGems = wish.currency == Currency::Gems;
      if (isForGems && (!wish.IsAffordable() || wish.gain < income / 100)) continue;
      const double minutes = isForGems ? 0 : std::max(0.0, wish.price - cash) / income + wish.price / wish.gain;
      if (minutes < soonest) best = &wish, soonest = minutes;
    }
    if (!best) return nullptr;
    diary.goal = fmt::format("{} for {}", best->name, IdleCurrency(best->price).ToShortString());
    return best->IsAffordable() ? best : nullptr;
  }

  // What covers a button, such as an advert, goes away after a while.
  void Tap(const std::string& name) {
    for (int tries = 1;; ++tries) {
      try {
        return script.Tap(name);
      } catch (const std::exception&) {
        if (tries == 10) throw;
        script.Wait(1);
      }
    }
  }

  void Leave(float seconds) {
    if (!std::exchange(openPanel, "").empty()) Tap("Close");
    script.Wait(seconds);
  }

  static Ref<UpgradeRow> FindRow(const UpgradeLine& line) {
    Ref<UpgradeRow> found;
    Ui::Visit([&](Widget& widget) {
      UpgradeRow* row = dynamic_cast<UpgradeRow*>(&widget);
      if (row && row->Shows(line)) found = row;
      return bool(found);
    });
    return found;
  }

  void Upgrade(const UpgradeLine& line) {
    struct Way {
      std::string button;
      // What turns the panel's pages until the line shows.
      std::vector<std::string> pages;
    };
    static const std::vector<std::string> toAnyHouse{"Previous", "Previous", "Previous", "Previous",
                                                     "Next",     "Next",     "Next",     "Next"};
    static const std::map<std::string, Way> ways{{"TruckUIPanel", {"depot", {"Type1", "Type2"}}},
                                                 {"HousingUpgradePanel", {"town", toAnyHouse}},
                                                 {"DumpyardUpgradePanel", {"plants", {"Previous"}}},
                                                 {"IncineratorUpgradePanel", {"plants", {"Next", "Fire", "Trucks"}}}};
    const std::string& panel = line.GetBuilding().screenId;
    const Way& way = ways.at(panel);
    if (panel != openPanel) {
      Leave(0.5f);
      Tap(way.button);
      openPanel = panel;
      script.Wait(0.5f);
    }
    for (const std::string& page : way.pages) {
      if (FindRow(line)) break;
      if (!script.Sees(page)) continue;
      Tap(page);
      script.Wait(0.5f);
    }
    const Ref<UpgradeRow> row = FindRow(line);
    if (!row) throw std::runtime_error(fmt::format("{} isn't to be found", EnumName(line.GetRules().id)));
    // Who comes by seldom holds the button, which buys until the next goal or until the cash is gone.
    if (style == "lazy" && !row->gemButton->IsShown()) return script.Hold(row->button->object->name, 1.5f);
    Tap((row->gemButton->IsShown() ? Ref<Widget>(row->gemButton) : row->button)->object->name);
  }

  // It hangs in town: the player drags the map until it is there.
  void OpenIncinerator() {
    Leave(1);
    const Vec2 middle = Screen::SafeArea().Center();
    for (int drags = 0; drags < 20; ++drags) {
      const Vec2 way = middle - Camera::Active()->ToScreen(Data_incinerator::Instance()->Position());
      if (way.Length() < 300) break;
      const Vec2 half = way * std::min(0.5f, 400 / way.Length());
      script.Drag(middle - half, middle + half);
      script.Wait(0.5f);
    }
    Tap("Unlock incinerator");
    script.Wait(3);
  }

  Game& game;
  const std::string style;
  Script script{game};
  Diary diary;
  std::string openPanel;
};

int main(int count, char** words) {
  const Path folder = std::filesystem::temp_directory_path() / fmt::format("vellumtide-firsthour-{}", getpid());
  int result = 0;
  try {
    Game game({.data = folder, .seed = count > 3 ? std::strtoull(words[3], nullptr, 10) : 1});
    Mayor mayor(game, count > 1 ? words[1] : "best");
    mayor.Play(60 * (count > 2 ? std::atof(words[2]) : 60));
    if (count > 4) mayor.TakePicture(words[4]);
  } catch (const std::exception& problem) {
    fmt::print(stderr, "firsthour: {}\n", problem.what());
    result = 1;
  }
  std::filesystem::remove_all(folder);
  return result;
}
