/*
 * Compares a player's mailbox and the area's post, after each request, with copies kept from the
 * time before, and notes letters that vanished with an award, came twice or never came. The box is
 * read before the post, because a letter gone from the post counts as delivered once its name is
 * in arrived_, which the box fills. What expect notes at the end of a visit is checked by a later
 * look.
 */
#include "LetterWatch.h"

#include <cstdio>

#include "rules/Calendar.h"
#include "server/Activities.h"

namespace {

std::string nameOf(const Letter& letter) {
    return letter.key.empty() ? letter.title + '/' + letter.text + '/' + std::to_string(letter.sent) : letter.key;
}

// Cuts a name down to its kind for the tally: "activity/12/1700" becomes "activity" and "map raid
// 12" becomes "map raid". A name that begins with a slash or digit gives its first eight
// characters.
std::string causeOf(const Letter& letter) {
    const std::string name = letter.key.empty() ? letter.title : letter.key;
    return name.substr(0, name.find_first_of("/0123456789", 0) == 0
                              ? 8
                              : name.find_first_of(name.starts_with("map ") ? " " : "/0123456789", 4));
}

}  // namespace

void LetterWatch::fault(const std::string& uid, const std::string& what, const Letter& letter) {
    faults_.push_back(Calendar::write("%Y-%m-%d %H:%M", life_.now) + ' ' + uid + ' ' + what + ": " + nameOf(letter));
}

void LetterWatch::look(const std::string& uid, Request request, const Json& fields, bool refused) {
    // A state at the same address is unchanged and can be skipped, except that reading the mails
    // must still mark them as told.
    if (request == Req::MailGetMails ||
        &std::as_const(players_[uid]).state<Mailbox>() != &life_.saved(uid).state<Mailbox>())
        lookIntoBox(uid, request, fields, refused);
    players_[uid] = life_.saved(uid);
    const Area before = std::exchange(area_, life_.area());
    if (&before.state<Post>() != &std::as_const(area_).state<Post>()) lookIntoPost();

    // Judged at the player's first request at or after the event's end, then dropped, so that it
    // is faulted once at most.
    std::erase_if(due_[uid], [&](const auto& one) {
        if (one.second > life_.now) return false;
        if (!arrived_[uid].contains(one.first)) fault(uid, "never came", {.key = one.first});
        return true;
    });
}

void LetterWatch::lookIntoBox(const std::string& uid, Request request, const Json& fields, bool refused) {
    std::map<int64_t, Known>& box = boxes_[uid];
    std::map<int64_t, const Letter*> present;
    for (const Letter& letter : life_.saved(uid).state<Mailbox>().letters) present[letter.id] = &letter;

    std::erase_if(box, [&](const auto& one) {
        const auto& [id, known] = one;
        if (present.contains(id)) return false;
        // An award may go with its letter if the player was told of it, didn't delete it and its
        // time is up. The letter counts as it was last seen.
        const bool deleted = !refused && request == Req::MailDelete && fields["mail_id"].toInt() == id;
        if (!known.letter.award.empty() && (deleted || known.letter.until > life_.now || !known.told))
            fault(uid, deleted ? "deleted with its award" : known.told ? "vanished" : "was never seen", known.letter);
        return true;
    });
    for (const auto& [id, letter] : present) {
        const auto [known, isNew] = box.try_emplace(id);
        if (isNew) {
            ++causes_[causeOf(*letter)];
            if (arrived_[uid].contains(nameOf(*letter))) fault(uid, "came twice", *letter);
            arrived_[uid].insert(nameOf(*letter));
        }
        known->second.letter = *letter;
        known->second.told |= !refused && request == Req::MailGetMails;
    }
}

void LetterWatch::lookIntoPost() {
    constexpr int64_t longest = 180 * Calendar::day;  // that an award waits
    const std::map<std::string, std::map<std::string, int64_t>> before = std::exchange(waiting_, {});
    for (const auto& [receiver, letters] : std::as_const(area_).state<Post>().waiting)
        for (const Letter& letter : letters)
            if (!letter.award.empty()) waiting_[receiver][nameOf(letter)] = letter.sent;
    // A letter that waits no more must have arrived or grown too old: sent on day 0, it is a fault
    // if missing on day 179, but not on day 180.
    for (const auto& [receiver, letters] : before)
        for (const auto& [name, sent] : letters)
            if (!waiting_[receiver].contains(name) && !arrived_[receiver].contains(name) && sent + longest > life_.now)
                fault(receiver, "lost on its way", {.key = name});
}

void LetterWatch::expect(const std::string& uid) {
    const Account& player = life_.saved(uid);
    for (const auto& [id, part] : player.state<Participations>().running) {
        const std::string key = "activity/" + id + '/' + std::to_string(part.end);
        // Erased first, so that an offer claimed since the last visit is no longer awaited.
        due_[uid].erase(key);
        for (const Offer& offer : Activities::offersOf(player, life_.world->content, id))
            if (offer.due() && !offer.row["cost"].exists()) due_[uid][key] = part.end;
    }
}

void LetterWatch::report() const {
    std::printf("\nLetters:");
    for (const auto& [cause, count] : causes_) std::printf(" %s %d,", cause.c_str(), count);
    std::printf("\n%zu faults among them\n", faults_.size());
    for (size_t i = 0; i < std::min<size_t>(faults_.size(), 60); ++i) std::printf("%s\n", faults_[i].c_str());
}
