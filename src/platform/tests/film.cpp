#include "platform/film/film.h"
#include "platform/tests/screen.h"

class FilmTest : public Screens { };

TEST_F(FilmTest, EndsByItselfOrByATouch)
{
    const auto film = Film::Play(ui.object, "Opening");
    Pass(5.9);
    EXPECT_TRUE(film);
    Pass(0.2);
    EXPECT_FALSE(film);

    const auto second = Film::Play(ui.object, "dusk", Film::Skip::ByTouch);
    Pass(0.1);
    ui.Click("Film");
    EXPECT_FALSE(second);
    EXPECT_FALSE(Film::Play(nullptr, "dusk")) << "a server has no screen";
}
