#pragma once

#include <glm/glm.hpp>

#include <vector>

/// Roads with curves for maps.
namespace M::Paths {

/// A point of a road. The handles are positions relative to the point; they bend the road before and behind it, as in a Bézier curve.
struct BezierPoint {
    glm::vec2 position { 0 };
    glm::vec2 handle1 { 0 }, handle2 { 0 };
    bool isOpen = true; // the road skips points for which this is false
};

/// A road through several points. Call Compute() after a change.
class BezierPath {
public:
    /// Creates a road with smooth curves through all points.
    static BezierPath Through(const std::vector<glm::vec2>& places);

    /// Calculates positions along the curve, and its length. Points that aren't open are skipped.
    void Compute();
    const std::vector<glm::vec2>& Sampled() const { return sampled_; }
    float length() const { return length_; }
    /// Returns the point at a part of the road's length, from 0 to 1.
    glm::vec2 GetPointAt(float t) const;
    /// Returns a point between two places: on a cubic or quadratic curve or a straight line, depending on how many handles are set.
    static glm::vec2 GetPoint(const BezierPoint& from, const BezierPoint& to, float t);

    std::vector<BezierPoint> points;
    int32_t resolution = 16; // number of calculated positions between two points

private:
    std::vector<glm::vec2> sampled_;
    float length_ = 0;
};

}
