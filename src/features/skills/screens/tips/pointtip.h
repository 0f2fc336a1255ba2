#pragma once

#include "platform/ui/widgets.h"

/// A tip beside a point of the screen. It lies in front of everything and stays inside the canvas. Its owner makes it once and
/// destroys it.
class PointTip : public Column {
public:
    template <class T>
    static Ref<T> Make(const char* name)
    {
        const auto made = MakeTip(name);
        return made ? made->Find<T>() : nullptr;
    }
    void Hide();

protected:
    /// Shows it beside a point: `side` 1,0 is to the right, 0,-1 above. It is as wide as its title needs.
    void Place(glm::vec2 point, glm::vec2 side, const Widget& title);

private:
    static Ref<GameObject> MakeTip(const char* name);
};
