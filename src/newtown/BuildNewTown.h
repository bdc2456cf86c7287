#pragma once

class Object;

void BuildNewTown(Object& scene);
