#pragma once

class Object;

// The boats that clean the river, from the second chapter on.
void BuildWater(Object& scene);
