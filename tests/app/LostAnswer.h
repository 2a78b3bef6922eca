#pragma once

#include "app/TestStage.h"

// What the player does in `act` happens on the server, but its answer never comes, and he closes the error. Then he
// buys something else: from there on the same tap is a new request.
inline void loseAnswer(TestStage& stage, Request request, const std::function<void()>& act) {
    constexpr int lossesBeforeError = 3;
    stage.fail(request, Fault::lostReply(), lossesBeforeError);
    act();
    stage.settle().tap("netClose").settle();
    RequestTarget purchase;
    purchase.send(Req::BuyBuyTicket, {{"num", 1}}, anyPrice);
    stage.settle();
    stage.takeSent();
}
