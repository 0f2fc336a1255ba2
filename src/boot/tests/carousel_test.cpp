#include "boot/role/carousel.h"

#include <gtest/gtest.h>

TEST(Carousel, GoesOnToTheNextStop)
{
    struct Case {
        int stops;
        float from, by;
        int stop;
    };
    for (const Case& each : { Case { 3, 70, -10, 1 }, { 3, 35, -5, 2 }, { 3, 35, 5, 0 }, { 3, 0, 5, 1 }, { 3, 0, -5, 2 }, { 3, 70, 5, 0 },
             { 2, 70, -10, 1 }, { 2, 35, -5, 1 }, { 2, 35, 5, 0 } }) {
        Carousel carousel(each.stops);
        carousel.GoTo(static_cast<int>((70 - each.from) / 35));
        for (int i = 0; i < 200; ++i)
            carousel.Advance(0.02f);
        ASSERT_EQ(carousel.Angle(), each.from);
        carousel.Turn(each.by);
        carousel.Release();
        for (int i = 0; i < 200; ++i)
            carousel.Advance(0.02f);
        EXPECT_EQ(carousel.Stop(), each.stop) << each.stops << " stops, from " << each.from << " by " << each.by;
    }
}
