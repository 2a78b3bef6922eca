#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Arena/ArenaData.h"

// What the screens of the three arenas share: the player's rank with its reward, his defence, the challenges left and
// their cooldown, the champion and three opponents, and the doors to the rankings, the records, the shop and the
// rules. Each arena adds how its defence looks and is edited, and how a challenge leads into battle.
//
// Opponents are known by their place in the offer, 1 to 3; the champion's is 0.
class ArenaLayer : public CLayerBase {
protected:
    ArenaLayer(Arena, std::string_view layout);

    virtual void showDefence() = 0;
    virtual void challenge(int place) { askForCard(place, Purpose::fight); }  // he has one left, and needn't wait
    // The opponent's card has come. `place` is 0 for one who can't be challenged.
    enum class Purpose { look, fight };
    virtual void cbCard(const Json& player, int place, Purpose) = 0;

    void initUI() override;
    void updateUI() override;
    void onEnter() override;
    void cbRequest(Request, const Json& reply) override;

    // A tap on that node opens an `ArenaChooseLayer`; what it saves is sent, and the reply closes it.
    template <class Editor, class... A>
    void editDefenceBy(std::string_view node, A... args) {
        ui_.onTap(node, whenReady([this, args...] {
                      auto& editor = open<Editor>(*this, args...);
                      editor.cbSetTeam = [this](const Json& deck) { saveDefence(deck); };
                      editor_ = editor;
                  }));
    }
    bool canFight() const { return secondsToWait() <= 0; }
    ArenaData& store() const { return ArenaData::of(arena_); }

private:
    // Until the record has come, and while a reply may change the offer or open another screen, taps wait.
    Callback<> whenReady(Callback<> action);
    void addButtons();
    void showOpponent(int place);
    void showChallenges();
    void updateRedTip();
    bool isUnfought(const Json& opponent) const;  // his challenge is paid for
    void tryChallenge(int place);
    void askForCard(int place, Purpose);
    void saveDefence(const Json& deck);
    void cbResetCd();
    void cbBuyTimes();
    void openShop();
    Json opponentAt(int place) const;
    int64_t secondsToWait() const;

    Arena arena_;
    const ArenaTraits& traits_;
    std::string layout_;
    bool hasRecord_;
    int askedPlace_ = 0;
    Purpose askedFor_ = Purpose::look;
    Weak<CLayerBase> editor_;
};
