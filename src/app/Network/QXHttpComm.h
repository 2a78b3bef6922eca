#pragma once

#include "engine/base/Json.h"
#include "engine/base/Lock.h"
#include "engine/scene/Signal.h"
#include "rules/protocol/QXProtocol.h"

// The client of the account platform. One request is under way at a time, and blocks the running scene's input. A
// failure is toasted and reaches nobody. The session owns it.
class QXHttpComm final : public virtual Mortal {
public:
    // `values` are those of the operation's fields, in their order, with passwords as they were typed. It is dropped
    // while another is under way. `onSuccess` may send the next, which then keeps the input blocked.
    void sendRequest(QXOp, std::vector<std::string> values, Owner, Callback<const Json&> onSuccess);

    Signal<QXOp, const Json&> succeeded;  // before the sender hears of it

private:
    void dataParse(QXOp, const Json& reply, const Callback<const Json&>& onSuccess) const;

    Lock::Token block_;  // held while a request is under way
};
