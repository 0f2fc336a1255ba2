/*
 * Computes the shape of a jelly as a grid of points that can be pulled, bent into waves and led
 * back to rest. CreateMesh fills a plane row by row, Init copies its points as the shape at rest,
 * and Step derives the current points from them once per frame. A point has the index column + row
 * * columns_, so columns_ / 2 is the middle of the top row, where a pull takes hold. Pulls and
 * waves set dt back, and the filters raise it again during the return.
 */
#include "battle/input/stick/slimegrid.h"

#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>

namespace Marrow::Squidge {

void ParametricPlane::CreateMesh()
{
    // The shares below divide by these numbers, so there must be at least one cell each way.
    subdivisionsWidth = std::max(1, subdivisionsWidth);
    subdivisionsHeight = std::max(1, subdivisionsHeight);
    width = std::max(0.f, width);
    height = std::max(0.f, height);

    const float side = invert ? -1.f : 1.f;
    const glm::vec3 right = align == eAlign::alignX ? glm::vec3(0, 0, side) : glm::vec3(align == eAlign::alignY ? side : -side, 0, 0);
    const glm::vec3 down = align == eAlign::alignY ? glm::vec3(0, 0, -1) : glm::vec3(0, -1, 0);
    // Mirroring the columns turns the normal as well: with alignZ it is (0, 0, 1), but (0, 0, -1)
    // if `invert` is set.
    normal = glm::cross(-down, right) * (invertNormal ? -1.f : 1.f);
    const glm::vec3 topLeft = -right * (width / 2) - down * (height / 2);
    vertices.clear();
    uv.clear();
    triangles.clear();
    for (int32_t row = 0; row <= subdivisionsHeight; ++row) {
        for (int32_t column = 0; column <= subdivisionsWidth; ++column) {
            const glm::vec2 share(float(column) / float(subdivisionsWidth), float(row) / float(subdivisionsHeight));
            vertices.push_back(topLeft + right * (width * share.x) + down * (height * share.y));
            uv.emplace_back(share.x, 1 - share.y);
        }
    }
    // Number of points in a row. With 4 cells it is 5, so the first cell has the corners p = 0, q
    // = 1, u = 5 and v = 6, and gives the triangles 5, 0, 1 and 5, 1, 6.
    const int line = subdivisionsWidth + 1;
    for (int row = 0; row < subdivisionsHeight; ++row) {
        for (int column = 1; column <= subdivisionsWidth; ++column) {
            const int q = row * line + column, p = q - 1, v = q + line, u = v - 1;
            if (invertNormal)
                triangles.insert(triangles.end(), { u, q, p, u, v, q });
            else
                triangles.insert(triangles.end(), { u, p, q, u, q, v });
        }
    }
}

void SlimeGrid::Init(const ParametricPlane& plane)
{
    columns_ = plane.subdivisionsWidth + 1;
    rows_ = plane.subdivisionsHeight + 1;
    m_FirstVectors = m_NowVectors = plane.vertices;
    // Needs the numbers of points set above. An odd number of cells has no middle column: 3 cells
    // have 4 points, and index 2 is the one just past the middle.
    m_DragRates = CalcDragRate({ columns_ / 2, 0 });
}

std::vector<float> SlimeGrid::CalcDragRate(glm::ivec2 dragPoint) const
{
    std::vector<float> rates;
    for (int32_t row = 0; row < rows_; ++row) {
        for (int32_t column = 0; column < columns_; ++column) {
            const float distance = glm::distance(glm::vec2(column, row), glm::vec2(dragPoint));
            // The point itself and its direct neighbours get 1, a point two cells away gets 0.5.
            rates.push_back(distance > 0 ? 1 / distance : 1);
        }
    }
    return rates;
}

bool SlimeGrid::IsPulled() const { return glm::length(m_TargetVector) > 1e-5f; }

void SlimeGrid::Step(FilterTypes filter)
{
    // The target itself is cleared, so IsPulled is false in the filters and the way back begins.
    if (m_TargetVector.y < 0.5f) // a shorter pull wouldn't be visible
        m_TargetVector = glm::vec3(0);
    if (filter == FilterTypes::Legacy)
        SmoothingFilter();
    else if (filter != FilterTypes::New2)
        SmoothingFilter2(filter == FilterTypes::New);
}

/// Moves the middle of the top row to the target, and the other points with it.
void SlimeGrid::SmoothingFilter()
{
    const bool isPulled = IsPulled();
    // The middle of the top row has the rate 1, so it lands exactly on the target. Without a pull,
    // each frame covers the share dt of the distance that is left.
    const glm::vec3 way = m_TargetVector - m_FirstVectors[size_t(columns_ / 2)];
    for (size_t i = 0; i < m_NowVectors.size(); ++i)
        m_NowVectors[i] = isPulled ? m_FirstVectors[i] + way * m_DragRates[i] : glm::mix(m_NowVectors[i], m_FirstVectors[i], dt);
    if (isPulled)
        dt = 0;
    if (dt < 1)
        dt += 0.075f;
}

/// Returns the position of a point in the whole shape, which is stretched towards the target and a little wider.
glm::vec2 SlimeGrid::Stretched(int32_t row, int32_t column, glm::vec3 rest, float stretch) const
{
    const float away = glm::length(glm::vec2(row, columns_ / 2 - column));
    // The distance is counted in cells from the middle of the top row. With a target of 2, that
    // point and its neighbours in the row reach 2, while one two columns aside rises from 0.5 to
    // 0.5 + 1.5 / 2 = 1.25.
    return { stretch * rest.x, rest.y + (m_TargetVector.y - rest.y) / (away > 0 ? away : 1) };
}

/// Returns the position of a point in a small copy of the shape near the target. Its lower half reaches back to the start.
glm::vec2 SlimeGrid::Small(int32_t row, glm::vec3 rest) const
{
    const float top = m_TargetVector.y, half = float(rows_) * 0.5f;
    if (float(row) < half)
        return { 0.1f * rest.x, 0.1f * rest.y + top };
    // The cube falls from 1 at half height towards 0 at the bottom. With 11 rows it is 0.75 in row
    // 6 and 0.006 in row 10, so the bottom row stays near the start and, with a target of 2, is
    // about 0.6 times as wide as at rest.
    const float share = 1 - (float(row) - half) / half, cube = share * share * share;
    return { 0.1f * rest.x * (2 * (top - rest.y) * (1 - cube) + 1), 0.1f * rest.y * (top - rest.y + 1) + top * cube };
}

/// Mixes the whole shape, stretched towards the target, with a small copy of it near the target. With `wobbles`, the mixture changes for
/// some frames. Without a target, the points return to their places at rest.
void SlimeGrid::SmoothingFilter2(bool wobbles)
{
    if (wobbles && m_TargetVector.y > 1)
        dtm = dtm < 1 ? dtm + 0.05f : dtm;
    else if (wobbles)
        dtm = dtm > 0 ? dtm - 0.05f : dtm;
    // During a pull, 0 is the small copy and 1 the whole shape. As dtm rises, the blend goes from
    // 0 to 1 at a third, back to 0.67 at two thirds, and ends at 1.
    const float blend = 1 - 0.5f * (1 - dtm) * (1 + std::cos(3 * glm::pi<float>() * dtm));
    const float stretch = 1 + m_TargetVector.y / 50;
    const bool isPulled = IsPulled();
    for (int32_t row = 0; row < rows_; ++row) {
        for (int32_t column = 0; column < columns_; ++column) {
            const auto i = size_t(column + row * columns_);
            const glm::vec2 whole = isPulled ? Stretched(row, column, m_FirstVectors[i], stretch)
                                             : glm::mix(glm::vec2(m_NowVectors[i]), glm::vec2(m_FirstVectors[i]), dt);
            const glm::vec2 small = isPulled ? Small(row, m_FirstVectors[i]) : glm::vec2(0);
            m_NowVectors[i] = glm::vec3(glm::mix(small, whole, blend), 0);
        }
    }
    if (isPulled)
        dt = 0;
    else if (dt < 1)
        dt += 0.05f;
}

void SlimeGrid::CrushPolygon(float frequency, float phase)
{
    dt = 0;
    for (size_t i = 0; i < m_NowVectors.size(); ++i) {
        glm::vec3& now = m_NowVectors[i];
        // The depth lies between 0 and moveV. Each point is set outwards from its place at rest,
        // so repeated calls don't add up.
        const float angle = std::atan2(now.y, now.x), depth = moveV * (std::sin(phase + frequency * angle) + 1) * 0.5f;
        now = { m_FirstVectors[i].x + depth * std::cos(angle), m_FirstVectors[i].y + depth * std::sin(angle), now.z };
    }
}

void SlimeGrid::ButtonPolygon(float rate)
{
    constexpr float phase = 45; // radians
    dt = 0;
    // CrushPolygon uses this depth too, from now on.
    moveV = rate * 0.5f;
    for (size_t i = 0; i < m_NowVectors.size(); ++i) {
        glm::vec3& now = m_NowVectors[i];
        const float angle = std::atan2(now.y, now.x);
        // Skips the half that faces away from the upper right, whose middle is at 45 degrees.
        if (glm::degrees(angle) < -45 || glm::degrees(angle) > 135)
            continue;
        const float depth = moveV * (std::sin(4 * angle + phase) + 1) * 0.5f;
        now = { m_FirstVectors[i].x + depth * std::cos(angle), m_FirstVectors[i].y + depth * std::sin(angle), now.z };
    }
    // Without a pull, dt is 0 here, so the waves stay as they are and only dt moves on to 0.075.
    SmoothingFilter();
}

}
