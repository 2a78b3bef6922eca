#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The notice board: the titles of the notices that are open now, and the text of the selected one. The board that the
// city opens by itself shows the publicity pictures before it goes.
class NoticeLayer final : public CLayerBase {
public:
    enum class Pictures { none, afterwards };

    explicit NoticeLayer(Pictures pictures = Pictures::none) : CLayerBase{{.bDark = true}}, exNotice(pictures) {}

private:
    void initUI() override;
    void showContent(const std::string& content, int index);
    void closeBoard();
    void showNextPicture();

    Pictures exNotice;
    std::map<int, Node*> contents_;  // of the notices that have been shown
    int shown_ = -1;
    std::vector<std::string> pictures_;
    size_t picturesShown_ = 0;
};
