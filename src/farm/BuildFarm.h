#pragma once

class Object;

// From the composter to the market, from the second chapter on.
void BuildFarm(Object& scene);
