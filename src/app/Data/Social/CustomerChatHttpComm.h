#pragma once

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

enum class CustomerRequest { createRoom, chat, get };

// Whoever hears the support's answers.
class CustomerTarget : public virtual Mortal {
public:
    // Each reply brings the whole conversation: records of "side" (1: the player), "msg" and "create_time".
    virtual void cbCustomerRequest(CustomerRequest, const Json& conversation) = 0;
};

// The line to the support staff, at the info server. Its requests are plain ones of their own, and show no dialog. The
// session owns it.
class CustomerChatHttpComm final : public virtual Mortal {
public:
    // Every reply goes to the target of the latest request. `text` is what is said in a `chat`.
    void sendRequest(CustomerRequest, CustomerTarget&, std::string_view text = {});

private:
    Weak<CustomerTarget> target_;
};
