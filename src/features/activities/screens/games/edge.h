#pragma once

#include "platform/component.h"

/// A black cover over a scene, on an object named "edge". It hides the scene for the moment until everything is ready.
class Edge : public Component {
public:
    /// Returns the cover of the current scene, or null.
    static Ref<Edge> Instance();
    void setActiveObj(bool isShown);
    /// Removes the cover after a tenth of a second, in which the scene behind it is drawn.
    void startDelay();

private:
    void endDelay() { setActiveObj(false); }

    Ref<GameObject> blackImg;
};
