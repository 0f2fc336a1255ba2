#include "core/scene/extensions.h"
#include "core/scene/layermask.h"
#include "core/scene/scenodeextensions.h"
#include "core/util.h"
#include "game/func.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "ui/common/widgets/uislidercontroller.h"

TEST_F(GameTest, ATouchPassesWhatIsIgnored)
{
    if (!templates.Has("TestStick"))
        templates.LoadText(
            "test stick", R"xml(<Box name="TestStick" at="fill" frame="film"><Button at="top left" w="100" h="100" text="hit"/></Box>)xml");
    const auto stick = templates.Make("TestStick", *client.ui);
    client.Pass(0.1);
    const auto button = stick->FindAll<Button>().front()->object;
    using M::Common::Util::IsOverDownUI;
    EXPECT_TRUE(IsOverDownUI({ 50, 50 }, *button));
    EXPECT_FALSE(IsOverDownUI({ 500, 50 }, *button));
    EXPECT_TRUE(IsOverDownUI({ 50, 50 }, { button })); // ignores the button, but the stick behind it would be hit
    EXPECT_FALSE(IsOverDownUI({ 50, 50 }, { stick, nullptr, stick }));
    EXPECT_TRUE(IsOverDownUI({ 50, 50 }, std::vector<Ref<GameObject>>())); // elements are ignored only during the call

    const auto place = TransformExtensions::TransformToCanvasLocalPosition(*button, *stick);
    const glm::vec2 middle = stick->Find<Widget>()->OnScreen().Middle();
    EXPECT_EQ(middle + place, glm::vec2(50, 50));
    stick->Find<Widget>()->shift = { 30, 0 }; // the button moves with its parent, so its place relative to it stays
    EXPECT_EQ(TransformExtensions::TransformToCanvasLocalPosition(*button, *stick), place);
}

TEST_F(GameTest, PartsOfScreensAreMovedTurnedAndHiddenByName)
{
    const auto place = client.world.Create("place"), hero = client.world.Create("hero", place);
    place->transform->rotation = glm::angleAxis(glm::radians(30.f), glm::vec3(0, 1, 0));
    TransformExtensions::SetEulerAnglesY(*hero, 350);
    TransformExtensions::AddLocalEulerAnglesZ(*hero, 20);
    TransformExtensions::AddPositionY(*hero, 2);
    EXPECT_NEAR(TransformExtensions::EulerAngles(*hero).y, 350, 0.01f);
    EXPECT_NEAR(TransformExtensions::LocalEulerAngles(*hero).y, 320, 0.01f);
    EXPECT_NEAR(TransformExtensions::EulerAngles(*hero).z, 20, 0.01f);
    EXPECT_EQ(hero->transform->WorldPosition(), glm::vec3(0, 2, 0));

    const auto bar = client.ui->AddChild<UISliderController>();
    TransformExtensions::SetSize(*bar->object, 50, 10);
    TransformExtensions::AddLocalPositionX(*bar->object, 7);
    client.Pass(0.1);
    EXPECT_EQ(bar->OnScreen().w, 50);
    TransformExtensions::AddWdith(*bar->object, -80);
    client.Pass(0.1);
    EXPECT_EQ(bar->OnScreen().w, 0); // a negative width counts as 0, not as "fits the content"
    const auto list = client.ui->AddChild<Box>();
    TransformExtensions::SetTop(*list->object, 82);
    client.Pass(0.1);
    EXPECT_EQ(list->OnScreen().y, 82);
    EXPECT_EQ(list->OnScreen().h, client.ui->OnScreen().h - 82);
    TransformExtensions::SetBottom(*list->object, 60);
    TransformExtensions::SetLeft(*list->object, 40);
    client.Pass(0.1);
    EXPECT_EQ(list->OnScreen().y, 82);
    EXPECT_EQ(list->OnScreen().h, client.ui->OnScreen().h - 82 - 60);
    TransformExtensions::SetRight(*list->object, 30);
    client.Pass(0.1);
    EXPECT_EQ(list->OnScreen().x, 40);
    EXPECT_EQ(list->OnScreen().w, client.ui->OnScreen().w - 40 - 30);
    ScenodeExtensions::visableScale(*bar->object, false);
    EXPECT_EQ(bar->scale.x, 0);
    EXPECT_FALSE(ScenodeExtensions::GetVisableScale(*bar->object));
    EXPECT_TRUE(ScenodeExtensions::GetActive(*bar->object));

    Func::SetScenodeLayer(*place, LayerMask::NameToLayer("TopFX"));
    EXPECT_EQ(hero->layer, 12);
    EXPECT_THROW(KilnpartExtensions::SetLayerRecursively(*place, "Cellar"), std::out_of_range);
    EXPECT_EQ(LayerMaskExtensions::GetGetMaskNames().size(), 20u);
    EXPECT_EQ(LayerMaskExtensions::GetGetMaskNames()[15], " ");
}

TEST_F(GameTest, APartThatWasGreyedByItselfIsRestoredWithAll)
{
    const auto window = client.ui->AddChild<Box>();
    const auto button = window->AddChild<Button>();
    Func::SetGrey(button->object, true);
    Func::SetGrey(window->object, true);
    Func::SetGrey(window->object, false);
    EXPECT_FALSE(window->grey || button->grey);
}
