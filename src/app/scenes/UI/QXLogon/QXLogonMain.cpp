/*
 * Leads through the login screens with a state machine. A screen only reports an event; the table
 * gives the states in which that event counts, the state that follows and the screen to open.
 * Going back leads from the password to the code and from the code to the number, but from the
 * other screens straight to the login. The mail form and the number serve both registering and
 * binding, which is why they don't return to a choice. A successful login closes the whole layer
 * as changed.
 */
#include "app/scenes/UI/QXLogon/QXLogonMain.h"

#include "app/Data/Player/QXLogonData.h"
#include "app/scenes/UI/QXLogon/AccountLayer.h"
#include "app/scenes/UI/QXLogon/MobileRegister.h"
#include "app/scenes/UI/QXLogon/MobileRegisterGeneral.h"
#include "app/scenes/UI/QXLogon/MobileVerify.h"
#include "app/scenes/UI/QXLogon/QXLoginLayer.h"
#include "app/scenes/UI/QXLogon/RegisterDlg.h"
#include "app/scenes/UI/QXLogon/RegisterLayer.h"
#include "engine/base/Services.h"

// Only makes the callback, so the constructor can put it into the table before any screen can be
// opened.
template <class Screen>
Callback<> QXLogonMain::intoLayer() {
    return [this] {
        // The former screen goes first, so there is one at a time; at the first call there is none
        // yet. The new screen gets a function that feeds its events back into the machine.
        if (screen_) screen_->remove();
        screen_ = open<Screen>(*this, [this](QXEvent event) { fsm_.fire(event); });
    };
}

// clang-format off
QXLogonMain::QXLogonMain() : fsm_(State::login, {
    {QXEvent::again_login, {State::login}, State::login, intoLayer<QXLoginLayer>()},
    {QXEvent::login, {State::login}, State::typedLogin, intoLayer<AccountLayer>()},
    {QXEvent::register_, {State::login}, State::registerChoice, intoLayer<RegisterDlg>()},
    {QXEvent::bind, {State::login}, State::bindChoice, intoLayer<BindEmailDlg>()},
    {QXEvent::mail, {State::registerChoice}, State::mailForm, intoLayer<RegisterLayer>()},
    {QXEvent::bindmail, {State::bindChoice}, State::mailForm, intoLayer<RegisterLayer>()},
    {QXEvent::mobile, {State::registerChoice}, State::number, intoLayer<MobileRegister>()},
    {QXEvent::bindmobile, {State::bindChoice}, State::number, intoLayer<MobileRegister>()},
    {QXEvent::verify, {State::number}, State::code, intoLayer<MobileVerify>()},
    {QXEvent::registerGeneral, {State::code}, State::password, intoLayer<MobileRegisterGeneral>()},
    {QXEvent::back, {State::password}, State::code, intoLayer<MobileVerify>()},
    {QXEvent::back, {State::code}, State::number, intoLayer<MobileRegister>()},
    {QXEvent::back, {State::typedLogin, State::registerChoice, State::bindChoice, State::mailForm, State::number},
     State::login, intoLayer<QXLoginLayer>()},
    {QXEvent::login_success, {State::login, State::typedLogin, State::mailForm, State::password}, State::done,
     [this] { deleteMe(Changed::yes); }},
}) {}
// clang-format on

void QXLogonMain::initUI() {
    the<QXLogonData>().setLoginInitType();
    // The machine starts in State::login without a transition, so the first screen has to be
    // opened by hand. The second pair of brackets calls the callback that intoLayer() returns.
    intoLayer<QXLoginLayer>()();
}
