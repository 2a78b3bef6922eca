#pragma once

#include "app/Common/Labels/ColorLabel.h"
#include "app/Common/Screens/CLayerBase.h"

struct ShopModule;

// The confirm dialog: a title, a message, up to two buttons and a close button. `fncb` hears once what ended it.
//     open<TipNode>(*this, TipNode::okCancel(question, [this] { leaveGuild(); }));
class TipNode final : public CLayerBase {
public:
    enum Type { noButton = 0, typeOne = 1, typeTwo = 2 };
    enum class Answer { one = 1, two = 2, closed = 3 };  // the only or first button, the second, neither

    struct Params {
        Type mytype = noButton;
        std::string myContent;
        std::string tipName;
        Owned<ColorLabel> colorLabel;  // a message in colours; the dialog centres it
        std::string btnTextOne, btnTextTwo;
        int btnTypeOne = 3, btnTypeTwo = 2;  // picture numbers, for two buttons
        float btnSizeOne = 35, btnSizeTwo = 35;
        std::optional<std::string> btnTextTwoTipText;  // with it, the second button only shows this toast
        bool isRevert = false;                         // the second button stands on the left
        bool bSideClose = true;                        // has a close button, and closes on a touch outside
        LBAnimType animType = LBAnimType::DEFAULT;
        Callback<Answer> fncb;
    };
    // The usual question, with "OK" on the left and "Cancel" on the right.
    static Params okCancel(std::string question, Callback<> onOk);

    explicit TipNode(Params);

    void deleteMe(Answer);
    void updateUI(std::string_view message);

    // Whom a shop's goods are to be sent to, and for how much.
    void setShopSendTextTip(const ShopModule& goods, std::string_view receiver);
    // What a room of the god-weapon palace costs.
    struct Price {
        std::optional<int64_t> needed, owned;
    };
    void setGodPlaleTextTip(Price starStamina, Price coin);
    // What a night strike costs now. Its screen keeps that up to date while `crowIs` is set.
    void upDateNeedCoin(int64_t cost);
    bool crowIs = false;

private:
    using CLayerBase::updateUI;

    void initUI() override;
    void touchedOutside() override { deleteMe(Answer::closed); }
    void tellOpener() override;
    void setMyContent();
    void setMyBtn();
    void addButton(std::string_view holder, Answer);
    ColorLabel& addHeadLine(float belowTitle);

    Params params_;
    Answer answer_ = Answer::closed;
};
