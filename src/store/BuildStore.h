#pragma once

class Object;

void BuildStore(Object& scene);
