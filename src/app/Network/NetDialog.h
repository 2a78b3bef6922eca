#pragma once

#include <string>

#include "engine/base/Callback.h"

inline constexpr int ZorderNetDlg = 100'000;  // on the scene itself

// What the owner of a network dialog asks for. The dialog never closes itself: its owner removes it.
struct NetDialog {
    enum class State { connecting, error, updatingTables };

    State state = State::connecting;
    std::string message;   // of an error
    int status = 0;        // an HTTP status or a return code: 15 and 500 show the apology instead of the message
    Callback<> onConfirm;  // the error's button
    Callback<> onClose;    // when set, a plain error also has a close button
    Callback<> onGone;     // it was removed, or its scene was left
};
