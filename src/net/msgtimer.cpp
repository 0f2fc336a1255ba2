#include "net/msgtimer.h"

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
    if (std::erase(waits_, what) > 0 && waits_.empty()) // others show the curtain too, such as a payment
        SocketController::hideLoading();
}

bool MsgTimer::RunsOut(double now)
{
    if (waits_.empty() || now < beginTime_ + LimitTime)
        return false;
    End(std::string(waits_.front()));
    return true;
}
