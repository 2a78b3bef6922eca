#pragma once

#include <vector>

class BaseSoldier;

// Units as a query found them. The pointers hold until the frame's end, whoever dies meanwhile; what is kept longer is
// a `Weak<BaseSoldier>`.
using Soldiers = std::vector<BaseSoldier*>;
