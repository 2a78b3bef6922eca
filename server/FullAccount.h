#pragma once

#include "server/Account.h"

// Makes the account that of a veteran at the highest level who has some of everything that the tables hold.
void makeFull(Account&, const Content&);
