#include "boot/program/plainness.h"

namespace {

constexpr double slow = 0.05, quick = 0.02; // limits in seconds for a slow and for a quick frame
constexpr double quickEnough = 0.04; // the same for a trial without the plainest level, which must not stay after a moment's load
constexpr int plainest = 4;
constexpr int trialFrames = 150; // number of consecutive quick frames after which a trial has succeeded
constexpr int longTrialFrames = 600; // the same for frames that are just quick enough without the plainest level

}

void Plainness::EnterScene()
{
    if (level_ < plainest)
        return;
    --level_;
    slowFrames_ = 0;
}

void Plainness::Drawn(double seconds)
{
    const int enough = level_ == plainest - 1 ? 10 : 4; // the plainest level is easily seen, so it must not follow a moment's load
    slowFrames_ = seconds > slow ? slowFrames_ + 1 : 0;
    quickFrames_ = seconds < (level_ == plainest ? quickEnough : quick) ? quickFrames_ + 1 : 0;
    quickEnoughFrames_ = seconds < quickEnough ? quickEnoughFrames_ + 1 : 0;
    if (slowFrames_ == enough && level_ < plainest) {
        ++level_;
        patience_ *= isTrying_ ? 2 : 1;
        slowFrames_ = 0;
        isTrying_ = false;
    } else if (quickFrames_ == patience_ && level_ > 0) {
        --level_;
        quickFrames_ = quickEnoughFrames_ = 0;
        isTrying_ = true;
    } else if (quickFrames_ == trialFrames || (level_ == plainest - 1 && quickEnoughFrames_ == longTrialFrames)) {
        isTrying_ = false;
    }
}
