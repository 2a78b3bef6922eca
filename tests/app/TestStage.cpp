#include "app/TestStage.h"

#include "app/Data/Dict/DICT.h"
#include "app/LoadFile.h"
#include "server/ServedTables.h"

TestStage::TestStage(const Options& options) : Stage(options.stage) {
    if (options.beforeApp) options.beforeApp();
    game_.add<MyApp>(options.settings).newSession();
    LoadFile::requireDataLoad(the<Session>());

    const ServedTables tables;
    for (const auto& [name, digest] : tables.checkList().members())
        the<ConfigFunc>().setConfig(name, *Json::read(tables.text(name).value(), name));
    bindTables();
}

void TestStage::setTable(std::string_view name, std::string_view json) {
    the<ConfigFunc>().setConfig(name, *Json::read(json, name));
    bindTables();
}
