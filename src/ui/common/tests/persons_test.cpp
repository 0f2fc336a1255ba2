/*
 * Changes the costume, mount and action of one person model and checks each outcome in the text,
 * mount and clip kept by its stage body. Each test gets a fresh person on a fresh layer. Mounts
 * and actions need time to pass before they are checked, while a costume shows in the look at
 * once.
 */
#include "data/dress/port.h"
#include "testing/ports.h"
#include "ui/common/persons/personmodel.h"
#include "ui/common/persons/ridingapetmodel.h"

namespace {

class PersonsTest : public PortsTest {
protected:
    std::string Look() const { return person->object->Find<stage::Body>()->look.text; }
    std::string Mount() const { return person->object->Find<stage::Body>()->mount.text; }

    Ref<GameObject> layer = client.world.Create("layer");
    Ref<PersonModel> person = PersonModel::CreatePersonModel("Male_3", "", layer);
};

}

TEST_F(PersonsTest, CostumesAreTriedOnOneByOne)
{
    const std::string own = Look();
    EXPECT_NE(own.find("#8a3ab8"), own.npos) << "the third phase has a cape of its own";
    person->ChangeDressModel("Hat1,Coat1,,");
    const std::string festive = Look();
    // A single row is tried on over the costume already worn, so the look gains only the wings.
    // Taking off the back piece leaves hat and coat.
    person->SetShowDress(DataPort::dress->ListBaseDress.Find(121));
    EXPECT_EQ(Look(), festive + " wings=#ff9a4c");
    person->SetShowDress(DressTable::Back);
    EXPECT_EQ(Look(), festive);
    person->ChangeDressModel("0");
    EXPECT_EQ(Look(), own);
    EXPECT_FALSE(PersonModel::CreatePersonModel("Nobody", "", layer));
}

TEST_F(PersonsTest, TheLastMountThatWasAskedForCarriesThePerson)
{
    person->ChangeRideModel("Mount1_2");
    // No time passes between the two requests, so the first mount must not appear later.
    person->ChangeRideModel("Mount3");
    client.Pass(0.5);
    EXPECT_TRUE(Mount().starts_with("lion"));
    person->ChangeRideModel("Mount4");
    person->ChangeRideModel("0");
    client.Pass(0.5);
    EXPECT_TRUE(Mount().empty());
    EXPECT_FALSE(person->isUpRide());
    EXPECT_TRUE(layer->FindAll<RidingAPetModel>(Look::Everywhere).empty());
}

TEST_F(PersonsTest, ActionsTellOfTheirEnd)
{
    int32_t ends = 0;
    person->SetAction(PersonModel::C2, false, [&](const Ref<PersonModel>&) { ++ends; }, 2);
    // A reference, so the last check reads the clip as it is then.
    const auto& clip = person->object->Find<stage::Body>()->clip;
    EXPECT_EQ(clip, "shoot");
    client.Pass(0.5);
    EXPECT_EQ(ends, 0);
    client.Pass(1);
    EXPECT_GT(ends, 0);
    EXPECT_EQ(clip, "idle");
}
