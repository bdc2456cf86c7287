#pragma once

#include "engine/ModelView.h"
#include "progression/PopulationBaseData.h"
#include "widgets/SpendButton.h"

// The three members of a family, side by side; grey while they haven't asked to move in yet.
class FamilyPicture : public Surface {
 public:
  FamilyPicture(const Family& family, bool isKnown, Vec2 room);
  void OnCreate() override;
  bool Cuts() const override { return true; }

 private:
  const std::string familyId;
  const bool isKnown;
};

// Lets a whole family in for an advert, a ticket or gems, and does what follows.
Ref<StoreBaseButton> AddFamilyButton(Widget& row, const Family& family, PopulationCostType payment,
                                     std::function<void()> done);
// The newest house in which people live.
Ref<Component> FamilyHome();
// For analytics: somebody moved in for nothing.
void ReportFreeFamily(const Family& family);
std::string FamilyName(const std::string& familyId);
// What so many members of a family pay in a minute.
std::string FamilyPay(const Family& family, int members);
