#pragma once

#include "hubs/OrderHub.h"
#include "tutorials/FTUE_Data.h"

// The lesson about a hub that the player gets for nothing: he opens it, hears what it is for, and accepts the small
// first order. Then closeScreen is called.
std::vector<FTUE_Data> LearnOrders(const Ref<OrderHub>& hub, const std::string& building, std::vector<int> firstOrder,
                                   std::function<void()> closeScreen);
