#pragma once

#include <span>

#include "app/Network/RequestTarget.h"

// What a login asks for once it has its tables, one request after the other, and what follows the last reply. The
// start scene walks it, and so does every test that logs in.
namespace LoginChain {

std::span<const Request> steps();
void send(RequestTarget&, Request step);
void finish();

}  // namespace LoginChain
