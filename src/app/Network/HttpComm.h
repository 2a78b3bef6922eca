#pragma once

#include <list>

#include "app/Network/RequestTarget.h"
#include "engine/scene/Node.h"
#include "engine/scene/Signal.h"

// The request client, `the<HttpComm>()`: signs and sends the game's requests, resends what got lost, acts on return
// codes, and shows one network dialog at a time. Screens reach it through `RequestTarget::send`, and stores take their
// share of a reply from `Replies`. The session owns it; its requests end silently with it.
class HttpComm final : public virtual Mortal {
public:
    // `identity` answers "area_id", "open_id" and "uid" as they are at that moment.
    explicit HttpComm(std::function<Json()> identity);

    bool sendRequest(Request, RequestTarget&, const Json& data, std::optional<Shown> = {});
    bool isUnderWay(Request, const RequestTarget&) const;
    // Whether such a sender waits to hear what came of something that he did; a look is nothing done.
    bool isAwaited(const std::function<bool(const RequestTarget&)>& sender) const;
    Json getConfigInfo(const Json& data) const;  // with the fields that every request carries
    bool getIsHttpBusy() const;                  // some request waits for its server

    // For a scene that is left. Requests in flight go on without the connecting box, the one whose error is shown is
    // given up, and errors that waited behind it are shown on the next scene.
    void removeDlg();

    bool isHttpConn = false;  // a network dialog was opened, by anybody, and none has gone since
    Signal<> transferEnded;   // with a reply or an error dialog; not with a silent resend
    int64_t refusals = 0;     // requests that were given up

private:
    // What the button of an error dialog does.
    enum class Remedy { resend, leaveFight, reLogin, reLogon };

    struct Error {
        std::string message;
        int status = 0;
        Remedy remedy = Remedy::resend;
    };

    // A request from its first send until its sender has been told of its end.
    struct Errand {
        enum class Phase { inFlight, failed, alerting };

        int64_t retrytime;  // names it, here and at the server
        Request request;
        Weak<RequestTarget> target;
        Json data;
        std::optional<Shown> shown;
        Phase phase = Phase::inFlight;
        bool showsConnecting = false;
        Error error;            // once it has failed
        bool answered = false;  // its server has said something, if only a refusal
        bool asksForAll = false;

        bool repeats(const Errand& other) const;
    };

    // Sending, in HttpComm.cpp.
    int64_t nextRetryTime();
    void transmit(Errand&);
    void resend(Errand&);
    void transferDone(int64_t retrytime, int status, const std::string& body);
    bool autoRetry(Errand&);
    Errand* find(int64_t retrytime);
    Errand takeOut(const Errand&);
    Json fieldsOf(Errand&) const;
    std::optional<int64_t> numberOfUnanswered(const Errand&);

    // Return codes and dialogs, in HttpCommReplies.cpp.
    void dataParse(Errand&, const Json& reply);
    void actOnRefusal(Errand&, int64_t returnCode, const Json& data);
    void outdated(const Errand&);
    void succeed(const Errand&, const Json& data);
    void giveUp(const Errand&);
    void merged(const Errand&);
    void tellRefused(const Errand&);
    const Errand* failedRepeatOf(const Errand&) const;
    void showException(Errand&, Error);
    void showNewVersionAlert(Errand&, const std::string& address);
    void cbConnectDlg(int64_t retrytime);
    void updateDialog();
    void updateDialogSoon();
    void openDialog(const Errand* failed);
    void closeDialog();

    std::function<Json()> identity_;
    std::list<Errand> errands_;  // those that have failed stand in the order in which they did
    // Given up without an answer, since the player last did anything else. Each may have worked.
    std::vector<Errand> unanswered_;
    bool missedAnswer_ = false;  // and no reply has brought the whole state since
    int64_t BASERETYTIME;
    int autoRetryTime = 0;  // shared by all requests, and not cleared by a success
    Weak<Node> dialog_;
    std::optional<int64_t> dialogsErrand_;  // whose error it shows
};
