#pragma once

#include "platform/component.h"

namespace Quorl2::Walk {

/// Marks a screen behind which the town stays visible: `<UIView ...><Quorl2.Walk.ControllerNode/>`. As long as such a screen is open, other
/// players are hidden. So are the passers-by, unless the screen's name begins with "Tutorial".
class ControllerNode : public Component {
public:
    /// Returns whether a screen is open behind which the town is visible.
    static bool inUI();
    /// Hides the other players until onCloseUI is called with the same view name. For screens that are only hidden when they close, and so
    /// keep their components.
    static void onOpenUI(const std::string& name);
    static void onCloseUI(const std::string& name);
    /// Forgets the names that onOpenUI has stored. Called when a town is loaded.
    static void CloseAll();

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    bool IsTown() const;
    bool IsTutorial() const;
};

}
