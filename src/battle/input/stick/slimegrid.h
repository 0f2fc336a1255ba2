#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <vector>

namespace Marrow::Squidge {

/// A flat grid of points, from the top row to the bottom one.
struct ParametricPlane {
    enum class eAlign : int32_t { alignX, alignY, alignZ }; // the axis that is perpendicular to the grid

    /// Creates the points. Settings below their minimum are replaced by it.
    void CreateMesh();

    int32_t subdivisionsWidth = 1, subdivisionsHeight = 1; // number of cells
    float width = 1, height = 1;
    eAlign align = eAlign::alignY;
    bool invert = false; // whether the columns are mirrored
    bool invertNormal = false; // whether the other side is the front

    std::vector<glm::vec3> vertices;
    std::vector<glm::vec2> uv;
    std::vector<int> triangles;
    glm::vec3 normal { 0 };
};

/// The shape of the jelly below a control stick. It stretches towards the finger, and wobbles back when the finger is lifted.
class SlimeGrid {
public:
    enum class FilterTypes : int32_t { Legacy, New, Kestrin, New2 }; // New2 is for a fixed stick, whose jelly isn't deformed

    /// Takes the points of a plane as the shape at rest.
    void Init(const ParametricPlane& plane);
    /// Moves the points for one frame: towards the target, or back to their places at rest.
    void Step(FilterTypes filter);
    /// Bends the border into waves, which disappear by themselves.
    void CrushPolygon(float frequency, float phase);
    /// Bends the upper right part of the border into waves. `rate` determines their depth.
    void ButtonPolygon(float rate);

    const std::vector<glm::vec3>& Rest() const { return m_FirstVectors; }
    const std::vector<glm::vec3>& Now() const { return m_NowVectors; }
    /// Returns for each point how much it moves when `dragPoint` is dragged; 1 is the same distance.
    std::vector<float> CalcDragRate(glm::ivec2 dragPoint) const;

    glm::vec3 m_TargetVector { 0 }; // where the shape is stretched to, relative to its own rotation

private:
    bool IsPulled() const;
    void SmoothingFilter();
    void SmoothingFilter2(bool wobbles);
    glm::vec2 Stretched(int32_t row, int32_t column, glm::vec3 rest, float stretch) const;
    glm::vec2 Small(int32_t row, glm::vec3 rest) const;

    int32_t columns_ = 0, rows_ = 0; // number of points in each direction
    std::vector<glm::vec3> m_FirstVectors, m_NowVectors;
    std::vector<float> m_DragRates;
    float moveV = 0.06f; // depth of the waves
    float dt = 0; // progress of the way back to rest, from 0 to 1
    float dtm = 0; // progress of the wobbling, from 0 to 1
};

}
