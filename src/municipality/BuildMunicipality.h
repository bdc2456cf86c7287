#pragma once

class Object;

// The hired cleaners, drones and helicopters.
void BuildMunicipality(Object& scene);
