#include "features/heroes/screens/panel/risetexts.h"

#include "platform/ui/templates.h"
#include "platform/ui/widgets.h"
#include "ui/framework/effects/effects.h"

void RiseTexts(Widget& place, const std::vector<std::string>& lines)
{
    constexpr double apart = .3, seconds = .5;
    constexpr float way = 80;
    for (size_t i = 0; i < lines.size(); ++i) {
        const auto text = templates.Make<Label>("HeroRiseText", place);
        text->text = lines[i];
        text->object->Add<TweenTxt>()->TweenTo(apart * double(i), seconds, way, [text] { text->object->Destroy(); });
    }
}
