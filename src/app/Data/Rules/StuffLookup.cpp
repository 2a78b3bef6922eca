// From a stuff id to what it names.

#include <algorithm>

#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Companions/HaremModule.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyModule.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LGWeaponModule.h"
#include "app/Data/Leader/LWeaponModule.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

namespace {

// The field is a template argument, so each instance is a plain function that fits the pointer in
// Resource::amount and can stand in a constexpr table. It reads the field when called, so the
// number isn't frozen into the table.
template <int64_t UserModule::*amount>
int64_t ofUser() {
    return the<UserData>().getUserInfo().*amount;
}

template <int64_t StarInfo::*amount>
int64_t ofStars() {
    return the<StarFaceData>().UserFaceStarInfo.star_info.*amount;
}

// At the highest level the server sends -1.
int64_t smashTokens() {
    // Without a "smash_egg" activity there is no entry to read, and the count is 0.
    const ActivityEntry* eggs = the<ActivityData>().getAllActivityInfoById("smash_egg");
    return eggs ? eggs->value["smashToken"].toInt() : 0;
}

// A negative experience, such as -1, is raised to 0 so that it isn't shown as an amount.
int64_t leaderExp() {
    return std::max<int64_t>(ofUser<&UserModule::now_lv_exp_>(), 0);
}

// A row with only an id has text 0, which sends it to the world map's names and store; its amount
// is then not consulted. A row with a text number but no amount counts as 0.
struct Resource {
    std::string_view id;
    int text = 0;                    // the number in its language keys; 0 for those of the world map
    int64_t (*amount)() = nullptr;   // where the client knows it
    std::string_view pictureWord{};  // where that is not the id
};

// The ids are matched letter for letter, so "statima" must stay spelled this way although it reads
// stamina_. The numbers are part of language keys and can't be reassigned by moving rows.
constexpr Resource resources[] = {
    {"gold", 1, ofUser<&UserModule::gold_>},
    {"food", 2, ofUser<&UserModule::food_>},
    {"coin", 3, ofUser<&UserModule::coin_>},
    {"email", 4},
    {"statima", 5, ofUser<&UserModule::stamina_>},
    {"ticket", 6, ofUser<&UserModule::ticket_>},
    {"generalToken", 7, ofUser<&UserModule::generalToken_>},
    {"pvpToken", 8, ofUser<&UserModule::pvpToken_>},
    {"guildToken", 9, ofUser<&UserModule::guildToken_>},
    {"taskToken", 10, ofUser<&UserModule::taskToken_>},
    {"StarStamina", 11, ofStars<&StarInfo::s_stamina>},
    {"soul", 12, ofStars<&StarInfo::souls>},
    {"guild_exp", 13, nullptr, "guildexp"},
    {"tripod_exp", 14, nullptr, "tripodexp"},
    {"gold_stamp", 15, nullptr, "goldstamp"},
    {"leader_exp", 16, leaderExp, "leaderexp"},
    {"featsToken", 17, ofUser<&UserModule::featsToken_>},
    {"smashToken", 18, smashTokens},
    {"chaosToken", 19, ofUser<&UserModule::chaosToken_>},
    {"gachaToken", 20, ofUser<&UserModule::gachaToken_>},
    {"lotteryToken", 21, [] { return the<SnatchData>().getLotteryToken(); }},
    {"wood"},
    {"iron"},
    {"stone"},
    {"herb"},
};

// The two kinds build their language keys differently. "food" has number 2 and takes its name from
// ComFuncGStuffInfoById2 and its description from ComFuncGStuffInfoById2Desc, while "wood" has 0
// and takes them from SLGwood1 and SLGwood2.
StuffInfo infoOf(const Resource& resource) {
    const bool ofMap = resource.text == 0;
    const std::string key =
        ofMap ? formatText("SLG%s", resource.id) : formatText("ComFuncGStuffInfoById%d", resource.text);
    StuffInfo info;
    info.kind_ = StuffKind::resource;
    // For "guild_exp" id_ becomes "guildexp", which the picture is found by, while myId_ keeps
    // "guild_exp". The ways to get it and the amount go by the original id, so the two can't be
    // swapped.
    info.id_ = resource.pictureWord.empty() ? resource.id : resource.pictureWord;
    info.myId_ = resource.id;
    info.name_ = Language::getLanText(ofMap ? key + "1" : key);
    info.desc_ = Language::getLanText(key + (ofMap ? "2" : "Desc"));
    info.picture_ = ImgGet::getStuffImg(info.id_);
    info.quality_ = 5;
    take(info.get_way_, the<DICT>().serverGetWayCfg[resource.id]);
    info.num_ = info.myNum_ = ofMap ? the<SLGData>().getMySGRes(resource.id) : resource.amount ? resource.amount() : 0;
    return info;
}

// Store is the service to ask and find its lookup method. A null answer becomes an empty
// StuffInfo, so callers never handle the pointer.
template <class Store, auto find>
StuffInfo held(std::string_view id) {
    const auto* object = (the<Store>().*find)(id);
    return object ? StuffInfo(*object) : StuffInfo();
}

// The table is asked before a Module is built, so an id it doesn't have gives an empty StuffInfo
// rather than a module without a record.
template <class Module, Json DICT::*table>
StuffInfo configured(std::string_view id) {
    return (the<DICT>().*table)[id].exists() ? StuffInfo(Module(id)) : StuffInfo();
}

// The player's own, else as the tables describe it.
StuffInfo hero(std::string_view cid) {
    const CardData& heroes = the<CardData>();
    // An owned hero ends the search here, so the base card is built only for one the player
    // doesn't have, and only if the dictionary knows it.
    if (const CardModule* owned = heroes.getAllUserCardsByUcid(cid)) return *owned;
    return the<DICT>().getBaseCardByCid(cid).exists() ? StuffInfo(heroes.getBaseCardByCid(cid)) : StuffInfo();
}

// The dictionary decides whether the id exists, and EquipData then builds the base weapon. Unlike
// hero, this doesn't look for one the player owns first.
StuffInfo weapon(std::string_view wid) {
    return the<DICT>().getBaseEquipByEid(wid).exists() ? StuffInfo(the<EquipData>().getBaseEquipByWid(wid))
                                                       : StuffInfo();
}

struct Source {
    std::string_view typeWord;
    StuffInfo (*find)(std::string_view id);
};

// One lookup shared by the six type words whose stuff is kept in ItemData.
constexpr auto heldItem = held<ItemData, &ItemData::getAllUserItemsByItemId>;

// A type word listed here is taken before the resources are tried, so a new row with the word of a
// resource would hide that resource. Both "beaut" and "beauty" lead to the same table.
constexpr Source sources[] = {
    {"item", heldItem},
    {"ore", heldItem},
    {"box", heldItem},
    {"gem", heldItem},
    {"fashion", heldItem},
    {"ititle", heldItem},
    {"card", hero},
    {"weapon", weapon},
    {"treasure", configured<WeaponBabyModule, &DICT::serverBaseWeaponBaby>},
    {"armor", configured<ArmorModule, &DICT::serverbaseArmorDict>},
    {"equipment", configured<LWeaponModule, &DICT::serverBaseLweapon>},
    {"lgweapon", configured<LGWeaponModule, &DICT::serverLgWeaponCfg>},
    {"beaut", configured<HaremModule, &DICT::serverHaremCfg>},
    {"beauty", configured<HaremModule, &DICT::serverHaremCfg>},
    {"delicacy", configured<HaremItemModule, &DICT::haremItemCfg>},
    {"gitem", held<TempleItemData, &TempleItemData::getAllUserTempleItemsByItemId>},
    {"star", held<StarFaceData, &StarFaceData::getAllUserStarFaceHeroById>},
};

}  // namespace

// The type word only picks the source; the source gets the whole id. Its answer is final even when
// empty, so an item that isn't held doesn't go on to the resources. An id that matches neither
// table gives an empty StuffInfo.
StuffInfo ComFunc::getStuffInfoById(std::string_view stuffId) {
    const std::string_view typeWord = StuffId::typeWordOf(stuffId);
    if (const Source* source = std::ranges::find(sources, typeWord, &Source::typeWord); source != std::end(sources))
        return source->find(stuffId);
    // Resources that share a type word are told apart by their whole id.
    for (const Resource& resource : resources)
        if (resource.id == stuffId || resource.id == typeWord) return infoOf(resource);
    return {};
}
