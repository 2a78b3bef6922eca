/*
 * Turns a server's state number into a colour and a mark, and draws the server's name with them as
 * a centred title or as a row. Both forms take their look from lookOf, and pick decides by the
 * same state whether a tap counts.
 */
#include "app/scenes/UI/Login/AreaLook.h"

#include <algorithm>

#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Labels/ColorLabel.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Language/Language.h"

namespace {

constexpr int closedState = 0;

struct StateLook {
    Color color;
    std::string_view icon;  // without one the state's name is shown
};

// The index is the state: 0 is the closed one in grey, 1 is yellow with the hot icon, 3 is green
// with the new icon.
constexpr StateLook stateLooks[]{
    {{150, 150, 150}}, {{255, 255, 0}, "IMGUI/LogonRes/serverHot.png"},
    {{255, 150, 0}},   {{0, 255, 0}, "IMGUI/LogonRes/serverNew.png"},
    {{255, 0, 0}},
};

// A state outside the table, such as -1 or 5, gets a default look without an icon.
StateLook lookOf(const AreaInfo& area) {
    return area.state >= 0 && area.state < std::ssize(stateLooks) ? stateLooks[area.state] : StateLook{};
}

Node& addMark(Node& holder, const AreaInfo& area) {
    const StateLook look = lookOf(area);
    if (!look.icon.empty()) return holder.add<Sprite>(look.icon);
    return holder.add<Label>(Language::getLanTable("AreaNodeStateName")[size_t(area.state)].toText(), 24, look.color);
}

}  // namespace

Node& AreaLook::addTitle(Node& holder, const AreaInfo& area, Color color, float room) {
    auto& line = holder.add<ColorLabel>();
    line.addString(area.showName, color, 28);
    if (const std::string_view icon = lookOf(area).icon; !icon.empty()) {
        line.addString(" ");
        line.addSprite(icon);
    }
    line.setCenter();
    line.fitInto(room);
    return line;
}

void AreaLook::fillRow(Node& holder, const AreaInfo& area) {
    constexpr float margin = 20, markRoom = 80;
    const Size room = holder.size;
    auto& name = holder.add<Label>(area.showName, 28, lookOf(area).color);
    name.anchor = {0, 0.5};
    name.pos = {margin, room.height / 2};
    name.setShrinksToFit(true);
    // The name gets what two margins and the mark leave over: in a holder 400 wide that is 400 -
    // 40 - 80 = 280, and the mark's centre lies at 400 - 20 - 40 + 6 = 346.
    name.setBox({room.width - 2 * margin - markRoom, 0});

    Node& mark = addMark(holder, area);
    mark.name = "mark";
    mark.pos = {room.width - margin - markRoom / 2 + 6, room.height / 2};
}

void AreaLook::pick(const AreaInfo& area, const Callback<const std::string&>& onChosen) {
    MusicDirector::playUISure();
    if (area.state == closedState) return QuickAlert::showDlg(Language::getLanText("AreaTip2"));
    onChosen(area.id);
}
