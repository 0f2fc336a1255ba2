#include "plot/acts/bezierpath.h"

#include "platform/gameobject.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

DESCRIBE(Reelcut::M_BezierPath, points, resolution)

namespace Reelcut {

namespace {

glm::vec3 Vector(std::string_view text)
{
    const std::vector<std::string> parts = ::values::SplitAll(text, ',');
    if (parts.size() != 3)
        throw std::invalid_argument(fmt::format("a path has no point '{}'", text));
    return { ::values::ParseFloat(parts[0]), ::values::ParseFloat(parts[1]), ::values::ParseFloat(parts[2]) };
}

}

/// Returns the point at the share `t` between two points. The curve is a straight line without handles, quadratic with one handle, and
/// cubic with two.
glm::vec3 M_BezierPath::Between(const Point& from, const Point& to, float t)
{
    const float s = 1 - t;
    const bool leaves = from.after != glm::vec3(0), arrives = to.before != glm::vec3(0);
    const glm::vec3 a = from.place, b = from.place + from.after, c = to.place + to.before, d = to.place;
    if (leaves && arrives)
        return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
    if (leaves || arrives)
        return s * s * a + 2 * s * t * (leaves ? b : c) + t * t * d;
    return glm::mix(a, d, t);
}

/// Reads the path's points with their control points, and calculates places along the curve with their distances from its start. Each point
/// is written as "place/control point before it/control point after it". Control points are relative to the place, and can be missing.
void M_BezierPath::Compute()
{
    std::vector<Point> way;
    for (const std::string& text : ::values::Split(points, ' ')) {
        const std::vector<std::string> parts = ::values::SplitAll(text, '/');
        Point point { Vector(parts[0]) };
        if (parts.size() > 1)
            point.before = Vector(parts[1]);
        point.after = parts.size() > 2 ? Vector(parts[2]) : -point.before;
        way.push_back(point);
    }
    if (way.empty())
        throw std::invalid_argument("a path needs points");
    samples_ = { way[0].place };
    lengths_ = { 0 };
    for (size_t i = 1; i < way.size(); ++i) {
        for (int32_t k = 1; k <= resolution; ++k) {
            const glm::vec3 next = Between(way[i - 1], way[i], float(k) / float(resolution));
            lengths_.push_back(lengths_.back() + glm::distance(samples_.back(), next));
            samples_.push_back(next);
        }
    }
}

float M_BezierPath::Length()
{
    if (samples_.empty())
        Compute();
    return lengths_.back();
}

glm::vec3 M_BezierPath::GetPointAt(float share)
{
    const float wanted = std::clamp(share, 0.f, 1.f) * Length();
    const size_t next = size_t(std::ranges::lower_bound(lengths_, wanted) - lengths_.begin());
    glm::vec3 point = samples_[std::min(next, samples_.size() - 1)];
    if (next > 0 && next < samples_.size() && lengths_[next] > lengths_[next - 1])
        point = glm::mix(samples_[next - 1], samples_[next], (wanted - lengths_[next - 1]) / (lengths_[next] - lengths_[next - 1]));
    return glm::vec3(transform->Matrix() * glm::vec4(point, 1));
}

}
