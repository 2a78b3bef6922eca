/*
 * Declares the smithy screen, whose state is a main tab, a sub-tab and the ids now listed. The
 * enums double as button tags, and the popups are held weakly because they can close by
 * themselves.
 */
#pragma once

#include "app/Common/Screens/BaseDlg1.h"

class BtnListNode;
class GearPopup;
class SmithyCellNode;

// The smithy: all weapons, treasures and armour, to be raised, broken up or reset, and the rebirth of heroes.
class SmithyEqList final : public BaseDlg1 {
public:
    enum Tab { weapons = 1, treasures, actions, reborn, armor };
    // Starts at 2, and its order is that of SmithyAction::Kind, which is reached by subtracting
    // decomposeWeapons.
    enum Action { decomposeWeapons = 2, resetWeapons, resetTreasures };

    explicit SmithyEqList(bool openTreasureTab = false) : tab_(openTreasureTab ? treasures : weapons) {}

    const std::vector<std::string>& listed() const { return ids_; }  // unique ids, or heroes

private:
    void initUI() override;
    void cbEnterAnim() override;
    void updateUI() override;
    void addTabs();
    void showView(int tab, int subTab);
    bool listsTreasures() const { return tab_ == treasures || (tab_ == actions && subTab_ == resetTreasures); }
    std::vector<std::string> idsOfView() const;
    void fillGear(SmithyCellNode&, const std::string& uid, int index);
    void askAction(const std::string& uid);
    void openDetail(size_t index);
    void browse(int way);
    void askRebirth(const std::string& cid);
    void goToOreSale();
    void cbRequest(Request, const Json&) override;

    // subTab_ is an Action under the actions tab, 1 or 2 under reborn, and 0 elsewhere.
    int tab_, subTab_ = 0;
    std::vector<std::string> ids_;
    GridView* list_ = nullptr;
    BtnListNode *tabs_ = nullptr, *actionTabs_ = nullptr, *rebornTabs_ = nullptr;
    Weak<GearPopup> detail_;
    Weak<CLayerBase> action_;
    Weak<Node> arrows_;
    // A place in ids_, valid only while that list is left unchanged behind the popup.
    size_t shownIndex_ = 0;
};
