#pragma once

#include "engine/base/Json.h"
#include "engine/base/Lock.h"
#include "engine/base/Url.h"
#include "engine/net/Http.h"

class Node;

// Whoever posts to the payment platform. Each post ends in one of the two calls, while its sender lives.
class ChargeTarget : public virtual Mortal {
public:
    // A plain text for the operations that answer one, else what was decoded.
    virtual void cbChargeHttpCommRequest(std::string_view operation, const Json& answer) = 0;
    virtual void cbChargeException(std::string_view operation) = 0;
};

// The client of the payment platform. While a post runs, it shows the connecting dialog and blocks the scene's input;
// what got lost is posted again, and a failure is toasted. The session owns it.
class QXChargeHttpComm final : public virtual Mortal {
public:
    ~QXChargeHttpComm() override { removeDlg(); }

    void sendPostRequest(std::string operation, ChargeTarget&, QueryFields form);

private:
    struct Post {
        std::string operation;
        Weak<ChargeTarget> target;
        QueryFields form;
    };

    void transmit(const Post&);
    void transferDone(const Post&, const Http::Reply&);
    bool autoRetry(const Post&);
    void showConnecting();
    void removeDlg();

    int autoRetryTime = 0;  // shared by all posts, and not cleared by a success
    Weak<Node> dialog_;
    Lock::Token block_;
};
