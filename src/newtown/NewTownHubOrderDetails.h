#pragma once

#include "engine/Widget.h"

// The sign over the materials hub: whether clients wait or there is something to collect, and how much there is of each
// material. In the third chapter that counts what the order needs, in the last one what lies there for the next house.
class NewTownHubOrderDetails : public Pin {
 public:
  explicit NewTownHubOrderDetails(const Ref<Component>& hub) : Pin(hub, {0, 15, 0}, 150) {}
  void OnCreate() override;

 private:
  void Refresh();
  std::string DescribeMaterials() const;

  Ref<Button> alert;
  Ref<Surface> townHubOrderCountObj;
  Ref<Text> alertText, counts;
};
