#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

class Widget;

namespace M::Common {

/// Keeps a widget at the position on the screen where a point of the 3D world is seen. The point may move.
class WorldPointToRectangleController : public Component {
public:
    void SetPosition(const Ref<Widget>& parent, const glm::vec3& worldPosition);
    void SetPosition(const Ref<Widget>& parent, const Ref<Transform>& worldTr);
    /// Stops following the point. The widget stays where it is.
    virtual void Reset();
    virtual void UpdatePosition();

    static constexpr int Order = 1000; // runs after the camera

protected:
    /// Returns the present point in `point`, or false if there is none.
    virtual bool Follow(glm::vec3& point);
    /// Moves the centre of the widget to the point's position on the screen.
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
