#include "data/base/dataport.h"

#include "core/theworld.h"

#include <gtest/gtest.h>

TEST(DataPort, NeedsAWorldAndForgetsTheLastOne)
{
    EXPECT_THROW(DataPort::Reset(), std::logic_error);
    {
        World world;
        const RunningWorld running(world);
        DataPort::Reset();
        DataPort::openServerTime = 4;
        DataPort::isFirstLogin = true;
        DataPort::isFirstLoginImpulse = false;
        DataPort::Reset();
        EXPECT_EQ(DataPort::openServerTime, 4);
        EXPECT_FALSE(DataPort::isFirstLogin);
        EXPECT_TRUE(DataPort::isFirstLoginImpulse);
    }
    World world;
    const RunningWorld running(world);
    DataPort::Reset();
    EXPECT_EQ(DataPort::openServerTime, -1);
}
