#pragma once

#include "engine/base/WeakCallback.h"

// Whether an edition that ships without part of its art must fetch it now. Only the files on the device decide, so a
// package is fetched once. The split package's `checkDownloadSplitRes` is in Openers.h.
namespace HFunc {

bool getBNeedUpdateRestRes();  // a trial edition that lacks the later campaign's art
// For each tap on a campaign room. True: it has asked, and `done` comes when the package is in place.
bool checkDownloadRestRes(WeakCallback<> done = {});

}  // namespace HFunc
