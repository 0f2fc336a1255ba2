#pragma once

#include "platform/component.h"
#include "platform/data.h"

/// The server's clock as the link keeps it, and the sign of life that the link needs every hundred seconds. The
/// login screen makes one; a new one takes the place of the old.
class TimerGlobal : public Component {
public:
    static Ref<TimerGlobal> single;
    /// Seconds. It counts on while the game sleeps.
    static int64_t SEVER_TIME();
    static void SEVER_TIME(int64_t seconds);
    /// Reads a server's time. Throws if the clocks, which have 32 bits, can't count on from there.
    static int32_t Read(const json::value& time);

private:
    void OnCreate() override;
    void OnStart() override { Start(Tick()); }
    Routine Tick();
    void settime();

    int64_t hundreds_ = 0;
    int32_t toApiTime_ = 0; // seconds in which no other sign is sent
};
