#pragma once

#include "hubs/OrderHub.h"
#include "tutorials/FTUE_Data.h"

// A hub that has just opened: its building is explained, its first client wants little, and the player accepts. The
// last one closes its screen.
std::vector<FTUE_Data> LearnOrders(const Ref<OrderHub>& hub, const std::string& building, std::vector<int> firstOrder,
                                   std::function<void()> closeScreen);
