#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Network/RequestTarget.h"

struct StarFaceModule;
struct StarRelation;

// The boss of a star room, and the constellations that its star pieces light. A challenge is won without a battle.
class StarFaceNode final : public UiNode, public RequestTarget {
public:
    explicit StarFaceNode(std::string roomId)
        : UiNode("CSB/MainCity/StarFace/StarFaceNode.csb"), roomId_(std::move(roomId)) {}

    void updateUI();

private:
    // One line of the list. Those that can be lit stand first, those that shine last.
    struct Relation {
        const StarRelation* relation;
        enum Rank { complete, partial, empty, lit } rank;
    };

    void initUI() override;
    void onEnter() override;
    void cbRequest(Request, const Json&) override;
    const StarFaceModule* room() const;
    std::vector<Relation> getGroupListData() const;

    void updateGroupNode();
    void updateUserInfo();
    void updateBossInfo();
    void updateTodayInfo();
    void updateFights();
    void fill(const Ui& cell, const Relation&);
    void showDrops(const std::vector<std::string>& pieces);
    void openPiece(const std::string& starId);

    void light(const Relation&);
    void changeBoss();
    void fight();
    void myNewBie();

    const std::string roomId_;
    std::vector<Relation> relations_;
    GridView* list_ = nullptr;
    StandardButton* changeBoss_ = nullptr;
    std::string shownBoss_;
    int64_t bossPrice_ = 0;  // of another one, as it is drawn
    bool entered_ = false;
};
