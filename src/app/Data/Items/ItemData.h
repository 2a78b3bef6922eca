#pragma once

#include "app/Data/Items/ItemModule.h"
#include "app/Data/Module/Catalogue.h"
#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// The shards that the player has of one hero or weapon; `num_` is their count, `fullName()` their name.
struct Shards : StuffInfo {
    int64_t needed_ = 0;  // to make it
    int64_t patch_gold_ = 0;
    int pinji_ = 0;       // a weapon's grade
    bool isRed_ = false;  // there are enough shards and enough gold
};

// The tokens that the player has of one hero; `num_` is their count.
struct HeroTokens : StuffInfo {
    bool isNew_ = false;
};

struct GemMaxLv {
    int configured = 1;
    int allowed = 0;  // at the player's level
};

// Everything that the player owns by count: items, boxes, gems, fashions, shards and hero tokens, with the bag's lists
// and marks and the bonuses of gems and fashions. The session owns it. Items exist from the first item block on and
// stay where they are; shards and tokens are rebuilt by replies.
class ItemData : public virtual Mortal {
public:
    using Items = std::vector<const ItemModule*>;

    ItemData();

    // Items and the bag, in ItemData.cpp.
    void addItemWithTab(const Json& counts);  // all that are owned
    const Catalogue<ItemModule>& getAllUserItems() const { return allUserItem; }
    const ItemModule* getAllUserItemsByItemId(std::string_view id) const { return findIn(allUserItem, id); }
    int64_t returnItemNumById(std::string_view id) const { return countOf(getAllUserItemsByItemId(id)); }
    const Items& getBoxItem() const { return myBoxItem; }
    void setBoxItemRedTip();
    void setBoxItemRedTip(bool forced);
    void setBoxItemNewTip(bool isNew = false);
    bool getBoxItemRedTip() const;
    bool getRedTip();  // of the bag's button

    // Fashions, in ItemData.cpp. Bonuses are fractions.
    const std::vector<ItemModule>& getFashion();  // those that the leader can wear, without the worn ones
    MainStats getTotalFashionData() const;        // of all those together
    MainStats getFashionAddPer() const;           // of the two that are worn
    MainStats getFashionAddPer(std::string_view oneId, std::string_view otherId) const;

    // Gems, in ItemDataGems.cpp. Without holes the bonuses are those of the worn god weapon and the decorations.
    const Items& getMyGem() const { return myGem; }
    const Items& getAllGem() const { return allGem; }
    GemMaxLv getGemMaxLv() const;
    MainStats getGemLeaderAdd() const { return getGemLeaderAdd(wornHoles()); }
    MainStats getGemLeaderAdd(const GemHoles&) const;
    std::vector<GemHeroAdd> getGemHeroAdd() const { return getGemHeroAdd(wornHoles()); }
    std::vector<GemHeroAdd> getGemHeroAdd(const GemHoles&) const;
    bool hasBetterGem(const ItemModule& gem) const;  // of its colour, which the player's level allows
    bool checkGemRedTip() const;
    bool checkGemRedLgw() const;
    bool checkGemRedDec(int position) const;

    // Shards, in ItemDataShards.cpp. Their ids may end in "_patch" or not.
    void addCardPatchWithTab(const Json& counts);  // all that are owned
    void addWeaponPatchWithTab(const Json& counts);
    const std::vector<Shards>& getAllUserCardPatch() const { return allUserCardPatch; }
    const std::vector<Shards>& getAllUserWeaponPatch() const { return allUserWeaponPatch; }
    std::vector<Shards> getAllPatch() const;
    const Shards* getAllUserCardPatchById(std::string_view id) const;
    const Shards* getAllUserWeaponPatchById(std::string_view id) const;
    int64_t returnCardPatchNumById(std::string_view id) const { return countOf(getAllUserCardPatchById(id)); }
    int64_t returnWeaponPatchNumById(std::string_view id) const { return countOf(getAllUserWeaponPatchById(id)); }
    void setCardPatchItemRedTip();
    void setWeaponPatchItemRedTip();
    bool getCardPatchItemRedTip() const;
    bool getWeaponPatchItemRedTip() const;

    // Hero tokens, in ItemDataShards.cpp.
    void addCardMessageWithTab(const std::vector<StuffCount>&);  // "12_card_message"; other heroes keep theirs
    const Catalogue<HeroTokens>& getAllUserCardMessage() const { return allUserCardMessage; }
    const HeroTokens* getAllUserCardMessageById(std::string_view cid) const { return findIn(allUserCardMessage, cid); }
    int64_t returnCardMessageNumById(std::string_view cid) const { return countOf(getAllUserCardMessageById(cid)); }
    const std::vector<const HeroTokens*>& getMessageItem() const { return myMessageItemData; }
    void setMessageItemRedTip();
    void setMessageItemRedTip(bool forced) { redTipMessage = forced; }
    void setMessageNewTip(bool isNew = false);
    bool getMessageItemRedTip();
    void setComMessageData(const Json& awards) { comMessge = awards.orElse(Json::array()); }
    const Json& getComMessageData() const { return comMessge; }  // what the last composing of tokens gave

    const Json gemCtypeArr;  // the names of the three crystal types
    const Json gemAddType;   // the names of attributes by key

private:
    // Remembers counts from one walk over a list to the next, to tell what the player has gained since.
    class Gains {
    public:
        void beginWalk();
        bool note(const void* entry, int64_t count);  // whether it is a gain

    private:
        std::map<const void*, int64_t> before_, now_;
        int walks_ = 0;
    };

    void buildItems();
    void sortGems();
    const ItemModule* bestAllowedGem(std::string_view colour) const;  // of those that the player owns
    bool isOutdone(const GemHole&, const ItemModule& gem) const;
    static GemHoles wornHoles();
    static int64_t spareOf(const ItemModule& fashion);  // how many the leader could put on

    Catalogue<ItemModule> allUserItem;
    std::vector<ItemModule*> bagOrder_;  // all that the bag can list, sorted once
    Items myBoxItem, allGem, myGem, fashionOrder_;
    std::vector<ItemModule> myFashion;
    Gains boxItemNum;
    bool redTipBoxItem = false, redOpenBox = false;

    std::vector<Shards> allUserCardPatch, allUserWeaponPatch;
    bool redTipCardPatch = false, redTipWeaponPatch = false;

    Catalogue<HeroTokens> allUserCardMessage;
    std::vector<const HeroTokens*> myMessageItemData;
    Gains messageItemNum;
    bool redTipMessage = false;
    Json comMessge = Json::array();
};
