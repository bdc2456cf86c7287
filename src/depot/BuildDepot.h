#pragma once

class Object;

// The truck depot: garbage trucks, drones, helicopters and the fire brigade.
void BuildDepot(Object& scene);
