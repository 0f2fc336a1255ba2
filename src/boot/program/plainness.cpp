#include "boot/program/plainness.h"

namespace {

constexpr double slow = 0.05, quick = 0.02; // limits in seconds for a slow and for a quick frame
constexpr int plainest = 3, trialFrames = 150;

}

/// Must be called with the time that each frame took to draw. After several slow frames, the level rises; after many quick ones, it falls
/// for a trial.
void Plainness::Drawn(double seconds)
{
    slowFrames_ = seconds > slow ? slowFrames_ + 1 : 0;
    quickFrames_ = seconds < quick ? quickFrames_ + 1 : 0;
    if (slowFrames_ == 4 && level_ < plainest) {
        ++level_;
        patience_ *= isTrying_ ? 2 : 1;
        slowFrames_ = 0;
        isTrying_ = false;
    } else if (quickFrames_ == patience_ && level_ > 0) {
        --level_;
        quickFrames_ = 0;
        isTrying_ = true;
    } else if (quickFrames_ == trialFrames) {
        isTrying_ = false;
    }
}
