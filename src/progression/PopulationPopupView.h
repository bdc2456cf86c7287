#pragma once

#include "progression/PopulationBaseData.h"
#include "ui/AbstractPopup.h"

// The first family of all asks to move in: one of them for nothing, or everybody.
class PopulationPopupView : public AbstractPopup {
 public:
  explicit PopulationPopupView(Family family) : dataArgs(std::move(family)) {}
  std::string screenTitle() const override { return "Population Popup View"; }

 protected:
  void Fill() override;

 private:
  const Family dataArgs;
};
