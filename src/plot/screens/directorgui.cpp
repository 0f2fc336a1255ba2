#include "plot/screens/directorgui.h"

#include "data/texts/language.h"
#include "platform/story/cutscene.h"
#include "platform/world.h"

DESCRIBE(Reelcut::M_DirectorGUI, glmx_overlayText, lockSize, lockPosition)

namespace Reelcut {

void M_DirectorGUI::OnEnable() { world.Get<Director>().overlayText.Add(*this, &M_DirectorGUI::UpdateOverlayText); }
void M_DirectorGUI::OnDisable() { world.Get<Director>().overlayText.Remove(*this, &M_DirectorGUI::UpdateOverlayText); }

void M_DirectorGUI::OnGUIUpdate()
{
    const bool isShown = overlay_.color.a > 0 && !overlay_.text.empty();
    glmx_overlayText->object->Active(isShown);
    if (isShown)
        DoOverlayText();
}

void M_DirectorGUI::DoOverlayText()
{
    Label& label = *glmx_overlayText;
    label.at = overlay_.anchor;
    if (!lockPosition)
        label.shift = overlay_.position;
    if (!lockSize && overlay_.size > 0)
        label.scale = glm::vec2(overlay_.size / (label.font ? *label.font : theme::Current().FontOf("body")).size);
    label.text = M::Language::DebugGet(std::string_view(overlay_.text));
    label.color = theme::Color { overlay_.color.r, overlay_.color.g, overlay_.color.b }.Write();
    label.alpha = overlay_.color.a;
}

}

namespace act {

/// An act that shows text over the picture. The text fades in and out over the act's blending times: `1-5 OverlayText text=town/name1 in=1
/// out=1`.
class OverlayText : public Act {
public:
    void OnUpdate(float time, float) override
    {
        theme::Color now = color;
        now.a *= Weight(time);
        In().world.Get<Reelcut::Director>().overlayText({ text, now, size, anchor, position });
    }
    void OnExit() override { In().world.Get<Reelcut::Director>().overlayText({}); }
    void OnReverse() override { OnExit(); }

    std::string text; // the text itself, or the id of a text
    theme::Color color { 1, 0.93f, 0.78f };
    float size = 0;
    layout::Anchor anchor = layout::Anchor::Read("center");
    glm::vec2 position { 0 };
};

}

DESCRIBE(act::OverlayText, text, color, size, anchor, position)
