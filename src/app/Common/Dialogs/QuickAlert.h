#pragma once

#include <string_view>

#include "engine/base/Color.h"
#include "engine/base/Json.h"
#include "engine/base/WeakCallback.h"

// Short messages that need no answer. They lie above everything on the running scene, take no touches and go by
// themselves.
namespace QuickAlert {

enum class Turn { always, oneAtATime };  // the latter does nothing at all while another plain toast shows

// The plain toast, which rises and fades within 2.1 s. `onFinished` comes when it has gone.
void showDlg(std::string_view text, Turn = Turn::always, WeakCallback<> onFinished = {});
void showDlgBombEx(std::string_view text);                                                    // for a lucky result
void showDlgDefault(std::string_view first, std::string_view middle, std::string_view last);  // the middle in gold

// Whether the player has so many diamonds, or so much gold. If not, a toast says so.
bool showDlgCoin(int64_t amount);
bool showDlgGold(int64_t amount);

// The world's news, on the scenes that show it. A segment is "text" or "text|colour".
enum class BannerLine { upper = 1, lower = 2 };
void doBroadcast(const Json& data);  // the lines "1" and "2" of its "notice"
void doOpenBroadcast(const Json& segments, BannerLine);
Color broadCaseColor(std::string_view name);

}  // namespace QuickAlert
