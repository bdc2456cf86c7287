#pragma once

class Object;

// The tutorials; they know all other modules.
void BuildTutorials(Object& scene);
