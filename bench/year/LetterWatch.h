#pragma once

#include "LongLife.h"
#include "server/families/player/Mailbox.h"

// Follows each letter of a long life from when it is sent until the player has dealt with it, and tells of those that
// were lost or came twice.
class LetterWatch {
public:
    explicit LetterWatch(LongLife& life) : life_(life) {}

    void look(const std::string& uid, Request, const Json& fields, bool refused);  // after each request
    // Notes at the end of a visit what the player has earned and left unclaimed: it must reach him by mail.
    void expect(const std::string& uid);

    const std::vector<std::string>& faults() const { return faults_; }
    void report() const;

private:
    struct Known {
        Letter letter;
        bool told = false;  // to his client
    };
    void lookIntoBox(const std::string& uid, Request, const Json& fields, bool refused);
    void lookIntoPost();
    void fault(const std::string& uid, const std::string& what, const Letter&);

    LongLife& life_;
    // As they were: who hasn't changed still shares his states with them.
    std::map<std::string, Account> players_;
    Area area_;
    std::map<std::string, std::map<int64_t, Known>> boxes_;
    std::map<std::string, std::map<std::string, int64_t>> waiting_;  // by their names, with when they were sent
    std::map<std::string, std::multiset<std::string>> arrived_;
    std::map<std::string, std::map<std::string, int64_t>> due_;  // the end of each event, by the key of its letter
    std::map<std::string, int> causes_;
    std::vector<std::string> faults_;
};
