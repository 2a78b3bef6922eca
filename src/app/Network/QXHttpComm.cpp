/*
 * Sends one operation at a time to the server at QX_URL or, if that is empty, INFOURL. sendRequest
 * builds the address, locks the running scene's input and sends; block_ is both that lock and the
 * sign that a request is under way. When the transfer ends, its callback frees the lock, and
 * dataParse sorts the reply into a success, which goes to succeeded and then to the sender's
 * callback, or a failure, which goes to toastFailure.
 */
#include "app/Network/QXHttpComm.h"

#include "app/Host/Host.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Toast.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/scene/Director.h"

namespace {

constexpr std::pair<QXProtocol::Failure, std::string_view> failureTexts[]{
    {QXProtocol::wrongLogin, "QXHttpCommTip5"},   {QXProtocol::tooManyTries, "QXHttpCommTip6"},
    {QXProtocol::notTrusted, "QXHttpCommTip10"},  {QXProtocol::taken, "QXHttpCommTip8"},
    {QXProtocol::unfitAccount, "QXHttpCommTip7"}, {QXProtocol::unfitPassword, "RegisterLayerTip8"},
    {QXProtocol::wrongCode, "QXHttpCommTip9"},
};

// Only what would cut or change a value is escaped.
std::string escaped(std::string_view value) {
    std::string text;
    for (const char& byte : value) {
        const bool travels = std::string_view("@:/?!$'()*,=").find(byte) != text.npos;
        text += travels ? std::string(1, byte) : percentEncode({&byte, 1});
    }
    return text;
}

std::string addressOf(QXOp op, std::vector<std::string> values) {
    const MyApp& app = the<MyApp>();
    const QXProtocol::Operation& operation = QXProtocol::operationOf(op);
    std::string address = app.settings.QX_URL.empty() ? app.INFOURL : app.settings.QX_URL;
    address.append(operation.path) += '?';
    for (size_t i = 0; i < operation.fields.size(); ++i) {
        // The reference matters: an encoded password replaces the plain one in values, so
        // signingText gets it encoded. Other values are escaped for the address only and are
        // signed as they came. Fewer values than fields make `at` throw.
        std::string& value = values.at(i);
        const bool isPassword = QXProtocol::isPasswordField(operation.fields[i]);
        if (isPassword) value = Host::qxEncode(value, app.settings.QX_PASSWORD_KEY);
        address.append(operation.fields[i]) += '=' + (isPassword ? value : escaped(value)) + '&';
    }
    // Cuts the last '&', or the '?' of an operation without fields; a signed one keeps it, as
    // source follows.
    if (!operation.isSigned()) return address.substr(0, address.size() - 1);

    const std::string timestamp = std::to_string(the<ServerClock>().getTimeStamp());
    return address.append("source=").append(QXProtocol::productCode) + "&timestamp=" + timestamp +
           "&skey=" + ComFunc::getSha1String(QXProtocol::signingText(values, timestamp, app.settings.QX_KEY));
}

void toastFailure(QXOp op, int64_t code) {
    if (code == QXProtocol::unfitAccount && op == QXOp::getVerification)
        return showToast(Language::getLanText("MobileRegisterTip4"));
    // A code that isn't in the table shows nothing.
    for (const auto& [failure, key] : failureTexts)
        if (failure == code) showToast(Language::getLanText(key));
}

}  // namespace

void QXHttpComm::sendRequest(QXOp op, std::vector<std::string> values, Owner owner, Callback<const Json&> onSuccess) {
    // A request made while another runs is dropped, without a toast or a callback.
    if (block_) return;
    Http::Request transfer{.url = addressOf(op, std::move(values)), .timeout = the<MyApp>().settings.requestTimeout};
    transfer.onDone = [this, op, owner, onSuccess](const Http::Reply& end) {
        // Freed first, so that onSuccess can send the next request.
        block_ = nullptr;
        // The address holds passwords and tokens.
        logInfo(formatText("%s: status %d", QXProtocol::operationOf(op).path, end.status));
        if (const Json reply = end.ok() ? Json::parse(end.body) : Json(); reply.isObject())
            return dataParse(op, reply, owner ? onSuccess : nullptr);
        showToast(Language::getLanText(end.status == 500   ? "exceptMsg2"
                                       : end.status == 502 ? "exceptMsg3"
                                                           : "exceptMsg1"));
    };
    // Taken before the send, so that the end of the transfer finds a lock to free.
    block_ = the<Director>().running().inputLock.hold();
    the<Http>().send(*this, std::move(transfer));
}

void QXHttpComm::dataParse(QXOp op, const Json& reply, const Callback<const Json&>& onSuccess) const {
    if (reply["status"] != "success") return toastFailure(op, reply["message"].toInt());
    succeeded(op, reply);
    onSuccess(reply);
}
