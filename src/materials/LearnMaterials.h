#pragma once

#include "tutorials/FTUE_Data.h"

// What the guide tells about the materials warehouse, from its building site to the first trucks that leave.
std::vector<FTUE_Data> LearnMaterials(std::function<void()> closeOrders);
