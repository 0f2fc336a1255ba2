#include "boot/program/plainness.h"

#include <gtest/gtest.h>

TEST(Plainness, ASlowDeviceDrawsPlainlyAndComesBack)
{
    Plainness plainness;
    const auto draw = [&](int frames, double seconds) {
        for (int i = 0; i < frames; ++i)
            plainness.Drawn(seconds);
        return plainness.Level();
    };
    EXPECT_EQ(draw(3, 0.2), 0) << "a moment's load";
    EXPECT_EQ(draw(1, 0.01), 0);
    EXPECT_EQ(draw(4, 0.2), 1);
    EXPECT_EQ(draw(4, 0.2), 2);
    EXPECT_EQ(draw(4 + 9, 0.2), 3);
    EXPECT_EQ(draw(599, 0.01), 3);
    EXPECT_EQ(draw(1, 0.01), 2);
    EXPECT_EQ(draw(4, 0.2), 3) << "it was too early";
    EXPECT_EQ(draw(1199, 0.01), 3);
    EXPECT_EQ(draw(1, 0.01), 2);
    EXPECT_EQ(draw(100, 0.2), 4);
    plainness.EnterScene();
    EXPECT_EQ(draw(9, 0.2), 3) << "another scene may be quick enough";
    EXPECT_EQ(draw(1, 0.2), 4);
    plainness = Plainness(4);
    for (int time = 1; time <= 3; ++time) {
        EXPECT_EQ(draw(600, 0.035), 3) << "a moment's load must not leave it there, also at time " << time;
        draw(600, 0.035);
        EXPECT_EQ(draw(10, 0.2), 4);
    }
}
