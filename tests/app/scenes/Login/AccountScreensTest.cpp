// The screens of the account platform. AccountPlatformTest walks them through the hub.

#include "app/Data/Player/QXLogonData.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/QXLogon/AccountLayer.h"
#include "app/scenes/UI/QXLogon/MobileRegister.h"
#include "app/scenes/UI/QXLogon/MobileRegisterGeneral.h"
#include "app/scenes/UI/QXLogon/MobileVerify.h"
#include "app/scenes/UI/QXLogon/QXLoginLayer.h"
#include "app/scenes/UI/QXLogon/RegisterDlg.h"
#include "app/scenes/UI/QXLogon/RegisterLayer.h"

namespace {

// Without the hub, whatever the screen reports closes it.
template <class Screen>
void alone(TestStage& stage) {
    // Set before the screen opens, so that whatever it reads of the platform while it is built
    // already sees this value.
    the<MyApp>().MYPlatform = "android_qx";
    // The handler ignores which event it gets and keeps a reference to the stage, which must
    // therefore outlive the screen.
    open<Screen>(stage.scene(), [&stage](QXEvent) {
        for (Screen* screen : stage.all<Screen>()) screen->remove();
    });
}

void withAccounts(TestStage& stage) {
    using Kind = SavedAccount::Kind;
    // The accounts must be saved before the layer opens. One quick account and four registered
    // ones, from a number to a long mail address, give rows of different lengths.
    the<QXLogonData>().setSaveAccountData("g0123456789abcd", "secret", Kind::quick);
    for (const auto name : {"912345678", "guan.yu@shu.example", "cao@wei.example", "zhuge_liang@thatched-hut.example"})
        the<QXLogonData>().setSaveAccountData(name, "secret", Kind::register_);
    alone<QXLoginLayer>(stage);
}

std::function<void(TestStage&)> tapping(void (*reach)(TestStage&), std::string node) {
    // Captures by value, since the returned function runs after tapping has ended and its
    // parameters are gone.
    return [=](TestStage& stage) {
        reach(stage);
        stage.settle().tap(node);
    };
}

}  // namespace

// An entry made by tapping goes on from another entry's screen: the list is the screen with saved
// accounts after a tap on its bar, so its way out is a row and not the register button.
SCREENS(Account) {
    return {
        {.name = "QXLogin-new", .reach = alone<QXLoginLayer>, .wayOut = "registerBtn", .heedsEscape = false},
        {.name = "QXLogin-saved", .reach = withAccounts, .wayOut = "registerBtn", .heedsEscape = false},
        {.name = "QXLogin-list", .reach = tapping(withAccounts, "accountBar"), .wayOut = "row1", .heedsEscape = false},
        {"QXTypedLogin", alone<AccountLayer>},
        {"QXRegisterChoice", alone<RegisterDlg>},
        {"QXBindChoice", alone<BindEmailDlg>},
        {"QXMailForm", alone<RegisterLayer>},
        {"QXNumber", alone<MobileRegister>},
        {"QXNumber-regions", tapping(alone<MobileRegister>, "region")},
        {"QXCode", alone<MobileVerify>},
        {"QXPassword", alone<MobileRegisterGeneral>},
    };
}
