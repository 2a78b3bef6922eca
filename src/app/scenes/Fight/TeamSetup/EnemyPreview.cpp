/*
 * Shows a campaign room's enemies as pages of heads, read from the dungeon and monster tables.
 * initUI() collects the room's waves and their reinforcement groups, then hands each list to
 * addPages() with the function that fills one page of it. The fill functions look up each monster
 * by id and add a PreviewHead, which keeps its table row to build its tooltip from.
 */
#include "app/scenes/Fight/TeamSetup/EnemyPreview.h"

#include "app/Common/Icons/StuffInfoTip.h"
#include "app/Common/Lists/ComPageView.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/Deck.h"
#include "app/Data/Dict/DICT.h"

namespace {

constexpr int mostWaves = 100;
constexpr size_t mostOfAGroup = 5;

HeroPortrait portraitOf(const Json& row) {
    // "mlv" goes before "lv" where a row has both; a row with neither gets level 1.
    HeroPortrait portrait = HeroPortrait::of(row["cid"].toText(), int(row["mlv"].orElse(row["lv"]).toInt(1)),
                                             int(row["stage"].toInt(1)), int(row["star"].toInt()));
    if (row["belong"].exists()) portrait.belong_ = int(row["belong"].toInt());
    return portrait;
}

void addHead(Node& page, const Json& monsterId, Point fromMiddle) {
    const Json row = the<DICT>().getMonsterCfgById(monsterId.toText());
    if (!row.exists()) return;
    auto& head = page.add<PreviewHead>(row);
    head.pos = page.size.center() + fromMiddle;
    head.setScale(0.85f);
    head.addLongCall();
}

void fillWave(Node& page, const Json& wave) {
    constexpr float pitch = 102.5f;
    // Three slots to a row, around the middle of the page: slot 1 is at (-102.5, 102.5), slot 5 at
    // (0, 0) and slot 6 at (102.5, 0).
    for (int slot = 1; slot <= Deck::slots; ++slot)
        addHead(page, wave[Deck::keyOf(slot)], {pitch * float((slot - 1) % 3 - 1), pitch * float(1 - (slot - 1) / 3)});
}

void fillGroup(Node& page, const Json& group) {
    // Stops at the first gap. The places lie at -206, -103, 0, 103 and 206, so a group of fewer
    // than five starts at the left and isn't centred.
    for (size_t place = 0; place < mostOfAGroup && group[place].exists(); ++place)
        addHead(page, group[place], {103 * (float(place) - 2), 0});
}

}  // namespace

// The base is initialised first, so the portrait is read before the row is moved away.
PreviewHead::PreviewHead(Json row) : ComHeroHead(portraitOf(row)), row_(std::move(row)) {}

Owned<Node> PreviewHead::makeTooltip() const {
    StuffInfo enemy = StuffInfo::ofPicture("");
    enemy.newname_ = row_["name"].toText();
    enemy.desc_ = row_["desc"].orElse(row_["card_desc"]).orElse(row_["display"]).orElse(row_["gitem_explain"]).toText();
    enemy.quality_ = cardInfo().stage_;
    return make<StuffInfoTip>(enemy, StuffInfoTip::MyHero::yes, make<PreviewHead>(row_));
}

void EnemyPreview::initUI() {
    std::vector<Json> waves, groups;
    for (int number = 1; number <= mostWaves; ++number) {
        // Waves are numbered from 1 without gaps, as "3_2_1", "3_2_2" for room "3_2"; the first
        // missing number ends the search.
        const Json wave = the<DICT>().getDungeonStepCfgById(formatText("%s_%d", roomId_, number));
        if (!wave.exists()) break;
        waves.push_back(wave);
        for (const Json& group : wave["succor"].items()) groups.push_back(group);
    }
    ui_.picture("mode", formatText("IMGUI/BattleField/TeamConfirm/EnemyPreview/mode%d.png", fightType_));
    addPages(ui_.part("waves"), waves, fillWave);
    addPages(ui_.part("groups"), groups, fillGroup,
             [this](int group) { ui_.text("caption", getLanText("FightUIOffAddTip", group + 1)); });
}

void EnemyPreview::addPages(const Ui& part, const std::vector<Json>& pages, Fill fill, Callback<int> onShown) {
    part.root().visible = !pages.empty();
    if (pages.empty()) return;
    // The view keeps this function after addPages() has returned, so it holds its own copy of the
    // pages. It clears the node first because a node may come back for another page.
    const auto fillPage = [pages, fill, onShown](const ComPageView::Page& page) {
        page.node.removeChildren();
        fill(page.node, pages[page.index]);
        onShown(page.curIndex);
    };
    Node& holder = part.get("pages");
    auto& view = holder.add<ComPageView>(
        ComPageView::Params{.rect = {{}, holder.size}, .maxCnt = int(pages.size()), .fncb = fillPage});
    if (pages.size() == 1) return;
    for (const bool back : {true, false})
        part.button(back ? "btnBack" : "btnOn", {"IMGUI/Common/arrow1.png"}, [&view, back] {
            // At the first or last page the arrow does nothing.
            if (view.curIndex() != (back ? 0 : view.maxCnt() - 1)) view.setPosRightOrLeft(back);
        });
}
