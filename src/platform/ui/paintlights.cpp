#include "platform/ui/canvas.h"
#include "platform/ui/painter.h"

#include <SDL.h>
#include <glm/glm.hpp>

#include <algorithm>
#include <cmath>

namespace theme {

/// A list of triangles. Each point has a colour of its own.
struct Painter::Mesh {
    struct Point {
        glm::vec2 at;
        Color color;
        glm::vec2 on { 0 }; // position in the texture
    };

    int Add(glm::vec2 at, const Color& color, glm::vec2 on = glm::vec2(0))
    {
        points.push_back({ at, color, on });
        return int(points.size()) - 1;
    }
    void Triangle(int a, int b, int c) { triangles.insert(triangles.end(), { a, b, c }); }

    std::vector<Point> points;
    std::vector<int> triangles;
};

namespace {

/// Returns a colour whose opacity is multiplied by `alpha`.
Color Dimmed(Color color, float alpha)
{
    color.a *= alpha;
    return color;
}

glm::vec2 Toward(float degrees)
{
    const float angle = glm::radians(degrees);
    return { std::cos(angle), std::sin(angle) };
}

/// Returns the brightness at a distance from the centre, where 1 is the border.
float Fading(float distance) { return std::pow(std::max(0.f, 1 - distance), 2.f); }
/// Returns the brightness at a distance from the centre, where 1 is the border. The bright middle is broader than that of `Fading`.
float Spreading(float distance) { return std::pow(std::max(0.f, 1 - distance * distance), 2.f); }

/// Returns how bright a particle's picture is at this distance from its middle.
float SparkAt(Light kind, float x, float y)
{
    const float distance = std::hypot(x, y);
    switch (kind) {
    case Light::Dot: return std::min(1.f, Fading(distance) * 1.3f + Fading(distance * 2.2f));
    case Light::Glint: {
        const auto arm = [](float along, float across) { return std::exp(-std::abs(across) * 26) * Fading(std::abs(along)); };
        return std::min(1.f, 1.6f * (arm(x, y) + arm(y, x)) + .8f * Fading(distance * 1.8f));
    }
    case Light::Ring: return 0; // rings become large, so they are drawn as triangles and not as a picture
    case Light::Paper: return std::clamp((.62f - std::max(std::abs(x), std::abs(y) * 1.7f)) * 16, 0.f, 1.f);
    }
    return 0;
}

}

Canvas PaintSpark(Light kind, int size)
{
    Canvas canvas(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            canvas.Over(
                x, y, { 1, 1, 1, 1 }, SparkAt(kind, (float(x) + .5f) / float(size) * 2 - 1, (float(y) + .5f) / float(size) * 2 - 1));
    return canvas;
}

/// Draws triangles. Unless `covers` is set, their light is added to what is behind them.
void Painter::Add(const Mesh& mesh, SDL_Texture* texture, bool covers) const
{
    if (!renderer_)
        return; // listeners are only told about texts, pictures and frames
    const Place& place = places_.back();
    std::vector<SDL_Vertex> vertices;
    vertices.reserve(mesh.points.size());
    for (const Mesh::Point& point : mesh.points) {
        const auto part = [](float v) { return uint8_t(std::clamp(v, 0.f, 1.f) * 255 + .5f); };
        const glm::vec2 at = place.On(point.at);
        Color color = point.color;
        if (place.grey)
            color.r = color.g = color.b = (color.r * .3f + color.g * .59f + color.b * .11f) * .8f;
        vertices.push_back(
            { { at.x, at.y }, { part(color.r), part(color.g), part(color.b), part(color.a * place.alpha) }, { point.on.x, point.on.y } });
    }
    const SDL_BlendMode blend = covers ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_ADD;
    if (texture) {
        SDL_SetTextureBlendMode(texture, blend);
        Sample(texture, SDL_ScaleModeLinear);
    }
    SDL_SetRenderDrawBlendMode(renderer_, blend);
    SDL_RenderGeometry(renderer_, texture, vertices.data(), int(vertices.size()), mesh.triangles.data(), int(mesh.triangles.size()));
}

/// Draws the parts of a picture that the triangles of `cutting_` cover.
void Painter::PutCut(const Picture& picture, glm::vec2 at)
{
    const glm::vec2 size = glm::vec2(picture.width, picture.height) / zoom_;
    Mesh mesh;
    const std::vector<glm::vec2>&points = cutting_->points, &moved = cutting_->moved.empty() ? points : cutting_->moved;
    for (size_t i = 0; i < points.size(); ++i)
        mesh.Add(moved.at(i), { 1, 1, 1, 1 }, glm::clamp((points[i] - at) / size, 0.f, 1.f));
    mesh.triangles = cutting_->triangles;
    const bool grey = std::exchange(places_.back().grey, false); // switched off, because the cached picture is already grey
    Add(mesh, picture.texture, /*covers=*/true);
    places_.back().grey = grey;
}

void Painter::DrawGlow(glm::vec2 middle, glm::vec2 radius, const Color& color)
{
    constexpr int around = 36, rings = 8;
    Mesh mesh;
    mesh.Add(middle, color);
    for (int ring = 1; ring <= rings; ++ring) {
        const float share = float(ring) / rings;
        for (int i = 0; i < around; ++i)
            mesh.Add(middle + Toward(360.f / around * float(i)) * radius * share, Dimmed(color, Spreading(share)));
    }
    for (int ring = 0; ring < rings; ++ring)
        for (int i = 0; i < around; ++i) {
            const int next = (i + 1) % around, outer = 1 + ring * around, inner = outer - around;
            mesh.Triangle(ring == 0 ? 0 : inner + i, outer + i, outer + next);
            if (ring > 0)
                mesh.Triangle(inner + i, outer + next, inner + next);
        }
    Add(mesh, nullptr);
}

void Painter::DrawRays(glm::vec2 middle, float radius, int count, float turn, const Color& color)
{
    constexpr float width = 0.4f; // share of the angle between two beams that a beam covers
    Mesh mesh;
    for (int i = 0; i < count; ++i) {
        const float room = 360.f / float(count), angle = turn + room * float(i), length = radius * (i % 2 ? .72f : 1);
        for (const float share : { 0.f, .07f, .2f, .4f, .7f, 1.f }) {
            const glm::vec2 way = Toward(angle) * length * share;
            const float half = std::tan(glm::radians(room * width)) * length * share;
            const glm::vec2 side = Toward(angle + 90) * half;
            const int left = mesh.Add(middle + way - side, Dimmed(color, 0));
            mesh.Add(middle + way, Dimmed(color, std::pow(1 - share, 1.2f)));
            mesh.Add(middle + way + side, Dimmed(color, 0));
            if (share == 0)
                continue;
            const int core = left + 1, right = left + 2, before = core - 3;
            mesh.Triangle(before, core, left); // the triangles are symmetrical; otherwise the beam would look twisted
            mesh.Triangle(before, left, left - 3);
            mesh.Triangle(before, core, right);
            mesh.Triangle(before, right, right - 3);
        }
    }
    Add(mesh, nullptr);
}

void Painter::DrawShine(const layout::Rect& box, float share, const Color& color)
{
    const float light = .7f * std::sin(share * 3.14159f); // fades in at one side of the box and out at the other
    const float slant = box.h * .5f, half = std::max(24.f, box.h * .5f);
    const float at = box.x - half - slant + (box.w + 2 * half + slant) * share;
    Mesh mesh;
    for (int i = 0; i < 3; ++i) {
        const float x = at + half * float(i - 1);
        mesh.Add({ x + slant, box.y }, Dimmed(color, i == 1 ? light : 0));
        mesh.Add({ x, box.y + box.h }, Dimmed(color, i == 1 ? light : 0));
    }
    for (int i = 0; i < 4; ++i)
        mesh.Triangle(i, i + 1, i + 2);
    Add(mesh, nullptr);
}

/// Draws rings of light as triangles.
void Painter::DrawRings(const std::vector<Spark>& rings)
{
    constexpr int around = 48;
    // brightness at some shares of the radius
    constexpr std::pair<float, float> lights[] { { .6f, 0 }, { .8f, .3f }, { .88f, 1 }, { .93f, .3f }, { 1, 0 } };
    Mesh mesh;
    for (const Spark& ring : rings)
        for (const auto& [share, light] : lights) {
            const int first = int(mesh.points.size());
            for (int i = 0; i < around; ++i)
                mesh.Add(ring.at + Toward(360.f / around * float(i)) * ring.size * .5f * share, Dimmed(ring.color, light));
            for (int i = 0; share > lights[0].first && i < around; ++i) {
                const int next = (i + 1) % around, inner = first - around;
                mesh.Triangle(inner + i, first + i, first + next);
                mesh.Triangle(inner + i, first + next, inner + next);
            }
        }
    Add(mesh, nullptr);
}

void Painter::DrawSparks(Light kind, const std::vector<Spark>& sparks)
{
    if (sparks.empty())
        return;
    if (kind == Light::Ring)
        return DrawRings(sparks);
    Mesh mesh;
    mesh.points.reserve(sparks.size() * 4);
    for (const Spark& spark : sparks) {
        const glm::vec2 x = Toward(spark.turn) * spark.size * .5f, y(-x.y, x.x);
        const int first = mesh.Add(spark.at - x - y, spark.color, { 0, 0 });
        mesh.Add(spark.at + x - y, spark.color, { 1, 0 });
        mesh.Add(spark.at + x + y, spark.color, { 1, 1 });
        mesh.Add(spark.at - x + y, spark.color, { 0, 1 });
        mesh.Triangle(first, first + 1, first + 2);
        mesh.Triangle(first, first + 2, first + 3);
    }
    Add(mesh, PictureOf(kind), /*covers=*/kind == Light::Paper);
}

}
