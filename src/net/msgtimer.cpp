#include "msgtimer.h"

#include "net/socketcontroller.h"

#include <algorithm>

void MsgTimer::Begin(std::string_view what, double now)
{
    beginTime_ = now;
    waits_.emplace_back(what);
    SocketController::showLoading();
}

void MsgTimer::End(std::string_view what)
{
    if (const auto wait = std::ranges::find(waits_, what); wait != waits_.end())
        waits_.erase(wait);
    if (waits_.empty())
        SocketController::hideLoading();
}

bool MsgTimer::RunsOut(double now)
{
    if (waits_.empty() || now < beginTime_ + LimitTime)
        return false;
    End(std::string(waits_.front()));
    return true;
}
