#include "app/TestStage.h"

#include "app/LoadFile.h"

TestStage::TestStage(const Options& options) : Stage(options.stage) {
    if (options.beforeApp) options.beforeApp();
    game_.add<MyApp>(options.settings).newSession();
    LoadFile::requireDataLoad(the<Session>());
}
