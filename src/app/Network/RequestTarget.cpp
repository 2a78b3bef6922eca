/*
 * Forwards requests to `HttpComm` with this object as their sender, and turns each answer into one
 * of two virtual calls.
 */
#include "app/Network/RequestTarget.h"

#include "app/Network/HttpComm.h"
#include "engine/base/Services.h"

bool RequestTarget::send(Request request, const Json& data, std::optional<Shown> shown) {
    return the<HttpComm>().sendRequest(request, *this, data, shown);
}

bool RequestTarget::isSending(Request request) const {
    return the<HttpComm>().isUnderWay(request, *this);
}

void RequestTarget::hear(Request request, const Json& data, const Json* reply) {
    // Stored first, so that `sent()` fits the answer being handled.
    sent_ = data;
    reply ? cbRequest(request, *reply) : cbRefused(request);
}
