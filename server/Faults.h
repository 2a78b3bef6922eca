#pragma once

#include <deque>

#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "rules/Requests.h"

// A way in which the server misbehaves when a test asks it to. Only `late` and `lostReply` act on the request.
struct Fault {
    enum class Kind { refuse, answer, late, lostRequest, lostReply };

    static Fault refuse(int returnCode, std::string message = "Refused.") {
        return {Kind::refuse, returnCode, std::move(message)};
    }
    static Fault answer(std::string body) { return {Kind::answer, 200, std::move(body)}; }
    static Fault rubbish() { return answer("<html>Welcome to the hotel's network</html>"); }
    static Fault httpStatus(int status) { return {Kind::answer, status}; }
    static Fault late(double seconds) { return {.kind = Kind::late, .seconds = seconds}; }  // by the server's clock
    // Both drop the connection.
    static Fault lostRequest() { return {Kind::lostRequest}; }
    static Fault lostReply() { return {Kind::lostReply}; }

    Kind kind;
    int code = 0;
    std::string text;
    double seconds = 0;
};

// Which of the coming requests meet which fault.
class Faults {
public:
    void next(const Fault& fault, int times = 1) { planned_.push_back({std::nullopt, fault, times}); }
    void on(Request request, const Fault& fault, int times = 1) { planned_.push_back({request, fault, times}); }
    // That share of all other requests meets one of `faults`.
    void share(double share, uint64_t seed, std::vector<Fault> faults);

    std::optional<Fault> draw(std::optional<Request>);

private:
    struct Planned {
        std::optional<Request> request;
        Fault fault;
        int times;
    };

    std::deque<Planned> planned_;
    double share_ = 0;
    Random random_{0};
    std::vector<Fault> shared_;
};
