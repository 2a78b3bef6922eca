/*
 * Offers the ways to log in: with the latest saved account, as a guest, with a typed account, or
 * through a social login. initUI() reads the saved accounts once, and the bar, the buttons and the
 * fold-out list all work from that copy. A choice in the list changes QXLogonData and then reports
 * an event, upon which the login screen is opened anew with fresh accounts.
 */
#include "app/scenes/UI/QXLogon/QXLoginLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Host/Channels.h"

namespace {

constexpr size_t accountRows = 5;
constexpr float rowHeight = 56, listMargin = 6;

// The oldest guest, which has no other way back in, and then the others from the latest down.
std::vector<SavedAccount> listed(std::vector<SavedAccount> accounts) {
    // The accounts come with the latest last. From A, guest, B the rotation makes A, B, guest, and
    // the reversal below makes guest, B, A.
    if (const auto guest = std::ranges::find_if(accounts, &SavedAccount::isGuest); guest != accounts.end())
        std::rotate(guest, guest + 1, accounts.end());
    std::ranges::reverse(accounts);
    // The cut comes after the reversal, so it drops the oldest accounts but not the guest. The
    // minimum keeps resize() from filling a short list with empty accounts.
    accounts.resize(std::min(accounts.size(), accountRows));
    return accounts;
}

}  // namespace

void QXLoginLayer::initUI() {
    loadCsbFile("CSB/QXLogon/QXLoginLayer.csb");
    accounts_ = the<QXLogonData>().getAccount();
    initBtns();

    const bool android = Channel::current().isAndroid();
    addSocialButton(android ? "facebookBtn" : "onlyFacebookBtn", {anniu(2), getLanText("QXLoginLayerFacebook"), 28},
                    Host::LogonFb, android ? "android_fb" : "ios_fb");
    if (android)
        addSocialButton("googleBtn", {anniu(4), getLanText("QXLoginLayerGoogle"), 28}, Host::LogonGooglePlus, "google");
}

void QXLoginLayer::initBtns() {
    ui_.show("accountBar", !accounts_.empty());
    if (accounts_.empty()) {
        ui_.button("guestBtn", {"IMGUI/LogonRes/qxGuestBtn.png", getLanText("QXHttpCommTip1")},
                   [this] { ask(QXOp::registerQuick, {}, verifying()); });
    } else {
        ui_.text("accountName", accounts_.back().getNormalAccount());
        ui_.onTap("accountBar", [this] { showloginInfo(); }).isSwitch = true;
    }
    // If the latest account is a guest, the register button binds it instead of starting a new
    // account.
    const bool isGuest = !accounts_.empty() && accounts_.back().isGuest();
    ui_.button("registerBtn",
               {"IMGUI/LogonRes/qxRegisterBtn.png", getLanText(isGuest ? "QXHttpCommTip4" : "QXHttpCommTip2")},
               reporting(isGuest ? QXEvent::bind : QXEvent::register_));
    ui_.button("loginBtn", {"IMGUI/LogonRes/qxLoginBtn.png", getLanText("QXHttpCommTip3")}, [this] { logIn(); });
}

void QXLoginLayer::logIn() {
    // With nothing saved, the player is led to the screen where he types his account.
    if (accounts_.empty()) return report(QXEvent::login);
    ask(QXOp::login, {accounts_.back().account, accounts_.back().password}, verifying());
}

void QXLoginLayer::addSocialButton(std::string_view holder, const ButtonLook& look,
                                   bool (*login)(Owner, Callback<const Host::SocialLogin&>), std::string loginType) {
    // Token and user id are stored as soon as the host delivers them, the login type only just
    // before the report that ends the login.
    const auto loggedIn = [this, loginType](const Host::SocialLogin& social) {
        the<QXLogonData>().userToken = social.token;
        the<QXLogonData>().userUid = social.userId;
        const auto finish = [this, loginType] {
            the<QXLogonData>().loginType = loginType;
            report(QXEvent::login_success);
        };
        // On Android the end is put off by 0.1 seconds. The cast to void gives both branches the
        // same type.
        Channel::current().isAndroid() ? void(after(0.1, finish)) : finish();
    };
    ui_.button(holder, look, [this, login, loggedIn] {
        // False means that the host couldn't start the login, so the player is told.
        if (!login(*this, loggedIn)) showToast(getLanText("QXLoginLayerNoHost"));
    });
}

// The list takes the place of the buttons beneath the bar.
void QXLoginLayer::showloginInfo() {
    Node& list = ui_.get("accountList");
    // The old rows go on closing as well as on opening, so they are never doubled.
    list.removeChildren();
    list.visible = !list.visible;
    ui_.show("buttons", !list.visible);
    ui_.get("accountArrow").rotation = list.visible ? 180 : 0;
    if (!list.visible) return;

    const std::vector<SavedAccount> rows = listed(accounts_);
    // The height must be set before the first addRow(), which measures down from it. One row more
    // than the accounts is needed for the entry at the end. Two accounts give 3 * 56 + 2 * 6 =
    // 180.
    list.size.height = float(rows.size() + 1) * rowHeight + 2 * listMargin;
    for (size_t place = 0; const SavedAccount& saved : rows) {
        // The account is captured by value, as the sorted list ends with this function.
        const Ui row = addRow(place++, saved.getNormalAccount(), [this, saved] {
            // Stores the tapped account before the report, so that the reopened screen reads the
            // accounts after the change.
            the<QXLogonData>().setSaveAccountData(saved.account, saved.password, saved.registerOrQuick);
            report(QXEvent::again_login);
        });
        row.button("removeBtn", {.picture = "IMGUI/LogonRes/qxRemove.png", .sound = Click::silent},
                   [this, saved] { removeAccount(saved); });
    }
    const Ui other = addRow(rows.size(), getLanText("QXLoginLayerTip1"), reporting(QXEvent::login));
    other.picture("icon", "IMGUI/LogonRes/qxOther.png");
    other.show("line", false);
}

Ui QXLoginLayer::addRow(size_t place, const std::string& text, Callback<> onTap) {
    Node& list = ui_.get("accountList");
    const Ui row = Ui::load(list, "CSB/QXLogon/AccountRow.csb");
    row.text("name", text);
    row.onTap("row", std::move(onTap), Click::silent);
    row.root().name = "row" + std::to_string(place + 1);
    // y counts from the bottom. In a list 180 high, place 0 lies at 180 - 6 - 56 = 118 and place 2
    // at 6, just the margin.
    row.root().pos.y = list.size.height - listMargin - float(place + 1) * rowHeight;
    return row;
}

void QXLoginLayer::removeAccount(const SavedAccount& saved) {
    // The index is the account's own from the store, not its place in the list, which is sorted
    // differently.
    const auto forget = [this, index = saved.index] {
        the<QXLogonData>().removeIndexAccount(index);
        report(QXEvent::again_login);
    };
    // A guest is removed only after the player confirms it, any other account at once.
    saved.isGuest() ? void(open<TipNode>(*this, TipNode::okCancel(getLanText("QXLoginLayerTip2"), forget))) : forget();
}
