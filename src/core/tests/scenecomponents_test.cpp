#include "core/scene/scenecomponents.h"
#include "core/scene/scenelight.h"
#include "game/debug/walktest.h"
#include "platform/bodies/collider.h"
#include "platform/stage/set.h"
#include "platform/walk/mesh.h"
#include "platform/world.h"

#include <gtest/gtest.h>

using namespace M::Common;

TEST(SceneComponentsTest, ScenesTakeOnlyTheirOwnLightAway)
{
    World world;
    const stage::Lighting& stage = world.Get<stage::Lighting>();
    const SceneLight& light = world.Get<SceneLight>();
    const auto& maps = light.lightmaps;
    const auto open = [&](size_t count) {
        const auto scene = world.Create("scene")->Add<LoadSceneLightMapInfo>();
        scene->addToLightMaps = scene->overrideProbes = scene->overrideRenders = true;
        scene->rendering.fog = true;
        scene->rendering.ambientMode = SceneRendering::Trilight;
        scene->lightProbes = "Pier";
        for (size_t i = 1; i <= count; ++i)
            scene->sceneLightMaps.push_back({ fmt::format("{} of {}", i, count), "" });
        scene->object->Add<stage::Set>();
        const auto wall = scene->object->Add<LightmapInfo>();
        wall->lightmapIndex = int32_t(count) - 1;
        world.Frame(0.1);
        return wall;
    };
    const auto first = open(3), second = open(2);
    EXPECT_EQ(maps.size(), 5u);
    EXPECT_EQ(second->lightmap, maps[4]);
    EXPECT_EQ(first->object->Find<stage::Set>()->light, "3 of 3");
    first->object->Destroy(When::Now);
    EXPECT_EQ(maps.size(), 2u);
    EXPECT_EQ(second->lightmap, maps[1]);
    EXPECT_EQ(stage.probes, "Pier");
    stage::Air air;
    stage.air(air);
    EXPECT_EQ(air.side, light.rendering.ambientEquatorColor);
    EXPECT_EQ(air.fogDensity, light.rendering.fogDensity);
    second->object->Destroy(When::Now);
    EXPECT_TRUE(maps.empty());
    EXPECT_FALSE(light.rendering.fog);
    EXPECT_FALSE(stage.air);
    EXPECT_EQ(stage.probes, "");
}

TEST(SceneComponentsTest, AScenesGroundComesAndGoesWithIt)
{
    World world;
    const walk::Mesh& mesh = world.Get<walk::Mesh>();
    const auto open = [&](float x) {
        const auto scene = world.Create("scene", {}, Born::Inactive);
        scene->transform->position.x = x;
        const auto floor = scene->Add<bodies::Collider>();
        floor->shape = bodies::Shape::Box({ 10, 1, 10 });
        floor->matter = bodies::Matter::FixedSolid;
        scene->Add<NavigationController>()->replaceSceneNavMeshData = true;
        scene->Active(true);
        world.Frame(0.1);
        return scene;
    };
    const auto leads = [&](float x) { return bool(mesh.Find({ x - 3, 0.5f, 0 }, { x + 3, 0.5f, 2 })); };
    const auto here = open(0), there = open(100);
    EXPECT_TRUE(leads(0) && leads(100));
    here->Destroy(When::Now);
    EXPECT_FALSE(leads(0));
    there->Active(false);
    EXPECT_FALSE(leads(100));
    there->Active(true);
    EXPECT_TRUE(leads(100));
}

TEST(SceneComponentsTest, ShadowsGoWithTheirFigures)
{
    World world;
    const auto lod = world.Create("hero")->Add<ProjectorShadowLOD>();
    const auto spot = world.Create("spot")->Add<CustomLayerSet>();
    const auto figure = world.Create("figure")->Add<stage::Body>();
    lod->linkRenders = { figure };
    lod->shadowProjector = spot;
    for (const bool isSeen : { false, true }) {
        figure->object->Active(isSeen);
        world.Frame(0.1);
        EXPECT_EQ(spot->object->Active(), isSeen);
    }
}

TEST(SceneComponentsTest, PeopleRunToPlacesAndRestThere)
{
    World world;
    const auto places = world.Create("places")->Add<Quorl2::Walk::GroundPlaces>();
    world.Create("place", places->object)->transform->position = { 6, 0, 8 };
    const auto ghost = world.Create("ghost")->Add<Quorl2::Walk::Test::GhostRoleCtrl>();
    const auto body = ghost->object->Add<stage::Body>();
    std::set<std::string> clips;
    for (int frame = 0; frame < 105; ++frame) { // 10.5 seconds: at most 8 of rest, and 2 of running
        world.Frame(0.1);
        clips.insert(body->clip);
    }
    EXPECT_EQ(ghost->transform->position, glm::vec3(6, 0, 8));
    EXPECT_EQ(clips, (std::set<std::string> { "idle", "run" }));
}
