/*
 * Puts short messages on the running scene as nodes that play one sequence (appear, stay, fade)
 * and then remove themselves. Toasts look for a resting place among those already showing and rise
 * to it; the burst and the banners have fixed heights and don't count as obstacles. No list of
 * live toasts is kept: they are found among the scene's children by type, place, text or name. A
 * banner's coloured segments are put together first, and nothing is added if they come out empty.
 */
#include "app/Common/Dialogs/QuickAlert.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "CommDef.h"
#include "app/Common/Labels/ColorLabel.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "app/Openers/Toast.h"
#include "app/Openers/Toasts.h"
#include "engine/draw/NinePatch.h"
#include "engine/scene/Director.h"

namespace {

constexpr char ribbonPicture[] = "IMGUI/Common/newTip.png";
constexpr char plainToastName[] = "toast";
constexpr float toastRise = 146;
constexpr double toastStay = 0.6;
constexpr float fontSize = 25;

// Holds a message above the middle of the running scene.
class Alert final : public Node {
public:
    static Alert& show(std::string_view name, float aboveMiddle) {
        Scene& scene = the<Director>().running();
        auto& alert = scene.add<Alert>();
        alert.name = name;
        alert.pos = scene.size.center() + Point{0, aboveMiddle};
        alert.z = LAYER_ZODER::QuickAlert;
        alert.passesOpacity = true;
        return alert;
    }

    // Where a toast comes to rest above the scene's middle, and the room that it takes there.
    struct Place {
        float y = 0, height = 0;
        // Edges that only touch don't overlap: two toasts 60 high may stand 60 apart.
        bool overlaps(const Place& other) const { return std::abs(y - other.y) < (height + other.height) / 2; }
    };
    // Empty for the burst and the banners, so that toasts ignore them.
    std::optional<Place> place;
    std::string text;  // of a plain toast

    bool isAwaited() const { return bool(onFinished_); }

    // Plays `entry`, stays, fades and goes.
    void play(Action entry, double stay, double fade, WeakCallback<> onFinished = {}) {
        onFinished_ = std::move(onFinished);
        run(seq(std::move(entry), delay(stay), fadeOut(fade), call([this] {
                    // Copied out before remove(), which may destroy this toast and the running
                    // lambda with it. It is called last, so that the listener finds the toast
                    // gone.
                    const WeakCallback<> finished = onFinished_;
                    remove();
                    finished();
                })));
    }

private:
    // Old news by the time its scene is uncovered, unless somebody waits for its end.
    void onExit() override {
        if (!onFinished_) remove();
    }

    WeakCallback<> onFinished_;
};

// The usual place, unless another toast stands there: then the first free one below, or else above.
Alert::Place freePlace(float height) {
    const Scene& scene = the<Director>().running();
    std::vector<Alert::Place> taken;
    for (Node* child : scene.children())
        if (const auto* toast = dynamic_cast<Alert*>(child); toast && toast->place) taken.push_back(*toast->place);
    const float highest = scene.size.height / 2 - height / 2;
    for (const int direction : {-1, +1}) {
        Alert::Place place{toastRise, height};
        const auto inTheWay = [&] {
            return std::ranges::find_if(taken, [&](const auto& other) { return place.overlaps(other); });
        };
        // Each step moves the place to the edge of a toast in its way, further in the same
        // direction, so the search ends. With toasts 60 high at 146 and 86, it goes from 146 to 86
        // and then to 26.
        for (auto other = inTheWay(); other != taken.end(); other = inTheWay())
            place.y = other->y + float(direction) * (other->height + height) / 2;
        // Any further out, the toast would stick out of the scene.
        if (std::abs(place.y) <= highest) return place;
    }
    // With no room either way it overlaps at the usual place rather than not showing.
    return {toastRise, height};
}

// The picture grows with the lines of its text. Answers its height.
float addText(Alert& toast, std::string_view picture, std::string_view text, float textY = 0) {
    auto& ground = toast.add<Sprite>(picture);
    auto& label = toast.add<Label>(text, TextStyle{.font = FONTFAMILYNAME, .size = fontSize});
    label.setBox({700, 0});
    label.setAlign(Align::center);
    label.pos.y = textY;
    if (const size_t lines = label.lineCount(); lines > 1)
        ground.size.height += label.size.height * float(lines - 1) / float(lines);
    return ground.size.height;
}

void rise(Alert& toast, Alert::Place place, double stay = toastStay, WeakCallback<> onFinished = {}) {
    toast.place = place;
    // The move below lifts the toast by `toastRise`, so it has to start that far beneath its
    // place: for 86 it starts at -60.
    toast.pos.y += place.y - toastRise;
    toast.opacity = 0;
    toast.play(together(moveBy(1, {0, toastRise}, ease::elasticOut(1)), fadeIn(0.3)), stay, 0.5, std::move(onFinished));
}

// A text that is told again, as for each tap on what is locked, takes the place of its first telling.
std::optional<Alert::Place> leftBy(std::string_view text) {
    for (Node* child : the<Director>().running().children()) {
        auto* toast = dynamic_cast<Alert*>(child);
        if (!toast || !toast->place || toast->text != text) continue;
        // One that somebody waits for plays on, so that its callback still comes at its end; the
        // new toast lies over it.
        if (!toast->isAwaited()) toast->remove();
        return toast->place;
    }
    return {};
}

void showPlain(std::string_view text, double stay, WeakCallback<> onFinished = {}) {
    const std::optional<Alert::Place> left = leftBy(text);
    Alert& toast = Alert::show(plainToastName, 0);
    toast.text = text;
    const float height = addText(toast, ribbonPicture, text);
    // The new toast has no place until rise() sets it, so freePlace() doesn't take it for an
    // obstacle.
    rise(toast, left ? *left : freePlace(height), stay, std::move(onFinished));
}

bool hasOrToast(int64_t owned, int64_t amount, std::string_view key) {
    if (owned < amount) QuickAlert::showDlg(Language::getLanText(key));
    return owned >= amount;
}

void addSegment(ColorLabel& line, std::string_view segment) {
    // "Hello|red" is shown in red, and so is "Hello|red|x", as what follows a second bar is
    // dropped. "Hello" alone is white, and a segment without text adds nothing.
    const size_t bar = segment.find('|');
    const std::string_view text = segment.substr(0, bar), rest = bar == segment.npos ? "" : segment.substr(bar + 1);
    if (!text.empty()) line.addString(text, QuickAlert::broadCaseColor(rest.substr(0, rest.find('|'))), fontSize);
}

}  // namespace

void showToast(std::string_view text, WeakCallback<> onFinished) {
    QuickAlert::showDlg(text, QuickAlert::Turn::always, std::move(onFinished));
}

void QuickAlert::showDlg(std::string_view text, Turn turn, WeakCallback<> onFinished) {
    // A message dropped here doesn't call `onFinished` either.
    if (turn == Turn::oneAtATime && the<Director>().running().childByName(plainToastName)) return;
    showPlain(text, toastStay, std::move(onFinished));
}

double showToasts(const std::vector<std::string>& lines) {
    constexpr double gap = 0.4, reading = 0.25;
    for (size_t i = 0; i < lines.size(); ++i) {
        // Later lines stay shorter, so that all begin to fade together, and more lines leave more
        // time for reading. Three lines start at 0, 0.4 and 0.8 s and stay for 1.9, 1.5 and 1.1 s.
        const double stay = toastStay + reading * double(lines.size() - 1) + gap * double(lines.size() - 1 - i);
        the<Director>().running().content().after(gap * double(i), [=, text = lines[i]] { showPlain(text, stay); });
    }
    // One gap for each line, 1.2 s for three; the toasts are still showing then.
    return gap * double(lines.size());
}

void QuickAlert::showDlgBombEx(std::string_view text) {
    Alert& toast = Alert::show("burstToast", toastRise);
    addText(toast, "IMGUI/Common/newTip1.png", text, -8);
    toast.setScale(0.2f);
    toast.play(scaleTo(0.1, 1), 0.6, 0.5);
}

void QuickAlert::showDlgDefault(std::string_view first, std::string_view middle, std::string_view last) {
    Alert& toast = Alert::show("threePartToast", 0);
    const auto& ribbon = toast.add<Sprite>(ribbonPicture);
    const Alert::Place place = freePlace(ribbon.size.height);
    auto& line = toast.add<ColorLabel>();
    line.addString(first, QualityColor::white, fontSize);
    line.addString({.text = std::string(middle), .color = QualityColor::gold, .size = fontSize, .font = ""});
    line.addString(last, QualityColor::white, fontSize);
    line.setCenter();
    rise(toast, place);
}

bool QuickAlert::showDlgCoin(int64_t amount) {
    return hasOrToast(the<UserData>().getUserInfo().coin_, amount, "T_noCoin");
}

bool QuickAlert::showDlgGold(int64_t amount) {
    return hasOrToast(the<UserData>().getUserInfo().gold_, amount, "T_noGold");
}

void QuickAlert::doBroadcast(const Json& data) {
    doOpenBroadcast(data["notice"]["1"], BannerLine::upper);
    doOpenBroadcast(data["notice"]["2"], BannerLine::lower);
}

void QuickAlert::doOpenBroadcast(const Json& segments, BannerLine which) {
    const BaseScene* scene = BaseScene::current();
    // News that comes on other scenes is dropped, not kept for later.
    if (!scene || !(scene->RedGiftFig || scene->bFightScene)) return;

    Owned<ColorLabel> line = make<ColorLabel>();
    if (segments.isText()) addSegment(*line, segments.toText());
    for (const Json& segment : segments.items()) addSegment(*line, segment.toText());
    if (line->getContentWidth() <= 0) return;
    line->setCenter();

    constexpr Size bannerSize{1130, 48};
    line->fitInto(bannerSize.width);
    const bool upper = which == BannerLine::upper;
    // These heights are 53 apart and a banner is 48 high, so both can show at once with 5 between
    // them.
    Alert& banner = upper ? Alert::show("upperBanner", 257) : Alert::show("lowerBanner", 204);
    banner.add<NinePatch>(ribbonPicture, bannerSize);
    banner.add(std::move(line));
    banner.opacity = 0;
    // With both fades the upper banner lasts 3.4 s, the lower one 2.4 s.
    banner.play(fadeIn(0.2), upper ? 3 : 2, 0.2);
}

Color QuickAlert::broadCaseColor(std::string_view name) {
    static constexpr std::pair<std::string_view, Color> colors[]{
        {"green", {0, 255, 0}},    {"blue", {0, 0, 255}},     {"purple", {128, 0, 12}},
        {"orange", {255, 255, 0}}, {"yellow", {255, 255, 0}}, {"red", {255, 0, 0}},
    };
    for (const auto& [known, color] : colors)
        if (known == name) return color;
    // Also the colour of a segment that names none.
    return Color::white;
}
