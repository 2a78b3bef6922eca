#pragma once

#include "server/Routes.h"

// The member "decorations" of the leader's block.
Json decorationRecords(const Account&, const Content&);
