#pragma once

class Object;

// The old town: its streets, houses, trash piles, trucks and the dump yard.
void BuildTown(Object& scene);
