// Letters from the server, and the awards in them.

#include "server/families/player/Mailbox.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/people/People.h"

namespace {

// Carries letters from whoever sends them to the player's mailbox. Call::mail leaves a letter in
// its area's Post, and collectMail moves it into the account's Mailbox once there is room;
// mailUnclaimed for an account puts it there directly. The requests then claim or delete letters,
// and tell answers each with the list that is left. Mailbox letters are kept the latest first,
// those in the Post in the order of sending, and several steps count on that. Keys remembered in
// the mailbox stop a dated letter from arriving twice.
constexpr int64_t keptFor = 30 * Calendar::day, knownFor = 100 * Calendar::day;
constexpr int64_t waitsFor = 180 * Calendar::day;  // for one who doesn't look
constexpr int64_t mostLetters = 100;               // the mailbox's layout shows it

// The oldest one that holds nothing makes room for the next.
bool hasRoom(std::vector<Letter>& letters) {
    if (std::ssize(letters) < mostLetters) return true;
    // Searched from the back, where the oldest are.
    const auto oldest =
        std::ranges::find_if(letters.rbegin(), letters.rend(), &std::vector<Json>::empty, &Letter::award);
    // Letters with unclaimed awards aren't thrown away, so a mailbox full of them takes nothing
    // more.
    if (oldest == letters.rend()) return false;
    // A reverse iterator's base lies one element further on, hence the step: for the last of three
    // letters, next(oldest).base() points at that third one.
    letters.erase(std::next(oldest).base());
    return true;
}

// This also remembers the key, so asking twice about one letter gives false the second time. Ask
// just when the letter will be put in at once.
bool isNew(Mailbox& mailbox, const Letter& letter) {
    return letter.key.empty() || mailbox.known.emplace(letter.key, letter.sent).second;
}

void put(Letter letter, Mailbox& mailbox, int64_t now) {
    letter.id = ++mailbox.lastId;
    letter.until = now + waitsFor;
    // Goes before the first letter that isn't later. With letters sent at 300, 200 and 100, a new
    // one of 200 lands between 300 and the older 200.
    const auto isOlder = [&](const Letter& other) { return other.sent <= letter.sent; };
    mailbox.letters.insert(std::ranges::find_if(mailbox.letters, isOlder), std::move(letter));
}

// Without a date it is always new.
enum class Key { dated, none };

// Leaves id and expiry to put. A cause "x" sent at 1000 gets the key "x/1000". An award may come
// as a list, as a single map, which is wrapped in a list, or as nothing.
Letter letterFrom(const Mail& mail, int64_t sent, Key key) {
    return {.key = key == Key::dated ? mail.cause + '/' + std::to_string(sent) : "",
            .title = mail.title,
            .from = mail.from,
            .text = mail.text,
            .award = mail.award.isArray() ? mail.award.items()
                     : mail.award.empty() ? std::vector<Json>{}
                                          : std::vector{mail.award},
            .fireworks = mail.fireworks,
            .sent = sent};
}

Mail mailWith(const std::vector<Json>& unclaimed, const std::string& cause, const std::string& where, int64_t ended) {
    return {.cause = cause,
            .title = "What you had earned",
            .from = "The Event Office",
            .text = formatText("You had earned this in %s, and not claimed it in time.", where),
            .award = Json::array(unclaimed),
            .due = ended};
}

Json recordOf(const Letter& letter, int64_t now) {
    const Json record{{"mail_id", std::to_string(letter.id)},
                      {"title", letter.title},
                      {"mail_from", letter.from},
                      {"text", letter.text},
                      {"sendtime", letter.sent},
                      {"left_time", letter.until - now},
                      {"is_award", !letter.award.empty()},
                      {"fireworks", letter.fireworks}};
    return letter.award.empty() ? record : record.with("award", Json::array(letter.award));
}

void tell(Call& call) {
    std::vector<Json> mails;
    for (Letter& letter : call.account.state<Mailbox>().letters) {
        // The first look replaces the long wait by 30 days from now; later looks change nothing. A
        // letter seen 10 days after it came goes on day 40, one seen on day 170 on day 200.
        if (!std::exchange(letter.seen, true)) letter.until = call.now + keptFor;
        mails.push_back(recordOf(letter, call.now));
    }
    call.reply("mails", Json::array(mails));
}

// None when it has expired meanwhile: no refusal, so that the reply brings what is left.
std::optional<std::vector<Letter>::iterator> letterNamedBy(Call& call) {
    // The iterator returned holds until letters are added or removed.
    std::vector<Letter>& letters = call.account.state<Mailbox>().letters;
    const auto found = std::ranges::find(letters, call.text("mail_id"),
                                         [](const Letter& letter) { return std::to_string(letter.id); });
    if (found != letters.end()) return found;
    call.reply("msgEx", "That letter is gone.");
    return {};
}

// All of it in one map, as the result shows it.
void claim(Call& call, std::span<Letter> letters) {
    // Each letter's award is taken out as it is added up, so a second claim finds nothing; the
    // letter itself stays. Awards of 100 of one stuff and of 50 more of it in another letter
    // become a single 150.
    Json sum = Json::object();
    for (Letter& letter : letters)
        for (const Json& award : std::exchange(letter.award, {}))
            for (const auto& [stuffId, count] : award.members())
                sum = sum.with(stuffId, sum[stuffId].toInt() + count.needInt());
    call.award(sum);
}

void claimOne(Call& call) {
    const auto letter = letterNamedBy(call);
    if (!letter) return;
    require(!(*letter)->award.empty(), "You have claimed that already.");
    claim(call, {*letter, 1});
}

void removeOne(Call& call) {
    const auto letter = letterNamedBy(call);
    if (!letter) return;
    require((*letter)->award.empty(), "Claim what it holds first.");
    call.account.state<Mailbox>().letters.erase(*letter);
}

void forgetOld(const TimePassed& passed) {
    // An id of 0 means that put has never run for this account, so there is nothing to forget.
    if (std::as_const(passed.account).state<Mailbox>().lastId == 0) return;
    Mailbox& mailbox = passed.account.state<Mailbox>();
    // Unclaimed awards go with their letter.
    std::erase_if(mailbox.letters, [&](const Letter& letter) { return letter.until <= passed.now; });
    std::erase_if(mailbox.known, [&](const auto& letter) { return letter.second + knownFor < passed.now; });
}

// Else the letters to those who never come back would pile up. Of those that hold nothing, a mailbox would keep the
// latest.
void forgetUnfetched(Call& call) {
    if (std::as_const(call.area()).state<Post>().waiting.empty()) return;
    auto& waiting = call.area().state<Post>().waiting;
    for (auto& [uid, letters] : waiting) {
        // Letters wait in the order of sending, so counting down removes the earliest. With 103
        // that hold nothing, and none expired, it starts at 3 and the first three go. With fewer
        // than 100 it is negative and removes none.
        int64_t tooMany = std::ranges::count_if(letters, &std::vector<Json>::empty, &Letter::award) - mostLetters;
        std::erase_if(letters, [&](const Letter& letter) {
            return letter.sent + waitsFor <= call.now || (letter.award.empty() && tooMany-- > 0);
        });
    }
    // An empty entry would still count as news in hasNews.
    std::erase_if(waiting, [](const auto& one) { return one.second.empty(); });
}

bool hasNews(const Account& account, const Content&, const Area& area) {
    return area.state<Post>().waiting.contains(account.uid) ||
           !std::ranges::all_of(account.state<Mailbox>().letters, &Letter::seen);
}

void fillMailbox(Account& account, const Content& content) {
    for (const Json& mail : content.own("mails").need("full").items())
        put({.title = mail["title"].toText(),
             .from = mail["from"].toText(),
             .text = mail["text"].toText(),
             .award = mail["award"].items(),
             .sent = account.caughtUpTo - mail["days_ago"].toInt() * Calendar::day},
            account.state<Mailbox>(), account.caughtUpTo);
}

}  // namespace

// Counts both places, as a letter may still wait in the Post; collectMail takes it out there once
// it is in the mailbox, so it isn't counted twice.
int64_t Post::unclaimed(const Account& account, const Area& area, std::string_view stuffId) {
    int64_t count = 0;
    const auto addUp = [&](const std::vector<Letter>& letters) {
        for (const Letter& letter : letters)
            for (const Json& award : letter.award) count += award[stuffId].toInt();
    };
    addUp(account.state<Mailbox>().letters);
    const auto& waiting = area.state<Post>().waiting;
    if (const auto its = waiting.find(account.uid); its != waiting.end()) addUp(its->second);
    return count;
}

// Passing the time as due gives the letter a dated key: the same cause mailed twice at one moment
// arrives once.
void mailUnclaimed(Call& call, const std::string& uid, const std::string& cause, const std::string& where,
                   const std::vector<Json>& awards) {
    if (!awards.empty()) call.mail(uid, mailWith(awards, cause, where, call.now));
}

// For use on an account itself, without a call. The key is made from the time when the event
// ended, so working through the same end again adds no second letter. It doesn't ask hasRoom, so
// the letter goes in even when the mailbox is full.
void mailUnclaimed(Account& account, const std::string& cause, const std::string& where,
                   const std::vector<Json>& awards, int64_t ended) {
    if (awards.empty()) return;
    Letter letter = letterFrom(mailWith(awards, cause, where, ended), ended, Key::dated);
    Mailbox& mailbox = account.state<Mailbox>();
    if (isNew(mailbox, letter)) put(std::move(letter), mailbox, account.caughtUpTo);
}

bool collectMail(Account& account, Area& area, int64_t now) {
    if (!std::as_const(area).state<Post>().waiting.contains(account.uid)) return false;
    auto& waiting = area.state<Post>().waiting;
    std::vector<Letter>& letters = waiting.at(account.uid);
    Mailbox& mailbox = account.state<Mailbox>();
    // The search does the work as it goes and stops at the first letter without room; all before
    // it are dealt with. Room is checked before isNew, or the key of a letter left behind would be
    // remembered and the letter dropped as a duplicate next time.
    const auto taken = std::ranges::find_if(letters, [&](const Letter& letter) {
        if (!hasRoom(mailbox.letters)) return true;
        if (isNew(mailbox, letter)) put(letter, mailbox, now);
        return false;
    });
    // Has to be worked out before the erase, which invalidates `taken`. Duplicates that were
    // dropped count, too.
    const bool any = taken != letters.begin();
    letters.erase(letters.begin(), taken);
    // After this `letters` refers to nothing.
    if (letters.empty()) waiting.erase(account.uid);
    return any;
}

void Call::mail(std::string_view uid, const Mail& mail) {
    const auto& players = world.accounts.byUid();
    const auto receiver = players.find(uid);
    // The sender is let through without a look at the accounts, where a newcomer's draft needn't
    // be yet. Anybody else must have an account in this same area, or the letter is silently
    // dropped.
    const bool isSender = !account.uid.empty() && uid == account.uid;
    if (!isSender && (receiver == players.end() || receiver->second.areaId != account.areaId)) return;

    const int64_t due = mail.due > 0 ? mail.due : now;
    // Letters with a due time, or sent while no player is acting, may be produced again for the
    // same moment and need a key. What a player's own request sends is new each time.
    const Key key = mail.due > 0 || account.uid.empty() ? Key::dated : Key::none;
    area().state<Post>().waiting[std::string(uid)].push_back(letterFrom(mail, due, key));
    if (isSender) collectMail(account, area(), now);
}

void addMailbox(Routes& routes) {
    routes.on(Req::MailGetMails, [](Call&) {});
    routes.on(Req::MailGetAward, claimOne);
    routes.on(Req::MailGetAllAward, [](Call& call) { claim(call, call.account.state<Mailbox>().letters); });
    routes.on(Req::MailDelete, removeOne);
    routes.on(Req::MailDeleteAll, [](Call& call) {
        std::erase_if(call.account.state<Mailbox>().letters, [](const Letter& letter) { return letter.award.empty(); });
    });
    // Added after the handlers above, so that the list shows what they have changed.
    for (const Request request :
         {Req::MailGetMails, Req::MailGetAward, Req::MailGetAllAward, Req::MailDelete, Req::MailDeleteAll})
        routes.on(request, tell);
    routes.redPoints["mails"] = hasNews;
    routes.asTimePasses(forgetOld);
    routes.areaDailyAt(0, forgetUnfetched);
    routes.whenFull(fillMailbox);
}
