#pragma once

#include "platform/component.h"

/// A black cover over a scene, on an object named "edge": it hides for a moment what isn't ready to be seen.
class Edge : public Component {
public:
    /// The one of the present scene, or null.
    static Ref<Edge> Instance();
    void setActiveObj(bool isShown);
    /// The cover goes a tenth of a second later.
    void startDelay();

private:
    void endDelay() { setActiveObj(false); }

    Ref<GameObject> blackImg;
};
