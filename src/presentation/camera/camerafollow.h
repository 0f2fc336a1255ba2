#pragma once

#include "platform/component.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace stage {
class Eye;
}

namespace Quorl2::Walk {

/// Follows a figure that walks sideways, from a fixed height: it leads ahead of the figure, and draws back the farther that is from the
/// middle. `<Object position="0,6,14"><stage.Eye/><Quorl2.Walk.CameraFollowA targetObject="Hero" xrange="-5,5"/></Object>`
class CameraFollow : public Component {
public:
    /// Stands at `copyPos`, at the present height, and looks the way of `copyRotY`.
    void SetPos();

    std::string targetObject; // the name of the figure's object
    float speedscale = 20; // how fast it closes in
    float sfscale = 0.23f; // how far it draws back for each metre that the figure is off the middle
    float camOffsetXScale = 0.7f; // how far it leads
    float distance = 1; // scales the depth
    glm::vec2 xrange { 5, 5 }; // the leftmost and the rightmost place of the camera
    float copyRotY = 0; // degrees
    glm::vec2 copyPos { 0 };

protected:
    void OnCreate() override;
    /// One frame of the plain manner, which always looks at the figure.
    void Style_LRR();
    /// One frame of the manner that stops at the ends of its range and turns back to the figure when it leaves them.
    void Style_LRRL3();

private:
    Ref<Transform> Target() const;
    float Depth(float x) const;
    /// Turns that share of the way towards a place. Returns the degrees that are left.
    float TurnTo(const glm::vec3& place, float share);
    void Close(const glm::vec3& wanted);

    Ref<stage::Eye> eye_;
    glm::vec3 origin_ { 0 }, ahead_ { 0 }; // where it stood first, and from where it stands to the point it looks at
    bool isLimit_ = false; // it stood at an end of its range and is turning back
};

class CameraFollowA : public CameraFollow {
private:
    void OnFrame() override { Style_LRRL3(); }
};

}
