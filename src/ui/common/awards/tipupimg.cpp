#include "ui/common/awards/tipupimg.h"

#include "data/texts/language.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/spriteeff.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TipUpImg, txtWord, band, rays, sparks, ring)

namespace {

constexpr int32_t words = 88110; // the number of the text for the first TipUpType; the others follow

}

void TipUpImg::ShowTip(Ref<GameObject> parent, TipUpType type, bool isWin)
{
    ShowTip(parent, M::Language::Get(words + int32_t(type)), isWin);
}

void TipUpImg::ShowTip(Ref<GameObject> parent, const std::string& word, bool isWin)
{
    if (!parent)
        parent = MainController::ContainerFrontTop();
    TipLoader::Make("TipUpImg", parent ? parent : TipPort::tipCanvasTf(), [word, isWin](Ref<GameObject> made) {
        made->Add<SpriteEff>();
        made->Find<TipUpImg>()->Play(word, isWin);
    });
}

void TipUpImg::Play(const std::string& word, bool isWin)
{
    txtWord->text = word;
    txtWord->color = isWin ? "#fffbe6 #ffd76a #ff9a3c" : "#dfe8ee #93a7ab";
    band->scale = { 0, 1 };
    world.tweens.To(*band, &Widget::scale, glm::vec2(1), 0.22).With(Ease::QuartOut);
    isWin ? Win() : Lose();
    world.tweens.To(*this, &Widget::alpha, 0.f, 0.3).Delay(1.25);
}

/// Animates a success: the word shrinks quickly to its size, like a stamp, and then light effects appear.
void TipUpImg::Win()
{
    txtWord->scale = glm::vec2(2.4f);
    txtWord->alpha = 0;
    rays->scale = glm::vec2(0);
    world.tweens.To(*txtWord, &Widget::alpha, 1.f, 0.15);
    world.tweens.To(*txtWord, &Widget::scale, glm::vec2(1), 0.22).With(Ease::QuadIn).Then(*this, [this] {
        txtWord->scale = glm::vec2(1.15f, 0.85f);
        world.tweens.To(*txtWord, &Widget::scale, glm::vec2(1), 0.5).With(Ease::ElasticOut);
        world.tweens.To(*rays, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
        sparks->Burst(60);
        ring->Burst(2);
    });
    world.Get<audio::Mixer>().Play("TryWon", { .delay = 0.2 });
}

/// Animates a failure: the word shakes and then tilts.
void TipUpImg::Lose()
{
    rays->Shown(false);
    world.tweens.Value(*this, 0, 1, 0.5, [this](float share) { txtWord->shift.x = 16 * std::sin(share * 22) * (1 - share); })
        .With(Ease::Linear);
    world.tweens.To(*txtWord, &Widget::turn, 5.f, 0.35).Delay(0.5).With(Ease::BounceOut);
    world.Get<audio::Mixer>().Play("TryLost");
}
