#include "platform/stage/baked.h"

#include <gtest/gtest.h>

#include <glm/gtc/matrix_transform.hpp>

#include <map>

using namespace stage;
using glm::vec3;

/// The sun is on the left and in front. The wall runs from left to right.
TEST(SceneryTest, WallsAndLampsLightWhatStandsBeside)
{
    const auto lines = text::ReadLines("scenery Yard\n  Ground 0 0 r=20\n  Wall -8 0 8 0 h=5\n  Lamp 12 12\n", "test");
    const Scenery yard = MakeScenery(SceneryPlan(lines.at(0)));
    const Baked light(yard);
    const vec3 up(0, 1, 0);
    const Lit open = light.On({ -14, 0, 14 }, up), front = light.On({ 0, 0, 1 }, up), behind = light.On({ 0, 0, -1.5f }, up);
    const Lit lamp = light.On({ 12, 0, 12 }, up);
    EXPECT_GT(open.open, front.open + 20);
    EXPECT_GT(front.sun, behind.sun + 100);
    EXPECT_GT(lamp.lamps[0], open.lamps[0] + 30);
    EXPECT_GT(lamp.lamps[0], lamp.lamps[2]); // a lamp's light is more red than blue
    EXPECT_GT(light.Around({ 12, 0, 12 }).lamps[0], light.Around({ 0, 0, 1 }).lamps[0]);
    EXPECT_EQ(light.On(yard.mesh).size(), yard.mesh.vertices.size());
}

/// In a closed mesh, each edge belongs to two triangles. This must still be so after refining, and no edge may be long.
TEST(SceneryTest, RefinedMeshesHaveNoGaps)
{
    Mesh mesh;
    Modeller(mesh).Place(glm::rotate(glm::mat4(1), .3f, { 0, 1, 0 })).Box({ 0, 0, 0 }, { 6, 1.5f, .3f });
    Refine(mesh, 0, [](vec3 a, vec3 b) { return glm::distance(a, b) > 1; });
    const auto place = [&](uint32_t corner) {
        const glm::ivec3 at(glm::round(mesh.vertices[corner].at * 1000.f));
        return std::array { at.x, at.y, at.z };
    };
    std::map<std::pair<std::array<int, 3>, std::array<int, 3>>, int> edges;
    for (size_t i = 0; i < mesh.indices.size(); ++i) {
        const uint32_t a = mesh.indices[i], b = mesh.indices[i % 3 == 2 ? i - 2 : i + 1];
        EXPECT_LE(glm::distance(mesh.vertices[a].at, mesh.vertices[b].at), 1.001f);
        if (place(a) != place(b))
            ++edges[std::minmax(place(a), place(b))];
    }
    for (const auto& [edge, count] : edges)
        EXPECT_EQ(count, 2);
}
