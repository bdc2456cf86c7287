#pragma once

#include "hubs/OrderHub.h"
#include "tutorials/FTUE_Data.h"

// What tells the farm's two hubs apart: clients order bags of compost at the farm hub and crops at the farmers' market.
HubDescription FarmHubOrders();
HubDescription FarmerMarketOrders();

// A hub that has just opened: its first client wants little, and the player accepts. The last one closes its screen.
std::vector<FTUE_Data> LearnOrders(const Ref<OrderHub>& hub, std::vector<int> firstOrder,
                                   std::function<void()> closeScreen);
