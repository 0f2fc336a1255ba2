#include "platform/stage/baked.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <array>
#include <cmath>

using glm::ivec3, glm::vec3;

namespace stage {

namespace {

const vec3 lowest(-30, -2, -30); // corner of the grid; outside it, nothing casts shadows
constexpr float reach = 4; // how far a lamp's light reaches, in sizes of its glow

uint8_t Byte(float share) { return uint8_t(std::clamp(share, 0.f, 1.f) * 255 + .5f); }

/// Returns directions that are spread evenly over the half sphere around +y.
const std::array<vec3, 12>& Ways()
{
    static const auto ways = [] {
        std::array<vec3, 12> made;
        for (size_t i = 0; i < made.size(); ++i) {
            const float up = .15f + .85f * (float(i) + .5f) / float(made.size()), out = std::sqrt(1 - up * up), turn = float(i) * 2.4f;
            made[i] = { std::sin(turn) * out, up, std::cos(turn) * out };
        }
        return made;
    }();
    return ways;
}

}

float Baked::Cubes::Filled(vec3 at) const
{
    const ivec3 cube(glm::floor((at - lowest) / size));
    if (glm::any(glm::lessThan(cube, ivec3(0))) || glm::any(glm::greaterThanEqual(cube, count)))
        return 0;
    return float(filled[size_t((cube.y * count.z + cube.z) * count.x + cube.x)]) / 255;
}

Baked::Baked(const Scenery& scene)
    : cubes_ { Fill(scene, .5f), Fill(scene, 1), Fill(scene, 2) }
    , lamps_(scene.glows)
    , pools_(scene.pools)
    , sunWay_(glm::normalize(scene.air.lightWay))
{
}

/// Computes how much each cube blocks the light. It is full if a wall as large as one of its sides passes through it.
Baked::Cubes Baked::Fill(const Scenery& scene, float size)
{
    const ivec3 count(glm::ceil(vec3(60, 16, 60) / size)); // the grid has this size in metres
    std::vector<float> areas(size_t(count.x) * size_t(count.y) * size_t(count.z));
    const auto add = [&](vec3 at, float area) {
        const ivec3 cube(glm::floor((at - lowest) / size));
        if (glm::all(glm::greaterThanEqual(cube, ivec3(0))) && glm::all(glm::lessThan(cube, count)))
            areas[size_t((cube.y * count.z + cube.z) * count.x + cube.x)] += area;
    };
    for (const Part& part : scene.parts) {
        for (uint32_t i = part.from; i < part.from + part.count && !part.flat; i += 3) {
            const auto at = [&](uint32_t corner) { return scene.mesh.vertices[scene.mesh.indices[i + corner]].at; };
            const vec3 a = at(0), x = at(1) - a, y = at(2) - a;
            const int steps = std::clamp(int(std::max(glm::length(x), glm::length(y)) / size * 1.25f) + 1, 1, 60);
            const float area = glm::length(glm::cross(x, y)) / 2 / float(steps * steps);
            for (int step = 0; step < steps * steps; ++step) {
                const glm::vec2 share = (glm::vec2(step % steps, step / steps) + .5f) / float(steps);
                // points beyond the triangle's third side are mirrored into it
                add(a + (share.x + share.y > 1 ? x * (1 - share.x) + y * (1 - share.y) : x * share.x + y * share.y), area);
            }
        }
    }
    Cubes made { size, count, std::vector<uint8_t>(areas.size()) };
    std::ranges::transform(areas, made.filled.begin(), [&](float area) { return Byte(area / (size * size)); });
    return made;
}

/// Returns the share of the light that isn't blocked on its way, from 0 to 1. The farther away, the larger are the steps and the cubes.
float Baked::Passes(vec3 from, vec3 way, int steps) const
{
    float left = 1, far = .7f; // `far` is in metres
    for (int i = 0; i < steps && left > .05f; ++i) {
        const Cubes& cubes = cubes_[far < 2.2f ? 0 : far < 6 ? 1 : 2];
        left *= 1 - cubes.Filled(from + way * far);
        far += cubes.size;
    }
    return left;
}

/// Returns the lamps whose light reaches a sphere.
std::vector<Glow> Baked::LampsNear(vec3 at, float radius) const
{
    std::vector<Glow> near;
    for (const Glow& lamp : lamps_) {
        if (glm::distance(lamp.at, at) < radius + lamp.size * reach)
            near.push_back(lamp);
    }
    return near;
}

/// Returns the light of lamps on a surface at `at` that faces `normal`.
vec3 Baked::Lamps(vec3 at, vec3 normal, const std::vector<Glow>& lamps) const
{
    vec3 sum(0);
    for (const Glow& lamp : lamps) {
        const vec3 way = lamp.at - at;
        const float far = glm::length(way), most = lamp.size * reach;
        if (far >= most)
            continue;
        const float near = 1 - far / most, faces = far > .01f ? glm::dot(way / far, normal) : 1;
        // limits the brightness close to a lamp, such as on the wall around a window
        const float light = 4 * near * near / (1 + 2 * near * near);
        sum += lamp.color * (light * std::clamp(.3f + .7f * faces, 0.f, 1.f));
    }
    for (const Glow& pool : pools_) { // light on the ground, brighter than in reality
        const vec3 way = (pool.at - at) / pool.size;
        const float near = std::max(0.f, 1 - glm::dot(way, way));
        sum += pool.color * (2.2f * near * near * std::max(0.f, normal.y));
    }
    return sum / (1 + .45f * std::max({ sum.x, sum.y, sum.z })); // keeps places with many lamps from turning white
}

/// Returns the light on a surface: from lamps, from the open sky, and from the sun.
Lit Baked::On(vec3 at, vec3 normal, const std::vector<Glow>& lamps) const
{
    const vec3 from = at + normal * .35f; // in metres; nearer cubes contain the surface itself, which would block its own light
    const vec3 side = glm::normalize(std::abs(normal.y) < .9f ? glm::cross(normal, vec3(0, 1, 0)) : glm::cross(normal, vec3(1, 0, 0)));
    const glm::mat3 turned(side, normal, glm::cross(side, normal));
    float open = 0;
    for (const vec3& way : Ways())
        open += Passes(from, turned * way, /*steps=*/6);
    const float sun = glm::dot(normal, sunWay_) > -.2f ? Passes(from, sunWay_, /*steps=*/14) : 0;
    const vec3 glow = Lamps(at, normal, lamps) / 2.f;
    return { { Byte(glow.x), Byte(glow.y), Byte(glow.z) }, Byte(.25f + .75f * open / float(Ways().size())), Byte(sun) };
}

Lit Baked::On(vec3 at, vec3 normal) const { return On(at, normal, LampsNear(at, 0)); }

/// Returns the light for figures at a point of a grid. It is computed at the first call for that point.
const Lit& Baked::Probe(ivec3 place) const
{
    // the key has ten bits for each coordinate
    const auto [found, isNew] = probes_.try_emplace(uint32_t((place.x & 1023) | (place.y & 1023) << 10 | (place.z & 1023) << 20));
    if (isNew) {
        found->second = On(vec3(place) + vec3(0, .9f, 0), { 0, 1, 0 }); // at the height of a chest
        for (uint8_t& lamp : found->second.lamps)
            lamp /= 2; // weaker on figures, so that faces keep their colours
    }
    return found->second;
}

Lit Baked::Around(vec3 at) const
{
    const glm::vec2 corner = glm::floor(glm::vec2(at.x, at.z)), share = glm::vec2(at.x, at.z) - corner;
    std::array<float, 5> sum {};
    for (int i = 0; i < 4; ++i) {
        const int x = i & 1, z = i >> 1;
        const Lit& each = Probe({ int(corner.x) + x, int(std::round(at.y)), int(corner.y) + z });
        const float part = (x ? share.x : 1 - share.x) * (z ? share.y : 1 - share.y);
        const std::array<uint8_t, 5> values { each.lamps[0], each.lamps[1], each.lamps[2], each.open, each.sun };
        for (size_t k = 0; k < sum.size(); ++k)
            sum[k] += part * float(values[k]) / 255;
    }
    return { { Byte(sum[0]), Byte(sum[1]), Byte(sum[2]) }, Byte(sum[3]), Byte(sum[4]) };
}

std::vector<Lit> Baked::On(const Mesh& mesh) const
{
    std::vector<Lit> lit;
    lit.reserve(mesh.vertices.size());
    constexpr size_t run = 256; // neighbouring vertices are near each other, so the lamps in reach are found once for each run of vertices
    for (size_t first = 0; first < mesh.vertices.size(); first += run) {
        const size_t end = std::min(first + run, mesh.vertices.size());
        vec3 low(1e9f), high(-1e9f);
        for (size_t i = first; i < end; ++i) {
            low = glm::min(low, mesh.vertices[i].at);
            high = glm::max(high, mesh.vertices[i].at);
        }
        const auto lamps = LampsNear((low + high) / 2.f, glm::distance(low, high) / 2);
        for (size_t i = first; i < end; ++i) {
            const Vertex& corner = mesh.vertices[i];
            const vec3 normal(corner.normal[0], corner.normal[1], corner.normal[2]);
            lit.push_back(On(corner.at, glm::normalize(normal + vec3(0, .001f, 0)), lamps));
        }
    }
    return lit;
}

}
