#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"
#include "engine/base/StateMachine.h"

// The hub of the account platform's screens, over the start scene. It shows one at a time, each made afresh, and closes
// only when a login has succeeded; `QXLogonData` then says whose.
class QXLogonMain final : public CLayerBase {
public:
    QXLogonMain();

private:
    enum class State { login, typedLogin, registerChoice, bindChoice, mailForm, number, code, password, done };

    void initUI() override;
    template <class Screen>
    Callback<> intoLayer();

    StateMachine<State, QXEvent> fsm_;
    Weak<QXScreen> screen_;
};
