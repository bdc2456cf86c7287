#pragma once

#include "names/DistractionType.h"
#include "tutorials/FTUE_Data.h"

class UpgradeLine;

// What tutorials are made of: where things are, and the usual entries.
struct TutorialEntries {
  static void LookAt(Vec3 place, float size);
  // What stands in town, by its model's name.
  static void LookAtBuilding(const std::string& model);
  static bool IsOpen(const std::string& building);
  // The widget in front that bears this name, as scripts find it.
  static Ref<Component> FindNamed(const std::string& name);
  // The button of an upgrade, wherever it stands.
  static Ref<Component> FindButton(const UpgradeLine& line);

  // The guide has something to tell.
  static FTUE_Data Say(std::string text, TypeOfExpression expression = TypeOfExpression::Talk,
                       std::function<void()> prepare = {});
  // The guide points to the button of this name. Left out if there is none.
  static FTUE_Data Point(std::string text, const std::string& button, std::function<void()> prepare = {});
  // The lock over a building that can be had for nothing.
  static FTUE_Data Unlock(const std::string& building);
  // What a building is good for, told beside it once it has landed.
  static FTUE_Data Explain(const std::string& building);
  // Somebody needs the mayor's help, for one of these reasons: the badge at the screen's edge leads there, and then the
  // player taps the sign.
  static std::vector<FTUE_Data> Help(const std::string& text, std::vector<DistractionType> reasons);
  // An upgrade that is bought until it has this level, or as long as there is money.
  static FTUE_Data Buy(std::string text, std::function<UpgradeLine&()> line, int level, std::function<void()> prepare);
};
