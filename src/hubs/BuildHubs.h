#pragma once

class Object;

// Creates the trash hub of the old town.
void BuildHubs(Object& scene);
