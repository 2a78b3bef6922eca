// Friends and blocked players. Nobody can be added to either list yet.

#include "server/Routes.h"

void addFriends(Routes& routes) {
    routes.on(Req::FriendGetFriendList, [](Call& call) {
        call.reply("friends", Json::array({}));
        call.reply("black_uid", Json::array({}));
    });
}
