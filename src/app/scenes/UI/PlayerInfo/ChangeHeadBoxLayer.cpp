/*
 * Lists the frames that the server sends and has the chosen one set. `showFrames` sorts them into
 * rows, which the grid draws from `rows_` through `showRow`. A touch on a frame ends in `choose`:
 * an unlocked one is sent to the server, a locked one only tells its description.
 */
#include "app/scenes/UI/PlayerInfo/ChangeHeadBoxLayer.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"

namespace {

constexpr size_t framesInARow = 3;

bool isUnlocked(const Json& frame) {
    return frame["status"].toInt() == 1;
}

}  // namespace

void ChangeHeadBoxLayer::initUI() {
    loadDialog("CSB/PlayerInfo/ChangeHeadBoxLayer.csb", Outside::tap);
    send(Req::LeaderGetAvatarInfo);
}

void ChangeHeadBoxLayer::cbRequest(Request request, const Json& reply) {
    // Both requests answer here. The reply to a choice closes the dialog, and only the other one
    // carries the list.
    if (request == Req::LeaderSetAvatar) return deleteMe(Changed::yes);
    showFrames(reply["avatar_info"]);
}

void ChangeHeadBoxLayer::showFrames(const Json& frames) {
    for (const bool unlocked : {true, false}) {
        // A header is a row without frames, which is also how the height of a row is told below.
        rows_.push_back({unlocked ? "IMGUI/UserInfo/headBoxUnlock.png" : "IMGUI/UserInfo/headBoxLock.png"});
        for (const Json& frame : frames.items()) {
            if (isUnlocked(frame) != unlocked) continue;
            // A count of 0 or 3 starts a new row, so a header never takes frames itself. Four
            // unlocked frames give the header, a row of three and a row of one.
            if (rows_.back().frames.size() % framesInARow == 0) rows_.emplace_back();
            rows_.back().frames.push_back(frame);
        }
    }
    GridView& list = ui_.grid("list", {ui_.get("list").size.width, 160}, "CSB/PlayerInfo/FrameRow.csb", rows_,
                              [this](const Ui& cell, const Row& row) { showRow(cell, row); });
    // Headers are 60 high and rows of frames 160. The grid was made with 160 for all, so it has to
    // reload once the rule is set.
    list.lengthOfRow = [this](int row) { return rows_[row].frames.empty() ? 60.f : 160.f; };
    list.reload();
}

void ChangeHeadBoxLayer::showRow(const Ui& cell, const Row& row) {
    cell.picture("header", row.header);
    for (size_t place = 0; place < framesInARow; ++place) {
        const std::string name = formatText("frame%d", place + 1);
        cell.show(name, place < row.frames.size());
        if (place >= row.frames.size()) continue;
        const Json frame = row.frames[place];
        cell.text(name + "/caption", frame["name"]);
        auto& head = cell.keep<ComLeaderHead>(name + "/head");
        head.updateUI(PlayerHead{{.frame = frame["icon"].toText()}});
        head.onClick = [this, frame] { choose(frame); };
    }
}

void ChangeHeadBoxLayer::choose(const Json& frame) {
    MusicDirector::playUISure();
    if (!isUnlocked(frame)) return showToast(frame["desc"].toText());
    send(Req::LeaderSetAvatar, {{"frame", frame["frame_id"]}});
}
