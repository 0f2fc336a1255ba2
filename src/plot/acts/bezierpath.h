#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace Reelcut {

/// A path through a scene, for the actors and cameras of cutscenes: `<Reelcut.M_BezierPath points="0,2,9 4,2,6/-2,0,0/2,0,0 9,3,6"/>`. A
/// point may have two handles, which are given as offsets from it. The path between two points bends towards their handles, and is straight
/// without any.
class M_BezierPath : public Component {
public:
    /// Returns the point at this share of the path's length, in world coordinates.
    glm::vec3 GetPointAt(float share);
    float Length();
    /// Must be called when `points` has changed.
    void SetDirty() { samples_.clear(); }

    std::string points;
    int32_t resolution = 30; // the number of samples between two points

private:
    struct Point {
        glm::vec3 place { 0 }, before { 0 }, after { 0 }; // the point's position, and the offsets of its two handles
    };

    void Compute();
    static glm::vec3 Between(const Point& from, const Point& to, float share);

    std::vector<glm::vec3> samples_; // points on the curve at equal steps of its parameter, relative to this object
    std::vector<float> lengths_; // the length of the path up to each sample
};

}
