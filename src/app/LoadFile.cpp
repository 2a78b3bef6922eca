#include "app/LoadFile.h"

#include "app/Data/CfgListData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/UserData.h"
#include "app/Language/LanguageTable.h"
#include "app/Network/ServerClock.h"
#include "app/Session.h"

void LoadFile::requireFristLoad(Session& session) {
    session.add<LanguageTable>(the<Files>());
    session.add<ConfigFunc>();
    session.add<DICT>();
    session.add<ServerClock>();
    session.add<UserData>();
}

void LoadFile::requireDataLoad(Session& session) {
    if (theIfAny<CfgListData>()) return;
    session.add<CfgListData>();
}
