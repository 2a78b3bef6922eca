#include "app/Screens/HomeStage.h"

#include "CommDef.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Language/LanguageTable.h"
#include "app/Network/HttpComm.h"
#include "app/Screens/ScreenTable.h"
#include "engine/draw/Sprite.h"
#include "engine/text/RichText.h"
#include "engine/widgets/Button.h"

namespace {

// The file that a node asked for in vain, if any.
std::string missingPictureOf(const Node& node) {
    if (auto* sprite = dynamic_cast<const Sprite*>(&node); sprite && !sprite->picture()) return sprite->file();
    if (auto* patch = dynamic_cast<const NinePatch*>(&node); patch && !patch->picture()) return patch->file();
    if (auto* button = dynamic_cast<const Button*>(&node); button && !the<Files>().exists(button->faces().normal))
        return button->faces().normal;
    return "";
}

std::string textOf(const Node& node) {
    if (auto* label = dynamic_cast<const Label*>(&node)) return label->text();
    if (auto* rich = dynamic_cast<const RichText*>(&node)) return rich->text();
    return "";
}

// A key that has no text, or one that nobody looked up.
bool showsKey(const std::string& text) {
    const LanguageTable& language = the<LanguageTable>();
    const auto isInText = [&](const std::string& key) { return !key.empty() && text.find(key) != text.npos; };
    return std::ranges::any_of(language.missedKeys(), isInText) || language[text].toText(text) != text;
}

}  // namespace

HomeStage::HomeStage(const Stage::Options& options)
    : TestStage(account().lv(60).gold(5'000'000).coin(50'000), {.stage = options}),
      home_(the<Director>().replace<BaseScene>()) {
    home_->RedGiftFig = true;
    auto& landscape = home_->addHomeChild(make<Sprite>("IMGUI/Load/loading3.jpg"));
    landscape.pos = GS_SCREEN_CENTER;
    landscape.setScale(BGScale);
    settle();
    shownAtHome_ = shownThings();
}

size_t HomeStage::shownThings() {
    return size_t(std::ranges::count_if(all<Node>(), [](Node* node) {
        return node->shown() && (node->touch == TouchMode::swallows || dynamic_cast<Sprite*>(node) ||
                                 dynamic_cast<NinePatch*>(node) || dynamic_cast<Label*>(node));
    }));
}

bool HomeStage::atHome() {
    return &scene() == home_.get() && !scene().inputLock.held() && !the<HttpComm>().getIsHttpBusy() &&
           shownThings() == shownAtHome_;
}

void HomeStage::tapWayOut(std::string_view wayOut) {
    if (wayOut == ScreenRow::outside) tap(Point{6, scene().size.height / 2});
    if (shows(wayOut)) tap(wayOut);
}

std::vector<std::string> HomeStage::blemishes() {
    std::vector<std::string> found;
    for (const Node* node : all<Node>()) {
        if (!node->shown()) continue;
        if (const std::string file = missingPictureOf(*node); !file.empty()) found.push_back("no picture " + file);
        if (const std::string text = textOf(*node); showsKey(text)) found.push_back("a bare key in " + text);
    }
    return found;
}
