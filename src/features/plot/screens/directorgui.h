#pragma once

#include "core/theworld.h"
#include "platform/ui/widgets.h"

namespace Reelcut {

/// Words over the picture of a film, such as the name of a place.
struct OverlayText {
    std::string text; // empty: none
    theme::Color color { 1, 1, 1, 0 };
    float size = 0; // in points
    layout::Anchor anchor;
    glm::vec2 position { 0 }; // from that anchor
};

/// What films tell the interface.
struct Director {
    explicit Director(World&) { }

    Signal<OverlayText> overlayText;
};

/// Shows the words of films. The label's own place and size count, unless they are unlocked.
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
