/*
 * Words a task's title and progress by its category. titleOf looks the category up in a table of
 * small functions, and progressOf treats pvp_rank apart from the rest.
 */
#include <functional>

#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/HappySky/HappySkyLayer.h"

namespace {

// Stages count from 1 and the table from 0, so stage 2 reads entry 1. A stage below 1 gives "?"
// without touching the table, as an index of -1 would become a huge size_t.
std::string stageName(const Json& stage) {
    const int64_t place = stage.toInt();
    return place < 1 ? "?" : Language::getLanTable("CardModulePinJie")[size_t(place - 1)].toText("?");
}

// "Purple heroes: 3", which fits any number.
std::string so(const std::string& what, const std::string& count) {
    return what + ": " + count;
}

using Wording = std::string (*)(const std::string& need, const Json& of);

// Each function gets need_cnt as need and need_meet as of. The two dungeon categories show
// need_meet alone, while the card ones put it into the description and need_cnt after the colon.
// The lambdas capture nothing, which lets them turn into plain function pointers.
constexpr std::pair<std::string_view, Wording> wordings[]{
    {"lv_up", [](const std::string& need, const Json&) { return getLanText("AHappyTip3") + need; }},
    {"normal_dungeon", [](const std::string&, const Json& of) { return getLanText("AHappyTip4") + of.toText("0"); }},
    {"elite_dungeon", [](const std::string&, const Json& of) { return getLanText("AHappyTip5") + of.toText("0"); }},
    {"card_stage",
     [](const std::string& need, const Json& of) { return so(stageName(of) + getLanText("AHappyCellTip1"), need); }},
    {"card_star",
     [](const std::string& need, const Json& of) { return so(of.toText("0") + getLanText("AHappyCellTip2"), need); }},
    {"god_lv",
     [](const std::string& need, const Json& of) { return so(getLanText("AHappyCellTip3") + of.toText("0"), need); }},
    {"god_star",
     [](const std::string& need, const Json& of) { return so(of.toText("0") + getLanText("AHappyCellTip4"), need); }},
    {"pvp_win",
     [](const std::string& need, const Json&) { return getLanText("HappyCellNodeTip1") + need + getLanText("times"); }},
    {"pvp_rank", [](const std::string& need,
                    const Json&) { return getLanText("HappyCellNodeTip2") + need + getLanText("AHappyTip6"); }},
    {"wep_lv",
     [](const std::string& need, const Json& of) { return so(getLanText("AHappyCellTip5") + of.toText("0"), need); }},
    {"wep_refine",
     [](const std::string& need, const Json& of) { return so(getLanText("AHappyCellTip6") + of.toText("0"), need); }},
    {"god_wep_lv", [](const std::string& need, const Json&) { return getLanText("AHappyCellTip7") + need; }},
};

}  // namespace

std::string HappySkyTexts::titleOf(std::string_view category, const ClaimRow& task) {
    const auto wording = std::ranges::find(wordings, category, &std::pair<std::string_view, Wording>::first);
    // A category without an entry gets a general text, so a new one needs a line in the table to
    // have its own title.
    if (wording == std::end(wordings)) return getLanText("activeNothing");
    return wording->second(task["need_cnt"].toText("0"), task["need_meet"]);
}

std::string HappySkyTexts::progressOf(std::string_view category, const ClaimRow& task) {
    const int64_t now = task["now_cnt"].toInt();
    // Most tasks count up to a goal, as in "3/5". A rank is better the lower it is, so it is shown
    // by itself, and a value of 0 or less gets a text without a number.
    if (category != "pvp_rank") return formatText("%d/%d", now, task["need_cnt"].toInt());
    return now > 0 ? getLanText("AHappyTip7") + std::to_string(now) : getLanText("AHappyTip8");
}
