#pragma once

#include "tutorials/FTUE_Data.h"

// What there is to see in the third chapter's new quarter: the warehouse, the works and the first building site.
std::vector<FTUE_Data> LearnQuarter();

// What the guide tells about the materials warehouse, from its building site to the first trucks that leave.
std::vector<FTUE_Data> LearnMaterials(std::function<void()> closeOrders);
