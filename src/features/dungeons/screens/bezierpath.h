#pragma once

#include <glm/glm.hpp>

#include <vector>

/// Roads that bend.
namespace M::Paths {

/// A point of a road. Its handles, which count from the point, pull the road before and behind it.
struct BezierPoint {
    glm::vec2 position { 0 };
    glm::vec2 handle1 { 0 }, handle2 { 0 };
    bool isOpen = true; // the road leaves out closed ones
};

/// A road through points. Call Compute after a change.
class BezierPath {
public:
    /// A road that bends gently through all points.
    static BezierPath Through(const std::vector<glm::vec2>& places);

    void Compute();
    const std::vector<glm::vec2>& Sampled() const { return sampled_; }
    float length() const { return length_; }
    /// Returns the point at a share of the length, from 0 to 1.
    glm::vec2 GetPointAt(float t) const;
    static glm::vec2 GetPoint(const BezierPoint& from, const BezierPoint& to, float t);

    std::vector<BezierPoint> points;
    int32_t resolution = 16; // samples between two points

private:
    std::vector<glm::vec2> sampled_;
    float length_ = 0;
};

}
