/*
 * Checks the typed code against the number stored in QXLogonData, and reports on to the password
 * screen if it is right. A countdown bars the button for a new code, starting with the screen and
 * again after each granted resend.
 */
#include "app/scenes/UI/QXLogon/MobileVerify.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/QXLogonData.h"

void MobileVerify::initUI() {
    loadPanel("MobileVerify");
    ui_.button("confirmBtn", {anniu(3), getLanText("MobileRegisterTip1")}, [this] { next(); });
    chainFields({"code/entry"}, [this] { next(); });
    startCountdown();
}

void MobileVerify::startCountdown() {
    counter_ = 60;
    // An older ticker must stop first, or two would count down at once.
    ticker_.stop();
    ticker_ = every(1, [this] { countDown(); });
    // The first step is taken at once, so the caption starts with (59) and the 59th tick frees the
    // button.
    countDown();
}

void MobileVerify::countDown() {
    const bool waits = --counter_ > 0;
    const std::string caption = getLanText("MobileVerifyTip5") + (waits ? formatText("(%d)", counter_) : "");
    const ButtonLook look{.picture = anniu(waits ? 6 : 1), .text = caption, .scale = 0.85f};
    ui_.button("getCodeBtn", look, [this] { getCode(); }).setBtnDisable(waits);
    if (!waits) ticker_.stop();
}

void MobileVerify::getCode() {
    const QXLogonData& store = the<QXLogonData>();
    ask(QXOp::getVerification, {store.mobileNumber, store.countryCode}, [this](const Json&) { startCountdown(); });
}

void MobileVerify::next() {
    const QXLogonData& store = the<QXLogonData>();
    ask(QXOp::verifyCode, {store.mobileNumber, store.countryCode, typed("code/entry")},
        [this](const Json&) { report(QXEvent::registerGeneral); });
}
