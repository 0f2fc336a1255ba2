#include "boot/role/carousel.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// degrees: distance between two stops, angle of the first stop, and how far it can turn beyond the outer stops
constexpr float between = 35, first = 70, beyond = 10;

}

void Carousel::Turn(float degrees)
{
    turned_ += degrees;
    const float last = first - between * static_cast<float>(stops_ - 1);
    angle_ = std::clamp(angle_ + degrees, last - beyond, first + beyond);
}

void Carousel::Release()
{
    const int behind = static_cast<int>(std::ceil((first - angle_) / between));
    const bool isForward = std::exchange(turned_, 0.f) > 0;
    const int next = isForward ? std::min(behind - 1, 1) : behind <= 0 ? stops_ : behind;
    GoTo(std::clamp(next, 0, stops_ - 1));
}

void Carousel::GoTo(int stop) { target_ = first - between * static_cast<float>(stop); }

void Carousel::Put(int stop)
{
    stop_ = stop;
    angle_ = first - between * static_cast<float>(stop);
    target_ = -1;
}

bool Carousel::Advance(float seconds)
{
    if (IsResting())
        return false;
    const float left = target_ - angle_;
    if (std::abs(left) > 1) {
        angle_ += left * std::min(1.f, seconds * 10);
        return false;
    }
    angle_ = target_;
    stop_ = static_cast<int>(std::lround((first - target_) / between));
    target_ = -1;
    return true;
}
