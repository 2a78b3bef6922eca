#include "app/MyApp.h"

#include "app/LoadFile.h"
#include "app/Session.h"
#include "engine/base/Files.h"

MyApp::MyApp(AppSettings given)
    : settings(std::move(given)), MYPlatform(settings.defaultEdition), ClientType("ovix"), INFOURL(settings.infoUrl) {
    Files& files = the<Files>();
    files.addSearchPath(files.writable() / UPDATE_FOLDER / "res");
    files.addSearchPath(programFolder() / "res");
    files.addSearchPath(files.writable() / SPLIT_PACKAGE_FOLDER / "res");
}

MyApp::~MyApp() {
    the<Director>().clear();
    login_.clear();
}

void MyApp::run() {
    the<Director>().startOver([this] {
        newSession();
        return make<Scene>();
    });
}

void MyApp::newSession() {
    login_.clear();
    LoadFile::requireFristLoad(login_.add<Session>());
}

bool MyApp::updateRes(const Json& block) {
    if (!block["package_verison"].exists()) return false;
    reLogon(LogonMode::atOnce);
    return true;
}

void MyApp::reLogon(LogonMode mode) {
    Game_FirstLogon = mode;
    run();
}

void MyApp::reLogin() {
    reLogon(LogonMode::atOnce);
}
