#pragma once

#include "tutorials/FTUE_Data.h"

// What the guide tells about the first moonstone, and the monument that it opens.
std::vector<FTUE_Data> LearnMoonstones();
