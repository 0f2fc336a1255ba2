#include "ui/common/notices/tipbrief.h"

#include "game/func.h"
#include "platform/world.h"
#include "ui/common/dialogs/tiploader.h"

DESCRIBE(TipBrief, txtTitle, txtContent)

namespace {

constexpr float above = 44;

Ref<TipBrief> instance;

}

void TipBrief::Show(Ref<GameObject> parent, Ptr<TipBriefVO> vo)
{
    if (instance || !vo)
        return;
    TipLoader::Make("TipBrief", parent, [vo](Ref<GameObject> made) {
        instance = made->Find<TipBrief>();
        instance->UpdateUI(*vo);
    });
}

void TipBrief::Hide()
{
    TipLoader::Cancel("TipBrief");
    if (instance)
        instance->object->Destroy();
    instance = nullptr;
}

/// Places the tip above the finger, but always within the screen.
void TipBrief::UpdateUI(const TipBriefVO& vo)
{
    txtTitle->text = vo.title;
    txtTitle->Shown(!vo.title.empty());
    txtContent->text = vo.content;
    const glm::vec2 size = Wanted(), canvas = glm::vec2(Parent()->Place().w, Parent()->Place().h);
    const glm::vec2 middle = vo.position - canvas / 2.f - glm::vec2(0, above + size.y / 2);
    const glm::vec2 kept = Func::SetCurrTipInfoPosition(canvas, size, middle) + canvas / 2.f - size / 2.f;
    x = kept.x;
    y = kept.y;
    alpha = 0;
    scale = glm::vec2(0.9f);
    world.tweens.To(*this, &Widget::alpha, 1.f, 0.12);
    world.tweens.To(*this, &Widget::scale, glm::vec2(1), 0.18).With(Ease::BackOut);
}
