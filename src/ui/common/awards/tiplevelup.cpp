#include "ui/common/awards/tiplevelup.h"

#include "core/above/town.h"
#include "platform/audio/mixer.h"
#include "platform/stage/set.h"
#include "platform/stage/sparks.h"
#include "platform/world.h"
#include "ui/common/dialogs/tiploader.h"

namespace {

constexpr float length = 2.3f; // seconds
constexpr glm::vec3 gold(1, .78f, .3f), white(1, .95f, .8f);

/// The light effect of a new level: a ring that spreads over the ground, a pillar of light, and sparks that wind upwards.
class LevelUpLight : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast&, float) override;

    /// Plays the effect from the start, attached to another parent if one is given.
    void Play(const Ref<GameObject>& parent);

private:
    void remove() { object->Destroy(); }

    double begun_ = 0;
};

Ref<LevelUpLight> playing;

}

DESCRIBE(LevelUpLight, remove)

void LevelUpLight::Play(const Ref<GameObject>& parent)
{
    if (parent)
        transform->Parent(parent, Placement::KeepLocal);
    begun_ = world.clock.Now();
    CancelLater();
    Later(length, "remove");
    if (auto& mixer = world.Get<audio::Mixer>(); !mixer.IsPlaying("LevelUp")) // the fight's result may have begun it
        mixer.Play("LevelUp");
}

void LevelUpLight::Light(stage::Sparks& sparks, stage::Cast&, float)
{
    const float age = float(world.clock.Now() - begun_), share = age / length, fade = std::max(0.f, 1 - share);
    const glm::vec3 foot = transform->WorldPosition();
    // The rings partly cover the ground, as mere light would be invisible on a bright square.
    for (const float late : { 0.f, .3f, .6f, .9f, 1.2f })
        if (const float t = age - late; t > 0 && t < 1)
            sparks.Ring(foot + glm::vec3(0, .04f, 0), .3f + t * 1.9f, .24f * (1 - t), gold * (1 - t), .55f * (1 - t));
    const float height = 3.6f * std::min(1.f, age * 3), strength = std::min(1.f, fade * 1.6f);
    sparks.Streak(foot, foot + glm::vec3(0, height, 0), 1.f, gold * (.55f * strength), .5f * strength);
    sparks.Streak(foot, foot + glm::vec3(0, height * 1.15f, 0), .4f, white * (.7f * strength), .4f * strength);
    for (int32_t i = 0; i < 26; ++i) {
        const float n = float(i), rise = std::fmod(n * .137f + age * .8f, 1.f), turn = n * 2.4f + age * 5;
        const glm::vec3 at(std::cos(turn) * (.85f - .4f * rise), rise * 2.6f, std::sin(turn) * (.85f - .4f * rise));
        sparks.Glow(foot + at, .12f * strength, gold * strength, .7f * strength);
        sparks.Star(foot + at, .22f * strength * (1 - rise * .5f), i % 3 ? gold : white);
    }
    sparks.Disc(foot + glm::vec3(0, .03f, 0), 1.1f, gold * (.35f * fade));
}

void TipLevelUp::Show(Ref<GameObject> parent)
{
    const Ref<Transform> player = above::town->Player();
    if (!parent && player)
        parent = player->object;
    if (playing)
        return playing->Play(parent);
    TipLoader::Make("fx_level up", parent, [parent](Ref<GameObject> made) {
        playing = made->Find<LevelUpLight>();
        playing->Play(parent);
    });
}
