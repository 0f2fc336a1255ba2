#include "presentation/camera/orbitrig.h"

#include "platform/stage/set.h"
#include "presentation/camera/protectcameraclip.h"
#include "testing/game.h"

using namespace M::Battle::Cameras;

class CameraRig : public GameTest {
protected:
    CameraRig()
    {
        const auto object = world.Create("rig");
        world.Create("camera", object)->Add<stage::Eye>();
        rig = object->Add<OrbitRig>();
        hero = world.Create("hero")->transform;
    }

    static OrbitRig::Override Radius(float radius)
    {
        const auto setting = New<OverrideCameraSettingProperty>();
        setting->overrideRadius = true;
        setting->radius = radius;
        return setting;
    }

    Ref<OrbitRig> rig;
    Ref<Transform> hero;
};

TEST_F(CameraRig, OfSeveralOverridesTheLowestOrderWins)
{
    const float own = rig->originalSetting.radius;
    const OrbitRig::Override zone = Radius(3), character = Radius(5);
    rig->AddOverrideSetting(character, nullptr, 9999);
    rig->AddOverrideSetting(zone, nullptr, 10);
    EXPECT_EQ(rig->userSetting.radius, 3);
    rig->RemoveOverrideSetting(zone);
    EXPECT_EQ(rig->userSetting.radius, 5);
    rig->AddOverrideSetting(Radius(7), nullptr, 9999); // replaces the override of the same order
    rig->RemoveOverrideSetting(character); // was replaced, so this changes nothing
    EXPECT_EQ(rig->userSetting.radius, 7);
    rig->RemoveOverrideSetting(9999);
    EXPECT_EQ(rig->userSetting.radius, own);
}

TEST_F(CameraRig, JumpsToItsTargetAndThenFollowsItSmoothly)
{
    hero->position = { 30, 0, -20 };
    rig->SetTarget(hero, 10000);
    rig->FrameForceToCameraAnchor(true);
    rig->RigLateUpdate(0.02f);
    const auto away = [&] { return glm::distance(rig->transform->WorldPosition(), hero->WorldPosition() + rig->userSetting.offset); };
    const float radius = rig->userSetting.radius;
    EXPECT_NEAR(away(), radius, 0.001f);

    hero->position.x += 4;
    rig->RigLateUpdate(0.02f);
    EXPECT_GT(std::abs(away() - radius), 0.1f);
    for (int i = 0; i < 200; ++i)
        rig->RigLateUpdate(0.02f);
    EXPECT_NEAR(away(), radius, 0.05f);
    EXPECT_FALSE(rig->IsOutOfScreenX(hero->WorldPosition()));
}

TEST_F(CameraRig, KeepsItsDirectionAfterAFilm)
{
    rig->SetTarget(hero, 10000);
    rig->FrameForceToCameraAnchor(true);
    const auto pass = [&] {
        for (int i = 0; i < 60; ++i)
            rig->RigLateUpdate(0.02f);
        return rig->userSetting.cameraEulerAngles.y;
    };
    const float before = pass();
    rig->cinematicSetting = rig->userSetting;
    rig->cinematicSetting.target = world.Create("boss")->transform;
    rig->cinematicSetting.target->position = { 4, 0, -15 };
    rig->cameraType = CameraType::Cinematic;
    pass();
    rig->cameraType = CameraType::User;
    EXPECT_NEAR(pass(), before, 0.01f);
}

TEST_F(CameraRig, StaysBeforeTheWallsThatAreSeen)
{
    const Ref<stage::Set> foundry = world.Create("scene", {}, Born::Inactive)->Add<stage::Set>();
    foundry->scenery = "FoundryDeep"; // a scenery with walls at x = 15 and x = -15
    foundry->object->Add<SeenWalls>();
    foundry->object->Active(true);
    const Ref<ProtectCameraClip> clip = rig->object->Add<ProtectCameraClip>();
    client.Pass(0.1);
    const auto pass = [&](const glm::vec3& wanted) {
        glm::vec3 place;
        for (int i = 0; i < 60; ++i)
            place = clip->DoUpdate({ 12, 1, 0 }, wanted, 1 / 30.f);
        return place;
    };
    EXPECT_LT(pass({ 20, 5, 0 }).x, 15);
    EXPECT_NEAR(pass({ 4, 5, 0 }).x, 4, 0.1f) << "nothing is in its way there";

    // It turns from a fallen hero to the right, from another side if walls would hide the hero there.
    rig->SetTarget(hero, 10000);
    const auto staysOnItsSide = [&](float x, float yaw) {
        hero->position = { x, 0, 0 };
        rig->userSetting.cameraEulerAngles.y = yaw;
        EXPECT_TRUE(rig->LookPastTarget());
        rig->RigLateUpdate(0.02f);
        const float wanted = rig->cinematicSetting.cameraEulerAngles.y;
        EXPECT_TRUE(wanted == yaw || rig->currentSetting.cameraEulerAngles.y == wanted) << "it turns gradually, through walls";
        return wanted == yaw;
    };
    EXPECT_FALSE(staysOnItsSide(-14, 0)) << "it would stand behind the wall";
    EXPECT_TRUE(staysOnItsSide(14, 0));
    EXPECT_FALSE(staysOnItsSide(14, -90)) << "the wall at its back would bring it too close";
    EXPECT_FALSE(staysOnItsSide(11.2f, -90)) << "only a part of the hero would show";
    EXPECT_TRUE(staysOnItsSide(14, 90));
}
