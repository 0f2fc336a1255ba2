#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <vector>

namespace Marrow::Squidge {

/// A flat grid of points, from the top row to the bottom one.
struct ParametricPlane {
    enum class eAlign : int32_t { alignX, alignY, alignZ }; // along which axis it faces

    /// Settings below the least possible values count as those.
    void CreateMesh();

    int32_t subdivisionsWidth = 1, subdivisionsHeight = 1; // cells
    float width = 1, height = 1;
    eAlign align = eAlign::alignY;
    bool invert = false; // mirrors its columns
    bool invertNormal = false; // faces the other way

    std::vector<glm::vec3> vertices;
    std::vector<glm::vec2> uv;
    std::vector<int> triangles;
    glm::vec3 normal { 0 };
};

/// The shape of the jelly below a stick. It stretches towards the finger, and wobbles back when it is let go.
class SlimeGrid {
public:
    enum class FilterTypes : int32_t { Legacy, New, Kestrin, New2 }; // New2 keeps its shape, and its stick stays in its place

    void Init(const ParametricPlane& plane);
    /// One frame nearer to where it is pulled, or to its rest.
    void Step(FilterTypes filter);
    /// Its rim gets waves, which go by themselves.
    void CrushPolygon(float frequency, float phase);
    void ButtonPolygon(float rate);

    const std::vector<glm::vec3>& Rest() const { return m_FirstVectors; }
    const std::vector<glm::vec3>& Now() const { return m_NowVectors; }
    /// How much of the drag each point follows; the point itself follows all of it.
    std::vector<float> CalcDragRate(glm::ivec2 dragPoint) const;

    glm::vec3 m_TargetVector { 0 }; // where it is pulled to, along its own up

private:
    bool IsPulled() const;
    void SmoothingFilter();
    void SmoothingFilter2(bool wobbles);
    glm::vec2 Stretched(int32_t row, int32_t column, glm::vec3 rest, float stretch) const;
    glm::vec2 Small(int32_t row, glm::vec3 rest) const;

    int32_t columns_ = 0, rows_ = 0; // of points
    std::vector<glm::vec3> m_FirstVectors, m_NowVectors;
    std::vector<float> m_DragRates;
    float moveV = 0.06f; // depth of the waves
    float dt = 0; // how far it is on its way back, from 0 to 1
    float dtm = 0; // the same of its wobbling
};

}
