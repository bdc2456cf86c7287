#pragma once

// Calls work(0) to work(count - 1), spread over the machine's cores, and returns when all are done. The calls must not
// touch each other's data.
void ParallelFor(int count, const std::function<void(int)>& work);

// Compiles a function twice: for processors that take eight numbers in one step, and for all others.
#if defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__)
#define WIDE_CLONES __attribute__((target_clones("avx2", "default")))
#else
#define WIDE_CLONES
#endif
