#include "app/scenes/UI/MainCity/PrayGod/PayGodAwardListLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/Awards.h"
#include "app/Openers/Heroes.h"

namespace {

int64_t heroField(const StuffInfo& hero, std::string_view field) {
    return the<DICT>().getBaseCardByCid(hero.id_)[field].toInt();
}

int64_t qualityOf(const StuffInfo& stuff) {
    return stuff.isCard() ? heroField(stuff, "qualification") : stuff.quality_;
}

bool isWholeWeapon(const StuffInfo& stuff) {
    return stuff.kind_ == StuffKind::weapon && !stuff.exPatch_;
}

std::vector<PoolTab> tabsTitled(std::string_view key) {
    std::vector<PoolTab> tabs;
    for (const Json& title : Language::getLanTable(key).items()) tabs.push_back({title.toText(), {}});
    return tabs;
}

// Resources first, then kind by kind, each with its best first.
void regroup(std::vector<StuffInfo>& entries) {
    std::ranges::stable_sort(entries, {}, [](const StuffInfo& stuff) {
        if (stuff.myId_.find('_') == std::string::npos) return std::pair{std::string_view(), int64_t(0)};
        return std::pair{StuffId::typeWordOf(stuff.myId_), -qualityOf(stuff)};
    });
}

std::vector<PoolTab> diamondTabs(const std::vector<StuffInfo>& candidates) {
    enum { qun = 1, wei, wu, shu, ji = 6 };
    const bool hasJi = std::ranges::any_of(
        candidates, [](const StuffInfo& stuff) { return stuff.isWholeCard() && heroField(stuff, "belong") == ji; });
    std::vector<int64_t> countries{wei, shu, wu, qun};
    if (hasJi) countries.insert(countries.end() - 1, ji);
    std::vector<PoolTab> tabs = tabsTitled(hasJi ? "awardListTip2Ex" : "awardListTip2");
    tabs.resize(countries.size() + 2);

    for (const StuffInfo& stuff : candidates) {
        if (!stuff.isCard() || stuff.exPatch_)
            tabs[countries.size() + !isWholeWeapon(stuff)].entries.push_back(stuff);
        else if (const auto country = std::ranges::find(countries, heroField(stuff, "belong"));
                 country != countries.end())
            tabs[size_t(country - countries.begin())].entries.push_back(stuff);
    }
    for (size_t i = 0; i < tabs.size(); ++i) {
        if (i >= countries.size())
            regroup(tabs[i].entries);
        else
            std::ranges::sort(tabs[i].entries, std::greater{}, [](const StuffInfo& hero) {
                return std::tuple{hero.init_star_, qualityOf(hero), hero.id_};
            });
    }
    return tabs;
}

std::pair<int64_t, std::string> weaponGrade(const StuffInfo& weapon) {
    return {the<DICT>().getAllBaseEquip()[weapon.id_]["pinji"].toInt(), weapon.id_};
}

// Diamonds, gold and items first, and each of these by quality.
void sortGoods(std::vector<StuffInfo>& goods) {
    std::ranges::stable_sort(goods, std::greater{}, [](const StuffInfo& stuff) {
        return std::tuple{stuff.myId_ == "coin", stuff.myId_ == "gold", stuff.kind_ == StuffKind::item, stuff.quality_};
    });
}

std::vector<PoolTab> weaponTabs(const std::vector<StuffInfo>& candidates) {
    constexpr int rest = 6;
    std::vector<PoolTab> tabs = tabsTitled("awardListTip3");
    tabs.resize(rest);
    for (const StuffInfo& stuff : candidates)
        tabs[size_t(isWholeWeapon(stuff) ? std::clamp(stuff.left_weapon_, 1, rest) : rest) - 1].entries.push_back(
            stuff);
    for (int i = 0; i < rest - 1; ++i) std::ranges::sort(tabs[size_t(i)].entries, std::greater{}, weaponGrade);
    sortGoods(tabs.back().entries);
    return tabs;
}

// Heroes and weapons with their shards, and the rest: each with its best first.
std::vector<PoolTab> eggTabs(const std::vector<StuffInfo>& candidates) {
    std::vector<PoolTab> tabs = tabsTitled("SmashEggListTip3");
    tabs.resize(3);
    for (const StuffInfo& stuff : candidates)
        tabs[stuff.isCard() ? 0 : stuff.kind_ == StuffKind::weapon ? 1 : 2].entries.push_back(stuff);
    std::ranges::sort(tabs[0].entries, std::greater{}, [](const StuffInfo& hero) {
        return std::tuple{hero.init_star_, qualityOf(hero), hero.id_};
    });
    std::ranges::sort(tabs[1].entries, std::greater{}, weaponGrade);
    sortGoods(tabs[2].entries);
    return tabs;
}

}  // namespace

std::vector<PoolTab> sortIntoTabs(DrawPool pool, const Json& ids) {
    std::vector<StuffInfo> candidates;
    for (const Json& id : ids.items()) candidates.push_back(ComFunc::getAwardInfo({id.toText(), 1}));
    if (pool == DrawPool::coin) return diamondTabs(candidates);
    if (pool == DrawPool::weapon) return weaponTabs(candidates);
    if (pool == DrawPool::egg) return eggTabs(candidates);
    regroup(candidates);
    return {{Language::getLanTable("awardListTip1")[0].toText(), candidates}};
}

void PayGodAwardListLayer::initUI() {
    loadDialog("CSB/MainCity/PrayGod/GachaAwardListLayer.csb", Outside::never);
    if (pool_ == DrawPool::egg) {
        send(Req::ActiveSmashEggAwardPreview);
        return;
    }
    send(Req::gachaPreview, {{"gacha_type", pool_ == DrawPool::gold   ? "gold"
                                            : pool_ == DrawPool::coin ? "coin"
                                                                      : "weapon"}});
}

void PayGodAwardListLayer::cbRequest(Request, const Json& candidates) {
    tabs_ = sortIntoTabs(pool_, candidates);
    GridView& grid = ui_.grid("tableNode", {185, 220}, "CSB/MainCity/PrayGod/PayGodAwardCellNode.csb", shown_,
                              [this](const Ui& cell, const StuffInfo& stuff) { fill(cell, stuff); });
    const auto showTab = [this, &grid](int tab) {
        shown_ = tabs_[size_t(tab)].entries;
        grid.reload();
    };
    BtnListNode::Items buttons;
    for (int tab = 0; tab < std::ssize(tabs_); ++tab)
        buttons.push_back({.spOn = "IMGUI/MainCityRes/ActivityRes/avBtnOn.png",
                           .spOff = "IMGUI/MainCityRes/ActivityRes/avBtnOff.png",
                           .itag = tab,
                           .pt = {0, -78.f * float(tab)},
                           .text = tabs_[size_t(tab)].title,
                           .fontsiz = 30,
                           .fucb = showTab});
    ui_.get("tabs").add<BtnListNode>(buttons).setState(0);
}

void PayGodAwardListLayer::fill(const Ui& cell, const StuffInfo& stuff) {
    int64_t rank = std::clamp(stuff.quality_, 1, 6);
    if (stuff.isCard() && (pool_ == DrawPool::weapon || pool_ == DrawPool::egg))
        rank = std::clamp(stuff.init_star_ + 1, 3, 5);
    else if (stuff.isCard())
        rank = qualityOf(stuff) <= 10 ? 3 : qualityOf(stuff) <= 12 ? 4 : 5;
    cell.picture("cell", "IMGUI/MainCityRes/PrayGodRes/GachaAwardIist/gaCellBg" + std::to_string(rank) + ".png");
    cell.text("name", stuff.fullName(), QualityColor::StageColor[rank]);
    auto& icon = cell.keep<ComStuffHead>("icon").updateUI(stuff);
    icon.addLongCall();
    icon.onClick = [this, cid = stuff.isCard() ? stuff.id_ : ""] {
        if (!cid.empty()) openHeroBook(*this, cid);
    };
}
