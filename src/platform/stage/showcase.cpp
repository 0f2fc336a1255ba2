#include "platform/stage/showcase.h"

#include "platform/ui/painter.h"
#include "platform/world.h"
#include "platform/stage/set.h"

DESCRIBE(stage::Showcase, tall, angle, spin, turns)

namespace stage {

namespace {

constexpr float lens = 26; // vertical field of view in degrees; small, so that figures aren't distorted
constexpr float perPoint = .6f; // degrees by which the figures turn for each point that the player drags

/// The space that figures need in any direction that they are turned to.
struct Room {
    void Add(const Actor& actor, Cast& cast)
    {
        const Figure& figure = cast.FigureOf(actor.look);
        const bool rides = !actor.mount.empty();
        const Figure& below = rides ? cast.FigureOf(actor.mount) : figure;
        const float seat = rides ? SeatOn(*below.skeleton, *figure.skeleton) * below.size : 0;
        const Cast::Halo halo = Cast::HaloOf(figure);
        high = std::max(high, actor.at.y + std::max(below.top * below.size, seat + figure.top * figure.size));
        tip = std::max(tip, actor.at.y + seat + figure.tip * figure.size + (figure.IsWeapon() ? halo.weapon : 0));
        const float out = std::hypot(actor.at.x, actor.at.z), reach = below.reach * below.size;
        body = std::max(body, out + reach);
        // Large figures get no more room for the light around their feet than others, or they would look small. `Draw` narrows it instead.
        wide = std::max(wide, out + std::max(reach, halo.feet / figure.size));
    }

    float high = 0, tip = 0; // height without and with the things in their hands, and with the light around a weapon that is shown alone
    float body = 0, wide = 0; // half width without and with the light around their feet
};

/// Returns a camera that shows all figures. `tall` is the height that it shall show, or 0 to fit the figures.
Camera CameraFor(const Room& room, float tall, float aspect)
{
    constexpr float least = .3f; // visible height if there are only effects and no figures
    // If the widget is too narrow or too low, the figures are shown smaller; otherwise their hands or hats would be cut off.
    const float top = std::max(room.high * 1.08f, room.tip), bottom = room.high * -.08f;
    const float high = tall > 0 ? std::max({ tall, room.high * 1.07f, room.tip * 1.05f, 2.1f * room.body / aspect })
                                : std::max({ top - bottom, 2.1f * room.wide / aspect, least });
    const glm::vec3 middle(0, tall > 0 ? high * .46f : (top + bottom) / 2, 0);
    const float away = high / 2 / std::tan(glm::radians(lens / 2)) + room.wide * .6f;
    return { middle + glm::vec3(0, .1f, 1) * away, middle, lens, aspect };
}

}

struct Showcase::View {
    explicit View(Stage* stage)
        : stage(stage)
        , cast(stage)
    {
    }

    Stage* stage;
    Cast cast;
    Scenery air; // an empty scenery, which only provides the light
};

Showcase::Showcase() { w = h = layout::Size(300); }
Showcase::~Showcase() = default;

void Showcase::Put(Ref<GameObject> figure)
{
    if (figure_)
        figure_->Destroy(When::Now);
    figure_ = figure;
    if (figure)
        figure->transform->Parent(object, Placement::KeepLocal);
}

Ref<Body> Showcase::Show(const FigureText& look, const FigureText& mount)
{
    Put(nullptr);
    if (look.empty())
        return nullptr;
    figure_ = world.Create("figure", object, Born::Inactive);
    const auto body = figure_->Add<Body>();
    body->look = look;
    body->mount = mount;
    figure_->Active(true);
    return body;
}

bool Showcase::TakesDrag(glm::vec2 way) const { return (turns && std::abs(way.x) >= std::abs(way.y)) || Widget::TakesDrag(way); }

void Showcase::OnDrag(const Touch& touch)
{
    if (turns)
        angle += touch.moved.x * perPoint;
}

void Showcase::OnFrame()
{
    if (!isHeld_)
        angle += spin * world.clock.Delta();
}

void Showcase::Paint(theme::Painter& painter)
{
    const auto& find = world.Get<Backstage>().stage;
    Stage* stage = find ? find() : nullptr;
    if (!stage || isBroken_)
        return;
    if (!view_ || view_->stage != stage)
        view_ = std::make_unique<View>(stage);
    // After a failure, the figures aren't drawn any more. Otherwise the exception would stop the drawing of the whole screen in each frame.
    isBroken_ = !Guard(
        this, "drawing figures", [&] { painter.DrawLive(Place(), [&](SDL_Texture* picture, bool isGrey) { Draw(picture, isGrey); }); });
}

/// Draws the widget's figures into a texture.
void Showcase::Draw(SDL_Texture* picture, bool isGrey)
{
    Cast& cast = view_->cast;
    const glm::quat turned = glm::angleAxis(glm::radians(angle), glm::vec3(0, 1, 0));
    std::vector<Actor> actors;
    Room room;
    for (const Ref<Body>& body : object->FindAll<Body>()) {
        Actor& actor = actors.emplace_back(body->AsActor());
        actor.at = turned * actor.at;
        actor.turn += angle;
        room.Add(actor, cast);
    }
    Frame frame { CameraFor(room, tall, Place().w / Place().h), &view_->air, nullptr, {}, nullptr, PictureTime(world) };
    Sparks sparks(frame.camera);
    // The light around the feet stays inside a parent that is narrower, such as one of several panels beside each other.
    const float inside = Parent() ? std::min(1.f, Parent()->Place().w / Place().w) : 1;
    const float half
        = std::tan(glm::radians(lens / 2)) * glm::distance(frame.camera.eye, frame.camera.target) * frame.camera.aspect * inside;
    for (const Actor& actor : actors) {
        cast.Add(frame, actor);
        if (!cast.FigureOf(actor.look).IsWeapon()) // a weapon without a person floats
            cast.Ground(sparks, frame, actor);
        cast.Shine(sparks, actor, std::max(.2f, half - std::abs(actor.at.x)) * .92f);
    }
    for (const Ref<Effect>& effect : object->FindAll<Effect>())
        effect->Light(sparks, cast, frame.time);
    frame.sparks = &sparks;
    view_->stage->Draw(frame, picture, isGrey);
}

}
