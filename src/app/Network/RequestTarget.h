#pragma once

#include "engine/base/Json.h"
#include "engine/base/Weak.h"
#include "rules/Requests.h"

// Whatever sends requests: a screen, a scene, a plain node, a store. It is held weakly: when it is gone, the stores
// are merged all the same and nobody is told. Each request that goes out ends in one of the two calls below, which
// never come inside `send`, and may send again; only the open-id requests that their sender has withdrawn through
// `ReCallOpenId` end unheard.
class RequestTarget : public virtual Mortal {
public:
    // Does nothing while an equal request of this sender is under way. Typed text is percent-encoded by the caller.
    void send(Request, const Json& data = {});

private:
    friend class HttpComm;

    // A success. The stores are merged already; `reply` is the method's own result.
    virtual void cbRequest(Request, const Json& /*reply*/) {}
    // Any other end: put back what was hidden, locked or predicted before sending.
    virtual void cbRefused(Request) {}
};
