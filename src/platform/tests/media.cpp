#include "platform/ui/canvas.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

TEST(PictureFiles, FitIntoTheirPlaceOrFillIt)
{
    SDL_Surface* red = SDL_CreateRGBSurfaceWithFormat(0, 40, 20, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_FillRect(red, nullptr, 0xffff0000);
    std::string bytes(4000, 0);
    SDL_RWops* into = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    ASSERT_EQ(IMG_SavePNG_RW(red, into, 0), 0);
    bytes.resize(size_t(SDL_RWtell(into)));
    SDL_RWclose(into);
    SDL_FreeSurface(red);

    const theme::Color clear { 0, 0, 0, 0 }, full { 1, 0, 0, 1 };
    theme::Canvas canvas = theme::PaintFile(bytes, 8, 8, theme::Fit::Inside);
    EXPECT_EQ(canvas.At(0, 0), clear);
    EXPECT_EQ(canvas.At(0, 4), full);
    EXPECT_EQ(canvas.At(7, 7), clear);
    canvas = theme::PaintFile(bytes, 8, 8, theme::Fit::Fill);
    EXPECT_EQ(canvas.At(0, 0), full);
    EXPECT_EQ(canvas.At(7, 7), full);
    EXPECT_THROW(theme::PaintFile("no picture", 8, 8, theme::Fit::Fill), std::runtime_error);
}
