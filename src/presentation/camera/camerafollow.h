#pragma once

#include "platform/component.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace stage {
class Eye;
}

namespace Quorl2::Walk {

/// A camera at a fixed height that follows a figure walking sideways. It moves ahead of the figure, and further back the farther the figure
/// is from the middle. `<Object position="0,6,14"><stage.Eye/><Quorl2.Walk.CameraFollowA targetObject="Hero" xrange="-5,5"/></Object>`
class CameraFollow : public Component {
public:
    /// Moves the camera to `copyPos` without changing its height, and turns it by `copyRotY`.
    void SetPos();

    std::string targetObject; // name of the object to follow
    float speedscale = 20; // how fast the camera moves to its goal
    float sfscale = 0.23f; // how far the camera moves back for each metre between the figure and the middle
    float camOffsetXScale = 0.7f; // how far ahead of the figure the camera moves, as a share of the figure's distance from the middle
    float distance = 1; // factor for the distance between camera and figure
    glm::vec2 xrange { 5, 5 }; // the leftmost and the rightmost position of the camera
    float copyRotY = 0; // degrees
    glm::vec2 copyPos { 0 };

protected:
    void OnCreate() override;
    /// Updates the camera for one frame in the simple way: it always looks at the figure.
    void Style_LRR();
    /// Updates the camera for one frame: it stops at the ends of its range, and turns back to the figure when it leaves them.
    void Style_LRRL3();

private:
    Ref<Transform> Target() const;
    float Depth(float x) const;
    /// Turns towards a place by this share of the angle. Returns the degrees that are left.
    float TurnTo(const glm::vec3& place, float share);
    void Close(const glm::vec3& wanted);

    Ref<stage::Eye> eye_;
    glm::vec3 origin_ { 0 }, ahead_ { 0 }; // the camera's first position, and the vector from the camera to the point at which it looks
    bool isLimit_ = false; // whether the camera was at an end of its range and hasn't turned back to the figure yet
};

class CameraFollowA : public CameraFollow {
private:
    void OnFrame() override { Style_LRRL3(); }
};

}
