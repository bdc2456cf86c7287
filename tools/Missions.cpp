// Writes the missions of all chapters from the table that designers keep: missions. The documents have the form in
// which missions may also come from outside.
//   missions          writes them
//   missions sheet    prints them as the player reads them, to be opened as a table
#include <fstream>

#include "engine/Content.h"
#include "missions/MissionData.h"

using namespace Missions;

// A line of words, some of them with a value: "chapter 2 cash=60,65,70,75,80".
struct Line {
  std::vector<std::string> words;
  OverrideData values;
  explicit Line(const std::string& text) {
    std::istringstream in(text.substr(0, text.find('#')));
    for (std::string word; in >> word;) {
      const size_t sign = word.find('=');
      if (sign == std::string::npos) {
        words.push_back(word);
      } else {
        values[word.substr(0, sign)] = word.substr(sign + 1);
      }
    }
  }
  bool Has(const char* word) const { return std::ranges::find(words, word) != words.end(); }
};

static ConfigReward Reward(const std::string& type, const std::string& amount) { return {type, {amount}, {}}; }

// The numbers of all missions in all chapters: a save knows a mission by its number.
static std::set<std::string> numbers;
static constexpr size_t packSize = 5;

class Chapter {
 public:
  explicit Chapter(const Line& line)
      : number(line.words.at(1)), skipGems(line.values.at("skip_gems")), skipAdverts(line.values.at("skip_adverts")) {
    std::istringstream amounts(line.values.at("cash"));
    for (std::string amount; std::getline(amounts, amount, ',');) cash.push_back(amount);
    if (cash.empty()) throw std::runtime_error("cash has no amount");
  }
  void AddPack(const Line& line) {
    packs.emplace_back();
    for (const auto& [type, amount] : line.values) packs.back().rewards.push_back(Reward(type, amount));
  }
  // "12  truck1_hire 4  wait=60": its number, which stays when others come before it, what is asked, and how much.
  void AddMission(const Line& line) {
    ConfigMission mission{"mission_" + line.words.at(1), "mission_" + line.words.at(0)};
    if (line.words[0].size() > 3) throw std::runtime_error("numbers end at 999");
    if (!numbers.insert(line.words[0]).second) throw std::runtime_error("this number is taken");
    if (packs.back().missions.size() == packSize) throw std::runtime_error("a pack has no room for more");
    const PredefineMissionPattern* pattern = PredefineMissionsData::Get().GetMissionTaskModel(mission.missionPatternId);
    if (!pattern) {
      throw std::runtime_error(line.words[1] + " isn't in patterns.json");
    }
    mission.target = line.words.size() > 2 ? std::max(1.0, std::atof(line.words[2].c_str())) : 1;
    OverrideData& data = mission.overrideData;
    data = {{"direct_hud_claim", "True"},
            {"can_skip_using_gems", "True"},
            {"gem_cost_value_for_skip", skipGems},
            {"can_skip_using_rv", "True"},
            {"rv_cost_value_for_skip", skipAdverts}};
    if (line.values.contains("wait")) data["wait_time"] = line.values.at("wait");
    if (pattern->taskType == TaskType::Unlock) data["highlight_enable"] = "True";
    if (line.Has("last")) data["check_point_mission"] = "True";
    if (line.Has("hand")) data.insert({{"hand_tutorial_enable", "True"}, {"hand_tutorial_wait_time", "20"}});
    // A fixed sum for the first minutes, when cash by the tons collected would be next to nothing.
    if (line.values.contains("fixed")) mission.rewards = Reward("cash-fixed", line.values.at("fixed"));
    // Missions that change the town for all to see bring a moonstone: it counts more than money, which a night brings,
    // too.
    static constexpr TaskType great[] = {TaskType::Unlock, TaskType::TownBuildingPileTask,
                                         TaskType::NewTownBuildingTask};
    if (number != "1" && std::ranges::count(great, pattern->taskType) > 0) mission.rewards = Reward("moonstone", "1");
    missions.push_back(std::move(mission));
    packs.back().missions.push_back(missions.back().localId);
  }
  // Cash for the tons collected so far, more of it in each part of the chapter. Just before the end of chapter 3 nobody
  // is sold more cash, as it stays behind: chapter 4 begins with its own.
  void Write() {
    for (size_t i = 0; i < missions.size(); ++i) {
      if (!missions[i].rewards) missions[i].rewards = Reward("cash-trash", cash[i * cash.size() / missions.size()]);
      const bool isCash = missions[i].rewards->rewardType != "moonstone";
      if (isCash && number == "3" && i + packs.back().missions.size() >= missions.size()) continue;
      missions[i].rewards->overrideData = {{"reward_mul_using_rv", isCash ? "3" : "2"},
                                           {"reward_mul_using_gems", isCash ? "5" : "3"},
                                           {"gem_cost_for_reward_mul", isCash ? "15" : "30"}};
    }
    Save("mission_data_prestige_", "missions", missions);
    Save("Prestige_mission_data_prestige_", "packs", packs);
    fmt::print("Chapter {}: {} missions in {} packs\n", number, missions.size(), packs.size());
  }

 private:
  // Writes one item a line, so that a comparison shows what has changed.
  template <class T>
  void Save(const std::string& name, const char* member, const std::vector<T>& list) {
    std::string text =
        fmt::format("{{\"made_from\": \"table.txt, by build/opt/missions: change it there\", \"{}\": [\n", member);
    for (const T& item : list) text += ToJsonText(item) + (&item == &list.back() ? "\n" : ",\n");
    std::ofstream(Content::Folder() / "missions" / (name + number + ".json")) << text << "]}\n";
  }

  std::string number, skipGems, skipAdverts;
  std::vector<std::string> cash;
  std::vector<ConfigMission> missions;
  std::vector<ConfigMissionsBunchPack> packs;
};

static int PrintSheet() {
  for (const char chapter : {'1', '2', '3', '4'}) {
    const Path file = Content::Folder() / "missions" / fmt::format("mission_data_prestige_{}.json", chapter);
    fmt::print("{}", GetMissionDataInCSVFormat(fmt::format("Chapter {}", chapter), ReadNeededFile(file)));
  }
  return 0;
}

int main(int count, char** words) {
  if (count > 1 && std::string_view(words[1]) == "sheet") return PrintSheet();
  std::istringstream table(ReadNeededFile(Content::Folder() / "missions/table.txt"));
  std::vector<Chapter> chapters;
  std::string text;
  for (int number = 1; std::getline(table, text); ++number) {
    try {
      const Line line(text);
      if (line.words.empty()) continue;
      if (line.words[0] == "chapter") {
        chapters.emplace_back(line);
      } else if (line.words[0] == "pack") {
        chapters.at(chapters.size() - 1).AddPack(line);
      } else {
        chapters.at(chapters.size() - 1).AddMission(line);
      }
    } catch (const std::exception& problem) {
      fmt::print(stderr, "table.txt:{}: {}: {}\n", number, text, problem.what());
      return 1;
    }
  }
  for (Chapter& chapter : chapters) chapter.Write();
}
