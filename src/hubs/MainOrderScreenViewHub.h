#pragma once

#include "hubs/Data_HUB.h"
#include "hubs/MainOrderScreenView.h"

struct MainOrderScreenViewHub : MainOrderScreenView {
  MainOrderScreenViewHub() : MainOrderScreenView(Data_HUB::Instance()->orders) {}
};
