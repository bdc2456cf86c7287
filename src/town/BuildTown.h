#pragma once

class Object;

// The old town: its streets, houses and trash piles.
void BuildTown(Object& scene);
