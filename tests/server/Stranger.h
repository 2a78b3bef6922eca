#pragma once

#include "rules/Requests.h"
#include "server/Call.h"

// A client that tries what no game would send. It knows no request's fields beforehand: it tells a request to its
// handlers as they stand in the table, on a copy of the world's state, sees what they ask for, and takes the values
// that lead furthest from what it finds in the saved records. So a new request is attacked like all others.
class Stranger {
public:
    struct Attack {
        Request request;
        std::string name;  // "chat.send_say line_id nested"
        Json fields;
    };

    // A veteran with a guild and a city on the map, in an area of full accounts, beside another one.
    Stranger(World&, int64_t now);

    const Json& identity() const { return identity_; }
    // With one field at a time missing, of the wrong kind, huge, nested or negative, and the others sound.
    std::vector<Attack> attacksOn(Request);
    // As the server would answer it. Throws where that is status 500.
    Json send(const Attack&, int64_t now);

    size_t many = 300;  // entries of a list that is too long
    // Of the requests that were looked at so far: those that are accepted when they are sound.
    int accepted = 0, lookedAt = 0;

private:
    struct Outcome {
        bool isAccepted = false;
        std::string refusal;
        std::set<std::string, std::less<>> asked;
    };

    Outcome tryOut(Request, const Json& fields);
    Json soundFieldsOf(Request);
    Json bestFor(Request, const Json& fields, const std::string& name, const Outcome& without);
    void gather(const Json& record);

    World& world_;
    const int64_t now_;
    Json identity_;
    std::vector<Json> finds_;  // ids, one of each look, and words
    std::set<std::string> looks_;
    int64_t retry_ = 0;
};
