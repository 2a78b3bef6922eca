/*
 * Serves the host's requests on a desktop through SDL: the browser opens addresses, leaving is a
 * quit event, and alerts are message boxes.
 */
#include "engine/device/DesktopHost.h"

#include <SDL.h>

#include "engine/base/Log.h"
#include "engine/base/Url.h"

// The address may come from a server, and the desktop would just as well open a local file or start a program.
void DesktopHost::openUrl(const std::string& address) {
    const auto url = Url::parse(address);
    if (!url || (url->scheme != "http" && url->scheme != "https")) return logWarning("not a web address: not opened");
    if (SDL_OpenURL(address.c_str()) != 0) logWarning(std::string("no browser: ") + SDL_GetError());
}

void DesktopHost::exit() {
    SDL_Event quit{.type = SDL_QUIT};
    SDL_PushEvent(&quit);
}

void DesktopHost::showAlert(const Alert& alert, Callback<int> onButton) {
    std::vector<SDL_MessageBoxButtonData> buttons;
    // The id is the size before the push, so buttons count from 0. Their texts point into `alert`,
    // which must outlive the box.
    for (const std::string& text : alert.buttons) buttons.push_back({0, int(buttons.size()), text.c_str()});
    const SDL_MessageBoxData box{.flags = SDL_MESSAGEBOX_INFORMATION | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                 .title = alert.title.c_str(),
                                 .message = alert.message.c_str(),
                                 .numbuttons = int(buttons.size()),
                                 .buttons = buttons.data()};
    // Stays -1 when no box can be shown, so `onButton` is called in that case too, after the text
    // has gone to the log.
    int pressed = -1;
    if (SDL_ShowMessageBox(&box, &pressed) != 0) logWarning(alert.title + ": " + alert.message);
    onButton(pressed);
}
