#pragma once

#include "platform/component.h"

namespace Quorl2::Walk {

/// Belongs to the root of a screen that leaves the town in view: `<UIView ...><Quorl2.Walk.ControllerNode/>`. As long as one is open, the
/// other players are hidden, and the passers-by, too, unless the name of the screen begins with "Tutorial".
class ControllerNode : public Component {
public:
    /// Returns whether any such screen is open.
    static bool inUI();
    /// For screens that are kept when they close, by their view names.
    static void onOpenUI(const std::string& name);
    static void onCloseUI(const std::string& name);
    /// A town begins without any.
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
