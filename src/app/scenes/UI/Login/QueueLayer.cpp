#include "app/scenes/UI/Login/QueueLayer.h"

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "engine/widgets/Layout.h"

using Language::getLanText;

void QueueLayer::init() {
    const Layout ui = Layout::load(*this, "CSB/Logon/QueueLayer.csb");
    body_ = &ui.get<Label>("queueText");
    const QVButton::Caption caption{getLanText("QueueLayerTip3"), 32, AnniuOLColor[2]};
    auto& button = ui.get("queueBtn").add<QVButton>("IMGUI/Common/anniu2.png", caption);
    button.mysetScale(0.8f);
    button.onClick = [this] {
        MusicDirector::playUISure();
        onChooseArea();
    };
    every(5, [this] { update(); });
    every(60, [this] { onRetry(); });
}

void QueueLayer::update() {
    body_->setText(getLanText("QueueLayerTip4", --num_));
}
