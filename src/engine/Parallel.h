#pragma once

// Calls work(0) to work(count - 1), spread over the machine's cores, and returns when all are done. The calls must not touch
// each other's data.
void ParallelFor(int count, const std::function<void(int)>& work);
