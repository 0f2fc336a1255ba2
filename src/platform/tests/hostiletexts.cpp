#include "platform/ui/window.h"
#include "platform/tests/screen.h"

#include <SDL.h>

namespace {

std::string Repeat(std::string_view text, int count)
{
    std::string repeated;
    for (int i = 0; i < count; ++i)
        repeated += text;
    return repeated;
}

}

/// Texts come from players and servers, and none of them may stop the drawing.
TEST_F(Screens, AnyTextCanBeDrawn)
{
    const std::pair<const char*, std::string> texts[] {
        { "invisible", "\u200B" },
        { "a mark", "\uFEFF" },
        { "a soft hyphen", "\u00AD" },
        { "broken bytes", "\xC3\xFF\x80" },
        { "a null", std::string("a\0b", 3) },
        { "a long word", Repeat("W", 20'000) },
        { "many brackets", Repeat("<", 200'000) },
        { "a long text", Repeat("news ", 200'000) },
        { "invisible and long", Repeat("\u200B", 300'000) },
    };
    Window window(ui, Screen::Plain);
    for (const auto& [what, text] : texts) {
        for (const bool wraps : { false, true }) {
            const auto label = ui.AddChild<Label>("hostile");
            label->text = text;
            label->wrap = wraps;
            label->w = 300;
            ui.AddChild<Input>("line")->text = text;
            Pass(0.02);
            window.Draw();
            EXPECT_EQ(window.Painter().CurrentDepth().places, 1) << what;
            for (const char* id : { "hostile", "line" })
                ui.Find(id)->object->Destroy(When::Now);
        }
    }
}

/// A clock on a screen shows a new text every second, for hours. Its pictures must be removed from the cache.
TEST_F(Screens, TextsThatNobodySeesAgainLeaveTheMemory)
{
    const auto label = ui.AddChild<Label>("clock");
    Window window(ui, Screen::Plain);
    int before = 0;
    for (int frame = 0; frame < 2400; ++frame) {
        if (frame == 1199)
            before = SDL_GetNumAllocations();
        label->text = std::to_string(frame);
        Pass(0.01);
        window.Draw();
    }
    EXPECT_LE(SDL_GetNumAllocations(), before + 100);
}

/// On many displays, the edges of a screen lie between two pixels.
TEST_F(Screens, ABackdropReachesTheLastPixel)
{
    SDL_Surface* const sheet = SDL_CreateRGBSurfaceWithFormat(0, 15, 10, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* const renderer = SDL_CreateSoftwareRenderer(sheet);
    {
        theme::Painter painter(renderer);
        painter.Zoom(1.45f);
        painter.DrawBackdrop("town", { 0, 0, 10, 6.5f });
        SDL_RenderFlush(renderer);
        painter.Zoom(1); // other tests measure texts at this size
    }
    const auto* const points = static_cast<const uint32_t*>(sheet->pixels);
    EXPECT_NE(points[sheet->w * sheet->h - 1], 0u);
    SDL_DestroyRenderer(renderer);
    SDL_FreeSurface(sheet);
}

class BrokenWidget : public Widget {
    void Paint(theme::Painter& painter) override
    {
        painter.Enter({ 0, 0 }, {});
        painter.Clip({ 0, 0, 1, 1 });
        throw std::runtime_error("cannot be painted");
    }
};

class CountingWidget : public Widget {
public:
    int painted = 0;

private:
    void Paint(theme::Painter& painter) override { painted += painter.Shows({ 5, 5, 1, 1 }); }
};

TEST_F(Screens, AFailureWhilePaintingCostsOneWidget)
{
    const auto broken = ui.AddChild<BrokenWidget>("broken");
    const auto inside = broken->AddChild<CountingWidget>("inside"), after = ui.AddChild<CountingWidget>("after");
    Window window(ui, Screen::Plain);
    Pass(0.02);
    window.Draw();
    EXPECT_EQ(inside->painted, 1);
    EXPECT_EQ(after->painted, 1);
    EXPECT_EQ(std::exchange(failures, {}).size(), 1);
}

DESCRIBE(BrokenWidget)
DESCRIBE(CountingWidget)
