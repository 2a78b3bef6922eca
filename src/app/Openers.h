#pragma once

// The screens and dialogs that lower rooms open. Each is defined in its screen's own room, or, until that screen
// exists, in NotBuilt.cpp.
