#pragma once

#include <set>

#include "app/Data/Module/Catalogue.h"
#include "app/Data/Temple/DeckGod.h"
#include "app/Data/Temple/TempleModule.h"
#include "engine/base/Weak.h"

// What the next star of a god costs.
struct TempleStarInfo {
    std::string gitemId = "error";
    int64_t num = 9999999;
    int64_t havenum = 0;
    bool canUp = false;
};

enum class ClearStatus { impossible, possible, done };

// The temple's gods, the deck that takes their skills into battle, the temple's red and green tips, and the state of
// the god trial. The session owns it.
class TempleData : public virtual Mortal {
public:
    TempleData();

    void addTempleWithTab(const Json& block);
    const Catalogue<TempleModule>& getAllUserTemple() { return gods(); }
    const TempleModule* getAllUserTempleByUtid(std::string_view godId) { return findIn(gods(), godId); }
    MainStats getAllUserTempleAdd() const;  // of the owned gods together
    MainStats getAttributes() const { return getAllUserTempleAdd(); }
    int getTempleNum() const;  // callable or owned
    // None when the god has no such star.
    std::optional<TempleStarInfo> getTempleStarInfoByGidAndStar(std::string_view godId, int star) const;

    // The deck has an empty id for a free place.
    void setTempleDeck(std::vector<std::string> deck);
    const std::vector<std::string>& getTempleDeck() const { return deck_; }
    std::vector<DeckGod> getTempleDeckData();  // up to the first free place
    void setMaxTempNum(int size = 1) { deckSize_ = size; }
    int getMaxTempNum() const { return deckSize_; }

    // The copy that the deck screen edits, without free places.
    void initTempTempleDeck();
    const std::vector<std::string>& getTempTempleDeck() const { return tempDeck_; }
    bool addTempTempleDeck(const std::string& godId);        // puts it in or takes it out; false when the deck is full
    int getTempTempleDeckPos(std::string_view godId) const;  // from 1; 0 when it is not in

    // The tips are worked out with each god block and when a screen asks for it, not with the god items.
    void setAllRedTip();
    void setRedTip();
    bool getRedTip() const;
    bool getRedTip(std::string_view godId) const;
    bool getLvUpRedTip(std::string_view godId) const { return lvUpRed_.contains(godId); }
    bool getStarRedTip(std::string_view godId) const { return starRed_.contains(godId); }
    bool getGreenTip(std::string_view itemId) const { return itemGreen_.contains(itemId); }  // a god waits for it
    void setCallRedTip(bool on = false) { callRed_ = on; }
    bool getCallRedTip() const { return callRed_; }
    void setCfgRedTip();
    bool getCfgRedTip() const { return deckRed_; }

    // The trial, as its last replies left it.
    void setGodDungeonInfo(const Json& data);
    const Json& getGodData() const { return trial_; }
    Json getGodDeck() const { return trial_["deck"]; }
    const Json& getRoomInfo() const { return roomInfo_; }
    void setDunAwardData(const Json& award) { battleAward_ = award; }
    const Json& getDunAwardData() const { return battleAward_; }
    void setClearAwardData(const Json& award) { sweepAward_ = award; }
    const Json& getClearAwardData() const { return sweepAward_; }
    ClearStatus getClearStatus() const { return clearStatus_; }

private:
    using Ids = std::set<std::string, std::less<>>;

    Catalogue<TempleModule>& gods();
    void setStates(const Json& block);
    void setTipsOf(const TempleModule&);

    Catalogue<TempleModule> gods_;
    size_t ownedCount_ = 0;
    std::vector<std::string> deck_, tempDeck_;
    int deckSize_ = 1;

    Ids itemRed_, lvUpRed_, starRed_;  // gods
    Ids itemGreen_;                    // god items
    bool callRed_ = false, deckRed_ = false;
    bool tipsAreDue_ = false;  // when the reply is merged that has brought gods

    ClearStatus clearStatus_ = ClearStatus::impossible;
    Json trial_, roomInfo_, battleAward_, sweepAward_;
};
