/*
 * Shows a box of rules over the running scene. Both ways in look up title and text by type and
 * hand them to one helper, which adds the box and ties the caller's callback to its closing. The
 * box loads its layout, then either grows to the height of its text or moves the text into a
 * scrolling list, and springs open.
 */
#include "app/Common/Dialogs/CommonRules.h"

#include "CommDef.h"
#include "app/Common/Screens/CLayerBase.h"
#include "app/Language/Language.h"
#include "app/Openers.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"

namespace {

class RulesBox final : public CLayerBase {
public:
    enum class Form { plain, scrolling };

    RulesBox(Form form, std::string title, std::string text)
        : CLayerBase{{.bDark = true}}, form_(form), title_(std::move(title)), text_(std::move(text)) {}

private:
    void initUI() override {
        z = LAYER_ZODER::RulesAlert;
        pos.y = SCALEOFFSET();
        const Layout ui = loadCsbFile("CSB/Common/CommonRules.csb");
        box_ = &ui.root();
        auto& text = ui.get<Label>("rulesText");
        text.setText(text_);
        form_ == Form::plain ? growAround(text) : putInList(text);

        ui.get<Label>("rulesTitle").setText(title_);
        // Comes after growAround(), which may have changed this height.
        ui.get("top").pos.y = box_->size.height;
        box_->setScale(0);
        box_->run(scaleTo(0.3, 1, ease::elasticOut(1)));
    }

    // A text 300 high makes the box 440 high and is placed at y 370.
    void growAround(Label& text) {
        box_->size.height = text.size.height + 140;
        text.pos.y = box_->size.height - 70;
    }

    void putInList(Label& text) {
        auto& list = box_->add<ScrollView>(Size{600, 550});
        list.name = "rulesList";
        list.pos = {25, 30};
        // At least as high as the list itself: a text 200 high gives 550, one 700 high gives 710.
        list.setContentSize({list.size.width, std::max(list.size.height, text.size.height + 10)});
        list.content().add(text.detach()).pos = {0, list.content().size.height - 5};
    }

    bool touchBegan(const Touch& finger) override {
        // While the box springs open it is still small, so a touch then closes nothing.
        if (!box_->hasActions() && !box_->hits(finger.point)) deleteMe();
        return true;
    }

    Form form_;
    std::string title_, text_;
    Node* box_ = nullptr;
};

Json titleOf(std::string_view type) {
    return Language::getLanTable("CommonRulesTip1")[type];
}

Json textOf(std::string_view type) {
    return Language::getLanTable("CommonRulesTip2")[type];
}

void showBox(RulesBox::Form form, const Json& title, const Json& text, WeakCallback<> callback) {
    auto& box = the<Director>().running().add<RulesBox>(form, title.toText(), text.toText());
    box.onClose = [callback](Changed) { callback(); };
}

}  // namespace

void openRules(std::string_view type, std::string_view customText) {
    CommonRules::showDlg(type, {}, customText);
}

void CommonRules::showDlg(std::string_view type, WeakCallback<> callback, std::string_view customStr) {
    // A type without a title gets a general one; the scrolling form has no such fallbacks.
    showBox(RulesBox::Form::plain, titleOf(type).orElse(Language::getLanText("CommonRulesError")),
            textOf(type).orElse(customStr), std::move(callback));
}

void CommonRules::showDlgScroll(std::string_view type, WeakCallback<> callback) {
    showBox(RulesBox::Form::scrolling, titleOf(type), textOf(type), std::move(callback));
}
