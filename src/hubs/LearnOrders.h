#pragma once

#include "hubs/OrderHub.h"
#include "tutorials/FTUE_Data.h"

// A hub that is given away: the player opens it, its building is explained, its first client wants little, and he
// accepts. The last one closes its screen.
std::vector<FTUE_Data> LearnOrders(const Ref<OrderHub>& hub, const std::string& building, std::vector<int> firstOrder,
                                   std::function<void()> closeScreen);
