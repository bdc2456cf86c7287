#pragma once

#include "engine/Model.h"
#include "hubs/OrderHub.h"

// What an open hub shows of its orders: a button in the bar, whose label stands in the table "common" under the hub's
// name, a sign over the building, and there too what a claim has paid.
void ShowOrders(const Ref<OrderHub>& orders, const Ref<Model>& building, const char* icon, std::function<void()> open);
