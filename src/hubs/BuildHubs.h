#pragma once

class Object;

// Where clients order trash.
void BuildHubs(Object& scene);
