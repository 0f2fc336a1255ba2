#include "msgtimer.h"

#include "net/socketcontroller.h"

void MsgTimer::Begin(std::string_view what, double now)
{
    beginTime_ = now;
    if (!Has(what)) // sent again, it still waits for one answer
        waits_.emplace_back(what);
    SocketController::showLoading();
}

void MsgTimer::End(std::string_view what)
{
    std::erase(waits_, what);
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
