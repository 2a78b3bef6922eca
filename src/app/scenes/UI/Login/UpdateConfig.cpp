/*
 * Fetches the missing tables one after another. The check list's reply fills realList_, and
 * downdown walks it by index_: downloadConfig fetches a table, take registers it, and success
 * moves the index and calls downdown again. A failure leaves the index alone, so the dialog's
 * button repeats the same table.
 */
#include "app/scenes/UI/Login/UpdateConfig.h"

#include "app/Data/Dict/CfgListData.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"

namespace {

// A bad status and a body that can't be registered both come back as a failure, and so lead to the
// same retry.
Status take(const std::string& name, const Http::Reply& reply) {
    if (!reply.ok()) return Failure{formatText("%s: status %d", name, reply.status)};
    return the<CfgListData>().takeDownload(name, reply.body);
}

}  // namespace

void UpdateConfig::cbRequest(Request, const Json&) {
    realList_ = the<CfgListData>().getNeedUpdateList();
    // Only a new open-id reply can bring the address.
    if (!realList_.empty() && the<Session>().CDNUrl.empty())
        return showException("UpdateConfigNoAddress", [] { the<MyApp>().reLogin(); });
    downdown();
}

void UpdateConfig::downdown() {
    // Three tables report 0, 1, 2 and 3 of 3. An empty list reports nothing, as the scene divides
    // by the total.
    if (!realList_.empty()) onProgress(index_, realList_.size());
    if (index_ < realList_.size()) return downloadConfig(realList_[index_]);
    removeDlg();
    onDone();
}

void UpdateConfig::downloadConfig(const std::string& name) {
    showDlg({.state = NetDialog::State::updatingTables});
    // Area "5" and table "x" ask for "5_x" below the session's address.
    Http::Request download{.url = the<Session>().CDNUrl + the<UserData>().getUserInfo().areaid_ + "_" + name};
    download.timeout = download.silenceTimeout = the<MyApp>().settings.downloadTimeout;
    download.onDone = [this, name](const Http::Reply& reply) {
        if (const Status taken = take(name, reply); !taken) {
            logWarning("a table didn't come: " + taken.error());
            return showException("exceptMsg1", [this] { downdown(); });
        }
        ++index_;
        downdown();
    };
    the<Http>().send(*this, std::move(download));
}

void UpdateConfig::showException(std::string_view textKey, Callback<> onConfirm) {
    showDlg({.state = NetDialog::State::error,
             .message = Language::getLanText(textKey),
             .onConfirm = std::move(onConfirm)});
}

void UpdateConfig::showDlg(NetDialog wanted) {
    // connectDlg_ holds one dialog, so the old one must go before the new one takes its place, or
    // removeDlg could no longer reach it.
    removeDlg();
    connectDlg_ = openConnectDlg(std::move(wanted));
}

void UpdateConfig::removeDlg() {
    if (connectDlg_) connectDlg_->remove();
}
