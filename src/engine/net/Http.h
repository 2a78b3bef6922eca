#pragma once

#include <list>

#include "engine/base/Callback.h"
#include "engine/base/Files.h"
#include "engine/base/Url.h"
#include "engine/base/Weak.h"

// The HTTP client, `the<Http>()`: any number of transfers at once, over http and https only. Callbacks run at the
// start of a frame, never inside `send`. Connections are kept open; a request that finds its kept connection dead is
// sent once more on a new one.
class Http {
public:
    struct Reply {
        int status = 0;  // 0: no whole answer came
        std::string body;
        std::string error;  // why none came

        bool ok() const { return status == 200; }
    };

    struct Request {
        // Goes out as it is, braces and quotes included. Only what can't travel is percent-encoded: spaces, control
        // characters and "#".
        std::string url;
        std::optional<QueryFields> form;        // with a form it is a POST, else a GET
        double timeout = 15;                    // for all of it, in real seconds; 0: none
        double silenceTimeout = 30;             // for connecting, and for a transfer that stands still
        Path saveTo;                            // the body goes to this file instead of into the reply
        Callback<int64_t, int64_t> onProgress;  // bytes so far, and in all (0: unknown)
        Callback<const Reply&> onDone;          // once, however it ends
    };

    Http();
    Http(const Http&) = delete;
    ~Http();

    // Hands the request to the network now. When its owner is gone it is aborted and falls silent.
    void send(Owner, Request);
    void abort(const Mortal& owner);  // all of that owner's, silently
    size_t underWay() const;

    // Takes in what has arrived and calls back. The engine does so in every frame.
    void step();
    // Takes it in without calling back yet, and answers how many transfers still wait for their end.
    size_t unanswered();

private:
    class Transfer;

    void exchangeBytes();

    void* multi_;
    std::list<Transfer> transfers_;
};
