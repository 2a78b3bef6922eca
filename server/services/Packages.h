#pragma once

#include "server/Content.h"
#include "server/net/HttpServer.h"

// The zips of art that editions which ship without it fetch later, and their version files. A zip is made of the
// server's own resources when it is first asked for, on the HTTP server's second thread.
class Packages {
public:
    static bool serves(std::string_view path);
    HttpServer::Answer answer(std::string_view path, const Content&);

    // The open-id reply's "split_package"; nothing for an edition that ships whole.
    static Json offerFor(const Json& edition, const std::string& address, const Content&);

private:
    // By path. The second thread fills them; the server's reads one only when that has been at it.
    std::map<std::string, std::shared_ptr<std::string>, std::less<>> zips_;
};
