#pragma once

#include "platform/component.h"

/// Asks for the letters once a minute while the player is in town, so that the red dot shows without the mail being opened.
class CheckForMailNew : public Component {
private:
    void OnStart() override;
    void UpdateTime();
    void cbSever(const json::object& reply);

    int32_t toJavaTime = 0; // when it last asked, on the server's clock
};
