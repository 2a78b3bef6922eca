#pragma once

#include "app/Network/NetDialog.h"
#include "app/Network/RequestTarget.h"
#include "engine/scene/Node.h"

// Brings the configuration tables up to date after the login: asks for the check list, and downloads one by one what
// the device lacks. A failed download waits behind an error dialog, whose button tries it again. It shows nothing else.
class UpdateConfig final : public Node, public RequestTarget {
public:
    Callback<size_t, size_t> onProgress;  // the tables that have come and all that must; never without a download
    Callback<> onDone;                    // every listed table is registered
    Callback<> onRefused;                 // the check list was not to be had

    void startUpdate() { send(Req::KREQCONFIGLIST); }

private:
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override { onRefused(); }
    void downdown();
    void downloadConfig(const std::string& name);
    void showException(std::string_view textKey, Callback<> onConfirm);
    void showDlg(NetDialog);
    void removeDlg();

    std::vector<std::string> realList_;
    size_t index_ = 0;  // of the table that is to come
    Weak<Node> connectDlg_;
};
