#include "core/theworld.h"

#include <gtest/gtest.h>

TEST(RunningWorld, StartsCleanAndIsAlone)
{
    static int leftovers = 0;
    OnFreshStart([] { leftovers = 0; });
    EXPECT_THROW(TheWorld(), std::logic_error);
    World first, second;
    {
        const RunningWorld running(first);
        leftovers = 3;
        EXPECT_EQ(&TheWorld(), &first);
        EXPECT_THROW(RunningWorld { second }, std::logic_error);
    }
    const RunningWorld running(second);
    EXPECT_EQ(leftovers, 0);
    EXPECT_EQ(&TheWorld(), &second);
}
