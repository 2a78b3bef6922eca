/*
 * Lists the awards as a row of cells with one chest each, and either shows them open at once or
 * opens them one after the other. When animated, initUI schedules one openChest for each cell and
 * a last timer that uncovers the list. While that timer runs, a touch outside doesn't close the
 * panel.
 */
#include "app/scenes/UI/MainCity/GaCha/GachaSaoDang.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "engine/figure/Figure.h"
#include "engine/widgets/ScrollView.h"
#include "rules/battles/GodTrial.h"

namespace {

constexpr float cellWidth = 112;
constexpr int inView = 5;

}  // namespace

void GachaSaoDang::initUI() {
    loadCsbFile("CSB/MainCity/GaCha/GachaSaoDang.csb");
    closeOnTouchOutside(ui_.get("bg"), Outside::press);
    addCloseButton(ui_.get("closeBtnNode"));
    const std::vector<StuffInfo> awards = ComFunc::getAwardData(chests_);
    auto& list = ui_.get<ScrollView>("list");
    // The content is at least five cells wide: 3 awards still give 560, 8 give 896.
    list.setContentSize({cellWidth * float(std::max<size_t>(awards.size(), inView)), list.size.height});

    int number = 0;
    for (const StuffInfo& award : awards) {
        Node& place = list.content().add<Node>();
        // Centres the cell in its column, at 56, 168 and so on; from here on number counts from 1.
        place.pos.x = cellWidth * (float(number++) + 0.5f);
        const Ui cell = Ui::load(place, "CSB/MainCity/GaCha/GachaBox.csb");
        cell.text("caption", getLanText("GachaTip1", GodTrial::floorsPerChest * number));
        cell.put<ComStuffHead>("icon", award).showNum().setNumScale(10.f / 7).addLongCall();
        cell.show("icon", !animate_);
        cell.put<Figure>("chest", "Img/UiSpine/boxAnimation/boxAnimation.ExportJson")
            .play(animate_ ? "box1-1" : "box3-1");
        if (animate_) after(1 + 0.7 * (number - 1), [this, cell, number] { openChest(cell, number); });
    }
    if (!animate_ || awards.empty()) return;
    const auto showOpening = [this](bool opens) {
        ui_.show("listCover", opens);
        ui_.show("closeBtnNode", !opens);
    };
    // Ends 0.6 seconds after the last chest has started: with 3 chests that one starts at 2.4, and
    // the list is uncovered at 3.
    opening_ = after(0.9 + 0.7 * number, [showOpening] { showOpening(false); });
    showOpening(true);
}

void GachaSaoDang::openChest(const Ui& cell, int number) {
    auto& list = ui_.get<ScrollView>("list");
    const int share = std::min(number, inView);
    // Chest 2 fills the bar from 100 to 200 of 500; from the fifth on, each refills the last
    // fifth.
    run(tween(0.5, [this, share](double way) { ui_.bar("bar", int64_t(100 * (share - 1 + way)), 100 * inView); }));
    // Chest 7 scrolls the list by two cells, to -224, and so stands last of the five in view.
    if (number > inView) list.scrollTo({-cellWidth * float(number - inView), 0}, 0.3);
    after(number > inView ? 0.4 : 0.3, [cell] {
        auto& chest = cell.made<Figure>("chest");
        chest.play("box2-1");
        chest.onComplete = [&chest](const std::string&) { chest.play("box3-1"); };
        cell.get("icon").setScale(0.01f);
        cell.get("icon").run(seq(delay(0.2), show(), scaleTo(0.3, 0.7f)));
    });
}

void GachaSaoDang::touchedOutside() {
    if (!opening_.running()) CLayerBase::touchedOutside();
}
