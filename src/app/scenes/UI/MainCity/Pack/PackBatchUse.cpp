/*
 * Lets the player set a count between zero and a limit and hands it to the callback. The nested
 * picker holds the rules: it starts at the whole stock, and presses on it pass through stepTo,
 * which clamps them. An optional cap set after opening narrows the range further.
 */
#include "app/scenes/UI/MainCity/Pack/PackBatchUse.h"

#include "app/Common/Buttons/NumPicker.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"

// The press that runs into a bound stops there silently; the next one says why.
class PackBatchUse::Picker final : public NumPicker {
public:
    explicit Picker(std::string itemId) : itemId_(std::move(itemId)) {}

    // A cap above the stock leaves the number alone, because the stock is then the tighter bound.
    void setMax(int max) {
        max_ = max;
        if (max <= owned()) showNum(max);
    }

private:
    int64_t owned() const { return the<ItemData>().returnItemNumById(itemId_); }

    void init() override {
        NumPicker::init();
        showNum(owned());
    }

    // With 7 owned and 5 shown, a step to 15 lands on 7 without a word; the next step up finds 7
    // already shown and toasts. The cap is tested on the number already clamped to the stock, so
    // one press gives at most one reason.
    void stepTo(int64_t proposed) override {
        MusicDirector::playUISure();
        const auto bound = [&](int64_t most, const std::string& reason) {
            if (proposed > most && getNum() >= most) showToast(reason);
            proposed = std::min(proposed, most);
        };
        bound(owned(), getLanText("PackisFull"));
        if (max_) bound(*max_, getLanText("PackTip3") + std::to_string(*max_) + getLanText("singleton"));
        showNum(std::max<int64_t>(proposed, 0));
    }

    std::string itemId_;
    std::optional<int> max_;
};

void PackBatchUse::initUI() {
    loadDialog("CSB/MainCity/Pack/PackBatchUse.csb");
    const StuffInfo item = ComFunc::getStuffInfoById(itemId_);
    ui_.text("title", item.name_);
    ui_.text("owned", getLanText("PackTip1", item.myNum_));
    picker_ = &ui_.put<Picker>("picker", itemId_);
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [this] { dismiss(); });
    ui_.button("btnUse", {anniu(2), getLanText("use")}, [this] {
        picker_->getNum() > 0 ? onConfirm_(int(picker_->getNum())) : void(showToast(getLanText("PackBatchUseTip2")));
    });
}

// The picker is created in initUI, so the dialog must be open before this is called.
void PackBatchUse::setMax(int max) {
    picker_->setMax(max);
}
