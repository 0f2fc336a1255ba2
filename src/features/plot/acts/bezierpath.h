#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace Reelcut {

/// A way through a scene, for actors and cameras of films: `<Reelcut.M_BezierPath points="0,2,9 4,2,6/-2,0,0/2,0,0 9,3,6"/>`. A point may
/// have two handles, which are offsets from it. Between two points the way bends towards their handles; without any it is straight.
class M_BezierPath : public Component {
public:
    /// The point at that share of the way's length, in the world.
    glm::vec3 GetPointAt(float share);
    float Length();
    /// Has to be called when the points have changed.
    void SetDirty() { samples_.clear(); }

    std::string points;
    int32_t resolution = 30; // samples between two points

private:
    struct Point {
        glm::vec3 place { 0 }, before { 0 }, after { 0 }; // and its handles
    };

    void Compute();
    static glm::vec3 Between(const Point& from, const Point& to, float share);

    std::vector<glm::vec3> samples_; // seen from this object, evenly in the curve's own measure
    std::vector<float> lengths_; // of the way up to each sample
};

}
