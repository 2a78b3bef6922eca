// Openers of screens that don't exist yet: each logs its name and calls back at once. Who builds the screen deletes
// its lines here.

#include "app/Openers.h"
