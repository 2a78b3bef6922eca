/*
 * Turns sightings of markers into prize boxes. They come from the host's camera or, without one,
 * from simulate(), and both go through seen(), which asks for a draw when it makes a box and
 * otherwise only moves the box. Each reply adds its awards to gachaDataArr, which init() empties,
 * so that the page below finds those of this visit alone.
 */
#include "app/scenes/UI/MainCity/Activity/Camera/ARIScene.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/UI/MainCity/Activity/Camera/ARArmature.h"

namespace {

// Covers the view until the first touch, wherever it lands.
class ARTouchTint final : public Layer {
    void init() override {
        Ui::load(*this, "CSB/MainCity/Activity/ARTouchTint.csb");
        after(0.1, [this] { touch = TouchMode::swallows; });
    }
    bool hits(Point) const override { return true; }
    bool touchBegan(const Touch&) override { return backKeyPressed(); }
    bool backKeyPressed() override {
        remove();
        return true;
    }
};

}  // namespace

void ARIScene::init() {
    the<ActivityData>().gachaDataArr.clear();
    // Without a camera on the host this is false, and simulate() takes over. The last callback is
    // what removes the scene when the host ends the camera.
    simulated_ = !Host::beginCamera(
        user().uid_, *this, [this](const Host::Marker& marker) { seen(marker); },
        [this] { the<Director>().pop(*this); });
    if (simulated_) simulate();

    const Ui ui = Ui::load(content(), "CSB/MainCity/Activity/ARIScene.csb");
    ui.button("btnBack", {.picture = "IMGUI/MainCityRes/ActivityRes/arBack.png", .sound = Click::recall},
              [this] { leave(); });
    leavesBy("btnBack");
    content().add<ARTouchTint>().z = 200;
}

void ARIScene::simulate() {
    constexpr std::string_view names[] = {"3", "6", "1"};
    auto& view = content().add<Sprite>("IMGUI/MainCityRes/ActivityRes/arView.jpg");
    view.pos = designSize.center();
    view.z = -1;

    Host::Marker marker{90, -1, 0.96896f, {215, 114}, 0.7f};
    // The counter is kept in the store and so outlasts the scene: at 0, 1, 2 and 3 it gives "3",
    // "6", "1" and "3" again.
    marker.name = names[size_t(the<ActivityData>().simulatedVisits++) % std::size(names)];
    seen(marker);
    // The loss of the first marker has to be reported before "4" is found, since seen() makes a
    // new box only when there is none.
    after(7, [this, marker]() mutable {
        marker.name = std::nullopt;
        seen(marker);
        marker.name = "4";
        seen(marker);
    });
}

void ARIScene::seen(const Host::Marker& marker) {
    // A marker without a name has been lost. Its box goes, so that the next marker gets a box and
    // a draw of its own.
    if (!marker.name) {
        if (box_) box_->remove();
        return;
    }
    const std::string number = std::to_string(Json(*marker.name).toInt());
    // A marker that has no award draws nothing and leaves a box that is already there where it is.
    if (!the<ActivityData>().getARGachaAward(number).exists()) return;
    // The request is tied to the making of the box, so that the many sightings of one marker cost
    // a single draw.
    if (!box_) {
        send(Req::ARGacha, {{"choice", Json(number).toInt()}});
        box_ = content().add<ARArmature>(number);
        box_->z = 3;
    }
    const float scale = (simulated_ ? 0.5f : 2) * marker.scale * 3;
    // The offset counts from the centre, with y the other way round: {215, 114} puts the box at x
    // + 215 and y - 114. The negative scaleX below mirrors it.
    box_->pos = designSize.center() + Point{marker.offset.x, -marker.offset.y};
    box_->scaleX = -scale;
    box_->scaleY = scale;
    box_->turn = marker.rotationY;
    box_->rotation = marker.rotationZ;
}

void ARIScene::cbRequest(Request, const Json&) {
    ActivityData& store = the<ActivityData>();
    const Json awards = store.awardShowData["award_show"];
    for (const Json& award : awards.items()) store.gachaDataArr.push_back(award);
    ComFunc::showAwardAlert(awards);
}

// With a real camera, the button does nothing while a draw is unanswered, so its awards aren't
// lost. After that only the camera is ended here; the callback given to beginCamera() removes the
// scene.
void ARIScene::leave() {
    if (simulated_)
        leaveScene();
    else if (!awaitsAnswer(*this))
        Host::endCamera();
}
