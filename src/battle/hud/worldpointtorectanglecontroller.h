#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

class Widget;

namespace M::Common {

/// Keeps a widget over a point of the 3D world: a fixed one, or one that moves.
class WorldPointToRectangleController : public Component {
public:
    void SetPosition(const Ref<Widget>& parent, const glm::vec3& worldPosition);
    void SetPosition(const Ref<Widget>& parent, const Ref<Transform>& worldTr);
    /// Forgets the point. The widget stays where it is.
    virtual void Reset();
    virtual void UpdatePosition();

    static constexpr int Order = 1000; // after the camera

protected:
    /// The point to follow now; false when there is none.
    virtual bool Follow(glm::vec3& point);
    /// Moves the widget's middle to where this point of the world is seen.
    void Place(const glm::vec3& point);
    Widget& Own() const;

    void OnAfterFrame() override { UpdatePosition(); }

    Ref<Widget> parent;
    Ref<Transform> worldTransform;
    glm::vec3 worldPosition { 0 };
    bool hasPosition = false;

private:
    mutable Ref<Widget> own_;
};

}
