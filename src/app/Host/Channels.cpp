#include "app/Host/Channels.h"

#include <algorithm>

#include "app/MyApp.h"

namespace {

constexpr Channel plain;
constexpr Channel channels[]{
    {.id = "ios_crane", .clientType = "pelu_other"},
    {.id = "android_willow", .showsLogo = false},
    {.id = "android_lotus", .armsRelogon = false},
    {.id = "android_twin", .loginTypes = {"phone", "mail"}},
};

}  // namespace

const Channel& Channel::current() {
    const auto row = std::ranges::find(channels, the<MyApp>().MYPlatform, &Channel::id);
    return row == std::end(channels) ? plain : *row;
}
