#pragma once

#include <functional>
#include <string_view>

#include "app/Openers/Toast.h"
#include "engine/scene/Scene.h"

class Json;
struct NetDialog;

// The screens and dialogs that the application's frame opens. Each is defined in its screen's own
// room. A feature declares its openers in a small header of its own, in Openers/, with
// forward declarations only: so a new one compiles nothing anew but its callers.

// On the running scene, above its content. The caller removes it.
Node& openConnectDlg(NetDialog);
// The popups for a reply's "lv_up" and "karma_lv_change".
void showUserLvUp(const Json& lvUp);
void showKarmaChange(const Json& changes);
enum class PowerOf { leader, hero };
void showFightPowerChange(int64_t oldPower, int64_t newPower, PowerOf);

// The login road. Downloads the split package where it is missing; then, or at once, goes on.
enum class SplitDownload { login = 1, gacha, dungeon };
void checkDownloadSplitRes(std::function<void()> goOn, SplitDownload);
void loadPurchaseProduct();  // the app store's products, in the background

// Scenes, for the caller to push, or to put in the place of another.
Owned<Scene> makeLogonScene();
Owned<Scene> makeUpdateScene();
Owned<Scene> makeMainScene();
Owned<Scene> makeDungeonScene();
Owned<Scene> makeFightScene();

// The rules of that type; `customText` stands in when the language has none.
void openRules(std::string_view type, std::string_view customText = {});
