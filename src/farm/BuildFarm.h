#pragma once

class Object;

// Creates all that belongs to the farm, which is there from the second chapter on.
void BuildFarm(Object& scene);
