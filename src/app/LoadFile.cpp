#include "app/LoadFile.h"

#include "app/Session.h"

void LoadFile::requireFristLoad(Session&) {}

void LoadFile::requireDataLoad(Session&) {}
