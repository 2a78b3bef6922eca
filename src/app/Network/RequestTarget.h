#pragma once

#include <optional>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"
#include "rules/Requests.h"

// The diamonds that the player saw on what he tapped, or was asked about: what was drawn, never worked out anew at the
// tap. 0 is for what was called free. The server refuses to take more.
struct Shown {
    int64_t coins = 0;
    bool operator==(const Shown&) const = default;
};

// Whatever sends requests: a screen, a scene, a plain node, a store. It is held weakly: when it is gone, the stores
// are merged all the same and nobody is told. Each request that goes out ends in one of the two calls below, which
// never come inside `send`, and may send again; only the open-id requests that their sender has withdrawn through
// `ReCallOpenId` end unheard.
class RequestTarget : public virtual Mortal {
public:
    // Whether it has sent: not while an equal request of this sender is under way, nor diamonds at a quick second tap,
    // so hide, lock or predict only after true. Typed text is percent-encoded by the caller. Whatever costs diamonds,
    // or is called free, says what it showed: `send(Req::GemLgwOpenHole, {{"lgw_id", id_}}, Shown{price_})`.
    bool send(Request, const Json& data = {}, std::optional<Shown> = {});
    bool isSending(Request) const;  // with any data

protected:
    const Json& sent() const { return sent_; }  // in `cbRequest` and `cbRefused`: the data of the request they answer

private:
    friend class HttpComm;

    void hear(Request, const Json& data, const Json* reply);  // without a reply: it was refused

    // A success. The stores are merged already; `reply` is the method's own result.
    virtual void cbRequest(Request, const Json& /*reply*/) {}
    // Any other end: put back what was hidden, locked or predicted before sending.
    virtual void cbRefused(Request) {}

    Json sent_;
};
