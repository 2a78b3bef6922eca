#pragma once

#include <map>

#include "app/Common/Toolkit.h"
#include "engine/base/Lock.h"

struct CardModule;
class ComPageView;

// What a tab of the hero screen, or a popup that turns with it, is as well.
class HeroPage {
public:
    virtual void showHero(const std::string& ucid) = 0;  // the screen has turned to this hero
    virtual void storesChanged() {}                      // also by the request of a page that is gone by now

protected:
    ~HeroPage() = default;
};

// One of the player's heroes: its picture, which a swipe turns to the next hero, its numbers, and the tabs that raise
// it. The hero list opens it. It sends nothing: each tab does, and calls `updateHeroLayerNew` after a reply. Tabs go
// with the screen, so they may keep a reference to it.
class HeroLayerNew final : public CLayerBase {
public:
    enum Tag { back = 1000, growth, skills, secondaryStats = 1005, position, bonds, armor };
    enum class Voice { no, yes };

    static constexpr Size pageSize{560, 620};  // of a tab, which lies around its origin

    HeroLayerNew(int index, std::vector<std::string> ucids) : cardArray(std::move(ucids)), curIndex(index) {}

    const std::string& ucid() const { return cardArray[curIndex]; }
    const CardModule& hero() const;  // lasts until the next reply

    void menuCallback(Tag);
    void updateHeroLayerNew(Voice = Voice::no);  // redraws the header and the red tips from the stores
    void showNumbers(const CardModule&);         // of a preview, until the next redraw
    void turnTo(const std::string& ucid);        // any hero of the player's

    // Shows the two arrows over a popup for as long as that is open. They turn to another hero, of which a popup that
    // is a `HeroPage` hears; or they only call `onArrow`, with -1 or 1.
    void showArrowsOver(CLayerBase& popup, Callback<int> onArrow = {});
    void hideArrows();
    bool hasPopup() const { return bool(popup_); }

    Lock cover;  // while it is held, nothing on the screen takes a touch

private:
    void initUI() override;
    void onEnter() override;
    void onExit() override;
    bool letsTouchBelow(const Touch& finger) override { return !cover.held() && CLayerBase::letsTouchBelow(finger); }

    void redrawAll();
    void addHeroView();
    void addTabs();
    void addArrows();
    void showSwipeHint();
    void myNewBie();
    void openTab(Tag);
    Owned<Node> makeTab(Tag);
    void updateBtn(Tag);
    void openSecondaryStats();
    void heroChanged();
    void cbSlide(int way);
    void showBackground(int tier);
    void setRedTips();

    std::vector<std::string> cardArray;
    int curIndex;
    ComPageView* heroView = nullptr;
    std::map<Tag, QVButton*> tabs_;
    HeroPage* page_ = nullptr;
    Node* btnNode = nullptr;
    Weak<CLayerBase> popup_;
    Callback<int> onArrow_;
    Sprite* background_ = nullptr;
};

// A tab that is built of a layout of `pageSize`, and sends its own requests.
class HeroTab : public UiNode, public HeroPage, public RequestTarget {
protected:
    HeroTab(std::string_view layout, HeroLayerNew& screen) : UiNode(layout), screen_(screen) {}

    const CardModule& hero() const { return screen_.hero(); }

    HeroLayerNew& screen_;
};

void playHeroVoice(std::string_view cid);

// What a jump out of the hero screens calls: `openGetWay(*this, thing, {.onJump = closeHeroList})`.
void closeHeroList();
