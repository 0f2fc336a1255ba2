#pragma once

#include "platform/component.h"
#include "platform/data.h"

/// The server's clock, and the request that must be sent every hundred seconds to keep the connection alive. The login screen creates this
/// component; a new one replaces the old one.
class TimerGlobal : public Component {
public:
    static Ref<TimerGlobal> single;
    /// The server's time in seconds. It continues while the game is in the background.
    static int64_t SEVER_TIME();
    static void SEVER_TIME(int64_t seconds);
    /// Reads the time from a server's message. Throws if it is so large that the game's 32-bit clocks would overflow.
    static int32_t Read(const json::value& time);

private:
    void OnCreate() override;
    void OnStart() override { Start(Tick()); }
    Routine Tick();
    void settime();

    int64_t hundreds_ = 0; // the server's time in units of 100 seconds
    int32_t toApiTime_ = 0; // seconds for which no further such request is sent
};
