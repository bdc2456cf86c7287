#pragma once

class Object;

// The bars, buttons and panels over the town; made last, since they show all others.
void BuildHud(Object& scene);
