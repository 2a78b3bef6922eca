#include "app/Network/RequestTarget.h"

#include "app/Network/HttpComm.h"
#include "engine/base/Services.h"

void RequestTarget::send(Request request, const Json& data) {
    the<HttpComm>().sendRequest(request, *this, data);
}
