#pragma once

#include "app/Network/RequestTarget.h"

// Sends requests and notes how they end.
struct Sender : RequestTarget {
    std::vector<Request> succeeded, refused;
    Json result;  // of the last success

    void cbRequest(Request request, const Json& reply) override {
        succeeded.push_back(request);
        result = reply;
    }
    void cbRefused(Request request) override { refused.push_back(request); }
};
