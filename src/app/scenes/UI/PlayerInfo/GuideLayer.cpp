/*
 * Turns the rows of a configuration table into groups of titled entries and shows them in a
 * folding list. A press on an entry opens a second layer with that entry's content, either as one
 * text that sizes its panel or as paragraphs stacked in a scroll view. Both the rows and the
 * paragraphs may come as an object with numbers for keys, and are put in order first.
 */
#include "app/scenes/UI/PlayerInfo/GuideLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Lists/GroupList.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/ConfigFunc.h"

namespace {

constexpr int mostEntries = 100;

// Gives an object's values in the numeric order of their keys; anything else gives its items as
// they stand. Compared as text, "10" would come before "2".
std::vector<Json> byNumberOfKey(const Json& numbered) {
    if (!numbered.isObject()) return numbered.items();
    std::vector<Json::Member> members = numbered.members();
    std::ranges::stable_sort(members, {}, [](const Json::Member& member) { return Json(member.key).toInt(); });
    std::vector<Json> values;
    for (const Json::Member& member : members) values.push_back(member.value);
    return values;
}

// The anchor is the label's top left corner, so callers place it by its upper edge and let it grow
// downwards.
Label& addWrapped(Node& holder, const Json& text, float fontSize, float width) {
    auto& label = holder.add<Label>(text.toText(), TextStyle{.size = fontSize});
    label.setBox({width, 0});
    label.anchor = {0, 1};
    return label;
}

}  // namespace

// Entries are read as name1 and content1, name2 and content2, and so on up to the first empty
// title. A row with name1, name2 and name4 therefore yields two entries.
GuideLayer::Group GuideLayer::groupOf(const Json& row) {
    Group group{row["name"].toText()};
    for (int entry = 1; entry <= mostEntries; ++entry) {
        const std::string title = row[formatText("name%d", entry)].toText();
        if (title.empty()) break;
        group.tList.push_back({title, row[formatText("content%d", entry)]});
    }
    return group;
}

void GuideLayer::initUI() {
    loadCsbFile("CSB/PlayerInfo/GuideLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.root());
    ui_.button("closeBtnNode", {.picture = "IMGUI/Common/close.png", .sound = Click::silent}, [this] { dismiss(); });
    leavesBy(ui_.get("closeBtnNode"));
    std::vector<int> sizes;
    // groups_ is filled completely before the list is made. The callbacks below keep references to
    // its entries, which a later emplace_back could leave dangling.
    for (const Json& row : byNumberOfKey(the<ConfigFunc>().getConfig("guideconfig")))
        sizes.push_back(int(groups_.emplace_back(groupOf(row)).tList.size()));

    Node& holder = ui_.get("list");
    auto& list = holder.add<GroupList>(holder.size, "CSB/PlayerInfo/GuideHeader.csb", "CSB/PlayerInfo/GuideRow.csb");
    list.onFillHeader = [this](const Ui& row, int group) { row.text("caption", groups_[group].title); };
    list.onFillEntry = [this](const Ui& row, int group, int index) {
        const Entry& entry = groups_[group].tList[index];
        row.text("caption", entry.titleS);
        row.button("btnView", {anniu(2), getLanText("Text_PrayGodLayer3"), 34, Click::sure, 0.8f},
                   [this, &entry] { open<GuideInfoLayer>(*this, entry.titleS, entry.content); });
    };
    // Comes after both callbacks are set, as they supply the texts of the rows.
    list.setGroups(sizes);
}

void GuideInfoLayer::initUI() {
    loadCsbFile("CSB/PlayerInfo/GuideInfoLayer.csb");
    ui_.text("title", title_);
    Node& panel = ui_.get("page");
    if (content_.isObject() || content_.isArray())
        addParagraphs(panel);
    else
        addText(panel);
    closeOnTouchOutside(panel, Outside::press);
    // Comes last because addText() changes the panel's height, and the top piece must sit on the
    // final upper edge.
    ui_.get("top").pos.y = panel.size.height;
}

void GuideInfoLayer::addText(Node& panel) {
    Label& text = addWrapped(panel, content_, 20, 600);
    // The panel grows with the text: a text 300 high makes it 440 high, with the text's top at 350
    // and 50 left beneath it.
    panel.size.height = text.size.height + 140;
    text.pos = {25, panel.size.height - 90};
}

void GuideInfoLayer::addParagraphs(Node& panel) {
    auto& list = panel.add<ScrollView>(Size{620, 460});
    list.pos = {15, 12};
    std::vector<Label*> paragraphs;
    float height = 0;
    // The first pass makes the labels and adds up their heights, each with a gap of 10. They can't
    // be placed yet, since y counts from the bottom and the total is still unknown.
    for (const Json& text : byNumberOfKey(content_))
        height += paragraphs.emplace_back(&addWrapped(list.content(), text, 25, 580))->size.height + 10;
    list.setContentSize({620, height});
    // The second pass goes from the top down. Paragraphs of 50 and 30 give a height of 100: the
    // first is placed at 95, then 40 remain and the second is placed at 35.
    for (Label* paragraph : paragraphs) {
        paragraph->pos = {20, height - 5};
        height -= paragraph->size.height + 10;
    }
}
