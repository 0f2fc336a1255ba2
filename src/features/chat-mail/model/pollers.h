#pragma once

#include "platform/component.h"

/// Requests the list of mails regularly while the player is in town, so that the red dot appears without opening the mails.
class CheckForMailNew : public Component {
private:
    void OnStart() override;
    void UpdateTime();
    void cbSever(const json::object& reply);

    int32_t toJavaTime = 0; // the time of the last request, in seconds of the server's clock
};
