#include "platform/linewatch.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

constexpr double enough = 4e6; // bytes a second

/// A host's line with a queue, and somebody who loads as much as they may.
struct SlowLine {
    void Pass(double seconds, const std::vector<double>& others = {})
    {
        constexpr double step = 0.1;
        for (const double end = now + seconds; now < end; now += step) {
            const double sent = watch.Rate(now) * step;
            watch.Sent(sent);
            queue = std::clamp(queue + sent - carries * step, 0., carries / 2); // the rest is lost, and sent again
            all += sent;
            longest = std::max(longest, queue / carries);
            std::vector<double> delays = others;
            seen += (queue / carries - seen) / 4;
            delays.push_back(seen);
            if (isPlaying)
                watch.Hear(LineWatch::Fighting, delays, now);
        }
    }

    double carries = 0, now = 1000, queue = 0, seen = 0, all = 0, longest = 0; // what players see of it lags behind
    bool isPlaying = true;
    LineWatch watch;
};

}

TEST(LineWatch, WhoeverPlaysWaitsForAMomentOnlyAndMostOfTheLineIsUsed)
{
    for (const double carries : { 1e6, 2e6, 5e6, 20e6 }) {
        SlowLine line { .carries = carries };
        line.Pass(20); // until it is known how much the line carries
        line.all = line.longest = 0;
        line.Pass(60);
        EXPECT_LT(line.longest, 0.2) << carries;
        EXPECT_GT(line.all, 0.7 * std::min(carries, enough) * 60) << carries;
    }
}

/// They may delay what they confirm for as long as nothing waits, and no longer once something does.
TEST(LineWatch, NobodyCanHideThatAnOrdinaryLineIsFull)
{
    SlowLine line { .carries = 5e6 };
    line.Pass(5, { 0, 0, 0 });
    line.longest = 0;
    line.Pass(60, { 0, 0, 0 });
    EXPECT_LT(line.longest, 0.1);
}

TEST(LineWatch, ALineThatWasFullBeforeIsEmptySoonAfterSomebodyBeginsToPlay)
{
    SlowLine line { .carries = 6e5, .isPlaying = false };
    line.Pass(20);
    EXPECT_GT(line.longest, 0.4);
    line.isPlaying = true;
    line.Pass(10);
    line.longest = 0;
    line.Pass(60);
    EXPECT_LT(line.longest, 0.2);
}

TEST(LineWatch, NobodyWaitsForPlayersWhoAreNotThereOrHaveABadLineThemselves)
{
    SlowLine idle { .carries = 5e6, .isPlaying = false };
    EXPECT_GT(idle.watch.Rate(idle.now), enough);
    SlowLine line { .carries = 5e6 };
    line.Pass(10, { 0, 0.9 });
    line.all = 0;
    line.Pass(20, { 0, 0.9 });
    EXPECT_GT(line.all, 0.7 * line.carries * 20);
    line.Pass(60, { 0.9, 0.9, 0.9 });
    line.all = 0;
    line.Pass(140, { 0.9, 0.9, 0.9 });
    EXPECT_GT(line.all, 0.25 * line.carries * 140) << "most say so, but it doesn't help when less is sent";
    line.isPlaying = false;
    line.Pass(10);
    EXPECT_GT(line.watch.Rate(line.now), enough); // they have left
}
