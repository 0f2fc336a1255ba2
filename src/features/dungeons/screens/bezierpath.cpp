#include "features/dungeons/screens/bezierpath.h"

using glm::vec2;

namespace M::Paths {

BezierPath BezierPath::Through(const std::vector<vec2>& places)
{
    BezierPath path;
    for (size_t i = 0; i < places.size(); ++i) {
        const vec2 before = places[i > 0 ? i - 1 : i], after = places[std::min(i + 1, places.size() - 1)];
        const vec2 way = (after - before) / 6.f; // the tangents of a Catmull-Rom spline
        path.points.push_back({ places[i], -way, way });
    }
    path.Compute();
    return path;
}

void BezierPath::Compute()
{
    sampled_.clear();
    length_ = 0;
    const BezierPoint* before = points.size() > 1 ? &points[0] : nullptr;
    for (size_t i = 1; i < points.size(); ++i) {
        if (!points[i].isOpen)
            continue;
        for (int32_t k = 1; before->isOpen && k <= resolution; ++k)
            sampled_.push_back(GetPoint(*before, points[i], float(k) / float(resolution)));
        before = &points[i];
    }
    for (size_t i = 1; i < sampled_.size(); ++i)
        length_ += glm::distance(sampled_[i - 1], sampled_[i]);
}

vec2 BezierPath::GetPointAt(float t) const
{
    if (points.empty())
        return vec2(0);
    if (t <= 0 || sampled_.size() < 2)
        return points.front().position;
    if (t >= 1)
        return points.back().position;
    float left = t * length_;
    for (size_t i = 1; i < sampled_.size(); ++i) {
        const float part = glm::distance(sampled_[i - 1], sampled_[i]);
        if (left <= part && part > 0)
            return glm::mix(sampled_[i - 1], sampled_[i], left / part);
        left -= part;
    }
    return points.back().position;
}

vec2 BezierPath::GetPoint(const BezierPoint& from, const BezierPoint& to, float t)
{
    const vec2 a = from.position, d = to.position, b = a + from.handle2, c = d + to.handle1;
    const bool leaves = from.handle2 != vec2(0), arrives = to.handle1 != vec2(0);
    if (!leaves && !arrives)
        return a + (d - a) * t;
    t = glm::clamp(t, 0.f, 1.f);
    const float u = 1 - t;
    if (leaves && arrives)
        return u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
    return u * u * a + 2 * u * t * (leaves ? b : c) + t * t * d;
}

}
