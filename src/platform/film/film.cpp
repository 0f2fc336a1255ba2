#include "platform/film/film.h"

#include "platform/audio/mixer.h"
#include "platform/world.h"

DESCRIBE(Film, ended, End)

Ref<Film> Film::Play(Ref<GameObject> screen, const std::string& name, Skip skip, double seconds)
{
    if (!screen)
        return nullptr;
    const auto film = screen->world.Create("Film", screen)->Add<Film>();
    film->at = layout::Anchor::Read("fill");
    film->frame = "film";
    film->touch = Touchable::On;
    if (skip == Skip::ByTouch)
        film->click.Add(*film, &Film::End);
    const auto picture = film->AddChild<Backdrop>("picture");
    picture->at = film->at;
    picture->src = theme::Current().HasBackdrop(name) ? name : "dusk";
    film->sound_ = film->world.Get<audio::Mixer>().Play(name, { .bus = "BG" });
    film->world.tweens.To(*picture, &Widget::scale, glm::vec2(1.12f), seconds).With(Ease::SineInOut).Real();
    film->world.tweens.To(*picture, &Widget::alpha, 0.f, 0.6).Delay(seconds - 0.6).Real().Then(*film, &Film::End); // fades out at the end
    return film;
}

void Film::OnCreate() { clip = true; }
void Film::OnDestroy() { world.Get<audio::Mixer>().Stop(sound_, 0.4); }

void Film::End()
{
    if (object->IsEnding())
        return;
    object->Destroy();
    ended();
}
