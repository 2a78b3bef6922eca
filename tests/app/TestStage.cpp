#include "app/TestStage.h"

#include "app/LoadFile.h"

TestStage::TestStage() {
    the<Files>().addSearchPath(programFolder() / "res");
    Session& session = game_.add<Session>();
    LoadFile::requireFristLoad(session);
    LoadFile::requireDataLoad(session);
}

TestStage::~TestStage() {
    the<Director>().clear();
}
