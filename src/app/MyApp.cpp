#include "app/MyApp.h"

#include "app/Language/Language.h"
#include "app/LoadFile.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "engine/base/Digest.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/device/Window.h"
#include "engine/text/Fonts.h"
#include "engine/widgets/Layout.h"

namespace {

constexpr char SAVED_DEVICE_ID[] = "deviceId";

std::string textOr(std::string text, std::string_view otherwise) {
    return text.empty() ? std::string(otherwise) : text;
}

void addSearchPaths(TargetSystem system) {
    Files& files = the<Files>();
    files.addSearchPath(files.writable() / UPDATE_FOLDER / "res");
    files.addSearchPath(programFolder() / "res");
    files.addSearchPath(files.writable() / SPLIT_PACKAGE_FOLDER / "res");
    if (system != TargetSystem::desktop) files.addSearchPath(programFolder() / "encodeRes");
}

// A client that kept its old version would be sent the same update again and again.
std::string installedVersion() {
    const Json config = Json::parse(the<Files>().read(UPDATED_CONFIG_FILE).value_or(""));
    return formatText("%.4f", std::max(SHIPPED_VERSION, config["GAME_VERSION"].toReal()));
}

// What a desktop is known by: without it, all players of a server would be one. A device that has logged in before it
// had an id stays without: its server would give it another character.
std::string desktopId() {
    Settings& settings = the<Settings>();
    if (!settings.has(SAVED_DEVICE_ID) && !settings.has(SAVED_OPEN_ID)) settings.set(SAVED_DEVICE_ID, secretHex(16));
    return settings.getText(SAVED_DEVICE_ID);
}

void storeUpdateBlock(const Json& block) {
    the<Settings>().set(SERVERUPDATAINFO, block.orElse(Json::object()).dump());
}

}  // namespace

MyApp::MyApp(AppSettings given)
    : settings(std::move(given)),
      pTag(the<HostBridge>().system()),
      MYPlatform(textOr(the<Settings>().getText("MYPlatform"), settings.defaultEdition)),
      ClientType(textOr(the<Settings>().getText("ClientType"), "ovix")),
      INFOURL(settings.infoUrl) {
    addSearchPaths(pTag);
    the<Director>().onError = [this](const std::string& report) { reportError(report); };
    the<Layouts>().translate = [](std::string_view key) { return Language::getLanText(key); };
    the<Layouts>().font = FONTFAMILYNAME;
    the<Fonts>().alias("brush", "Kaushan Script");
    the<Layouts>().stylesFile = "CSB/Styles";
    the<Window>().enteredBackground.listen(*this, [this] { onEnterBackground(); });
    the<Window>().enteredForeground.listen(*this, [this] { onEnterForeground(); });
}

MyApp::~MyApp() {
    the<Director>().clear();
    login_.clear();
    the<Director>().onError = nullptr;
}

void MyApp::run() {
    the<Window>().keepScreenOn(true);
    if (pTag == TargetSystem::desktop && IDFA.empty()) IDFA = desktopId();
    startOver(makeLogonScene);
}

void MyApp::startOver(Owned<Scene> (*first)()) {
    the<Director>().startOver([this, first] {
        newSession();
        return first();
    });
}

void MyApp::newSession() {
    login_.clear();
    the<Director>().timeScale = 1;
    GAME_VERSION = installedVersion();
    readEdition();
    LoadFile::requireFristLoad(login_.add<Session>());
}

// On Android the host's word holds over the settings store, also when it has none.
void MyApp::readEdition() {
    if (pTag != TargetSystem::android) return;
    const Json edition = the<HostBridge>().call("GetMYPlatform", Json::array({1})).value_or(Json());
    MYPlatform = textOr(edition.toText(), settings.defaultEdition);
}

// The message may hold anything, so only the log gets it.
void MyApp::reportError(const std::string& report) const {
    logError(report);
    const bool onTestServer = !INFOURL.empty() && INFOURL == settings.testInfoUrl;
    if (onTestServer || settings.BTrace) openRules("traceback", report.substr(report.find('\n') + 1));
}

bool MyApp::updateRes(const Json& block) {
    if (!block["package_verison"].exists()) {
        storeUpdateBlock(block);
        return false;
    }
    the<Settings>().set(SAVED_OPEN_ID, "");
    restart(LogonMode::atOnce, block);
    return true;
}

void MyApp::reLogon(LogonMode mode) {
    the<Settings>().set(SAVED_OPEN_ID, "");
    restart(mode, {});
}

void MyApp::reLogin() {
    restart(LogonMode::atOnce, {});
}

void MyApp::restart(LogonMode mode, const Json& updateBlock) {
    Game_FirstLogon = mode;
    storeUpdateBlock(updateBlock);
    the<Settings>().flush();
    startOver(makeUpdateScene);
}
