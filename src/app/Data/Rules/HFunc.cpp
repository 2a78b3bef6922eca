/*
 * Turns stuff and leader ids into the names of figures, voice files and animations, and adds small
 * helpers for random draws, tables, time scale and nodes. The id functions cut text at a marker
 * and leave an id without the marker as it is. Those about the player's own leader read the user
 * record on each call and leave the choice between form, fashion and plain leader to
 * ComFunc::getLeaderArmId. The time scale is kept as a record of its own beside the director's.
 */
#include "app/Data/Rules/HFunc.h"

#include <charconv>
#include <cmath>
#include <numeric>

#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Session.h"
#include "rules/Stats.h"

namespace {

// Apart from the director's time scale, which slow motion changes too.
struct WorldTime {
    double scale;
};

// Without the mark, find gives npos and substr then keeps the whole text.
std::string before(std::string_view text, std::string_view mark) {
    return std::string(text.substr(0, text.find(mark)));
}

}  // namespace

int64_t HFunc::getSWNumber(double number) {
    return nearestWhole(number);
}

int64_t HFunc::checkCidInt(std::string_view id) {
    int64_t number = 0;
    // Parsing stops at the first character that is no digit. With no leading number, or one too
    // large for 64 bits, the 0 from above stays.
    std::from_chars(id.data(), id.data() + id.size(), number);
    return number;
}

std::string HFunc::getFightCid(std::string_view id) {
    return before(id, "_card");
}

std::string HFunc::getArmatureCid(std::string_view id) {
    return getFightCid(id);
}

std::string HFunc::getCVCid(std::string_view id) {
    const std::string cid = getFightCid(id);
    // "_card" is already gone here, so "1_leader" gives "a0" and "1", while "12_card" gives "12".
    return cid.find("_leader") == cid.npos ? cid : "a0" + before(cid, "_leader");
}

std::string HFunc::getLeaderArmId(std::string_view id, std::optional<std::string_view> animation) {
    // A given animation wins even when it is empty; only a missing one leads to the leader's own
    // figure.
    if (animation) return std::string(*animation);
    return id.find('_') == id.npos ? std::string(id) : "a0" + before(id, "_");
}

std::string HFunc::getDefaultLeaderIdByAnimId(std::string_view animId) {
    // A second character other than 0 marks a fashion and is the leader's number: "a13" gives
    // "a01", while "a02" stays.
    const bool ofFashion = animId.size() > 1 && animId[0] == 'a' && animId[1] != '0';
    return ofFashion ? std::string{'a', '0', animId[1]} : std::string(animId);
}

std::string HFunc::convertArmLeaderId(std::string_view animId) {
    // The text comparison works as a number range only because the length is fixed at three;
    // "a010" would also sort between the two bounds.
    const bool ofLeader = animId.size() == 3 && animId >= "a01" && animId <= "a04";
    return ofLeader ? animId[2] + std::string("_leader") : std::string(animId);
}

std::string HFunc::getLeaderAnimIdByFashion(std::string_view leaderId, std::string_view fashionId,
                                            std::string_view form) {
    const ItemModule* fashion = the<ItemData>().getAllUserItemsByItemId(fashionId);
    // An unknown fashion passes an empty type, which makes ComFunc use the leader's own figure.
    return ComFunc::getLeaderArmId(leaderId, fashion ? fashion->type_ : "", form);
}

std::string HFunc::getMyLeaderWeaponId() {
    const UserModule& user = the<UserData>().getUserInfo();
    // The fashion's own weapon is named after the figure, so this follows the form too: figure
    // "a05" gives "a05FB".
    if (!user.use_fashion_lgw_) return getMyLeaderAnimIdByFashion() + "FB";
    const LGWeaponModule* weapon = the<LeaderGodData>().getLeaderGInfo().lgw_deck_data();
    return weapon ? ComFunc::getGodWeaponShowId(weapon->lg_id_, user.shaper_) : "";
}

std::string HFunc::getMyLeaderArmId() {
    const UserModule& user = the<UserData>().getUserInfo();
    return ComFunc::getLeaderArmId(user.leader_id_, {}, user.shaper_);
}

std::string HFunc::getMyLeaderAnimIdByFashion() {
    const UserModule& user = the<UserData>().getUserInfo();
    return getLeaderAnimIdByFashion(user.leader_id_, user.leader_fashion_, user.shaper_);
}

int64_t HFunc::random(int64_t x, int64_t y) {
    return the<Random>().between(x, y);
}

std::vector<int64_t> HFunc::getNNumRandom(int64_t x, int64_t y, size_t n) {
    // The pool holds the whole range, which keeps the draws different but costs memory for wide
    // ranges. From 3 to 5 with n = 2, {3, 4, 5} is shuffled and cut to two. If y is below x the
    // pool is empty.
    std::vector<int64_t> pool(size_t(std::max<int64_t>(0, y - x + 1)));
    std::iota(pool.begin(), pool.end(), x);
    randomArr(pool).resize(std::min(n, pool.size()));
    return pool;
}

std::optional<Json::Member> HFunc::getTableOneValue(const Json& table) {
    if (table.empty()) return std::nullopt;
    return table.isArray() ? Json::Member{"1", table[0]} : table.members().front();
}

double HFunc::worldTimeScale() {
    const WorldTime* time = theIfAny<WorldTime>();
    return time ? time->scale : 1;
}

void HFunc::setWorldTimeScale(double factor) {
    // The director gets the same factor at once, while worldTimeScale reads the kept record and
    // not the director.
    the<Director>().timeScale = the<Session>().add<WorldTime>(WorldTime{factor}).scale;
}

void HFunc::setGray(Node& node) {
    node.grey = Grey::stone;
}

void HFunc::removeGray(Node& node) {
    node.grey = Grey::none;
}

void HFunc::setAllGray(Node& node) {
    setGray(node);
    for (const auto& child : node.drawOrder()) setAllGray(*child);
}

void HFunc::setPause(Node& node) {
    pauseTree(node);
}

void HFunc::setResume(Node& node) {
    resumeTree(node);
}
