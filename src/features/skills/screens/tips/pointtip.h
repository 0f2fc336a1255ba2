#pragma once

#include "platform/ui/widgets.h"

/// A tip next to a point of the screen. It is above all other widgets, and always completely visible. Its owner creates and destroys it.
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
    /// Shows the tip next to a point, but always within the screen. `side` is the direction: 1,0 is to the right, 0,-1 above. The tip
    /// is as wide as `title` needs.
    void Place(glm::vec2 point, glm::vec2 side, const Widget& title);

private:
    static Ref<GameObject> MakeTip(const char* name);
};
