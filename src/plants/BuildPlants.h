#pragma once

class Object;

// The plants that burn, sort and recycle what the town throws away.
void BuildPlants(Object& scene);
