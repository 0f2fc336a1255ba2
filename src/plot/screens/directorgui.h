#pragma once

#include "core/theworld.h"
#include "platform/ui/widgets.h"

namespace Reelcut {

/// A text over the picture of a cutscene, such as the name of a place.
struct OverlayText {
    std::string text; // empty to hide the text
    theme::Color color { 1, 1, 1, 0 };
    float size = 0; // the font size in points
    layout::Anchor anchor;
    glm::vec2 position { 0 }; // relative to the anchor
};

/// The signals by which cutscenes control the user interface.
struct Director {
    explicit Director(World&) { }

    Signal<OverlayText> overlayText;
};

/// Shows the texts of cutscenes. `lockPosition` and `lockSize`: whether the label keeps its own position and font size instead of those
/// that the cutscene sends.
class M_DirectorGUI : public Box {
public:
    bool lockSize = true, lockPosition = true;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override { OnGUIUpdate(); }
    void UpdateOverlayText(OverlayText overlay) { overlay_ = std::move(overlay); }
    void OnGUIUpdate();
    void DoOverlayText();

    Ref<Label> glmx_overlayText;
    OverlayText overlay_;
};

}
