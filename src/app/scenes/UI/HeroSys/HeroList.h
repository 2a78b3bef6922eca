#pragma once

#include "app/Common/Icons/ComHeroHeadEx.h"
#include "app/Common/Toolkit.h"

// Every hero of the game, two to a row: the player's and those that can be recruited now, and below a line the rest.
// The city opens it.
class HeroList final : public BaseDlg1 {
public:
    void updateUI() override;

private:
    struct Tile {
        std::string cid;
        ComHeroHeadEx::Kind kind;
    };
    using Row = std::vector<Tile>;  // the divider has none

    void initUI() override;
    void cbEnterAnim() override;

    void refill();
    void sortHeroes();
    void addRows(const std::vector<Tile>&);
    void fillRow(TableCell&, const Row&);
    void fillTile(ComHeroHeadEx&, const Tile&);
    void openDetail(const std::string& ucid);
    void openBook(const std::string& cid);
    void openRecruit(const std::string& cid);
    void myNewBie();

    std::vector<std::string> owned_;
    std::vector<Row> rows_;
    TableView* list_ = nullptr;
    Weak<Node> taughtTile_;
    bool taught_ = false;  // a guide that points at a tile runs
};
