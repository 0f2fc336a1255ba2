/*
 * Loads an artifact and a wish through server replies, then checks how active slots add to its
 * fight power and how a wish passes from running to ended to collected.
 */
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "testing/ports.h"

TEST_F(PortsTest, ArtifactsGainWithTheirSlotsAndWishesEnd)
{
    Port_Artifact& port = *DataPort::artifact;
    const auto load = [](const char* slots, int32_t lv = 1) {
        Load(fmt::format(
            R"({{ "user_artifact": {{ "id": 1, "uid": 7, "aid": 1, "lv": {}, "spec": "{}", "soul": 0, "slv": 0, "luck": 0 }} }})", lv,
            slots));
    };
    // Equal values in all three slots make the two powers below comparable.
    for (const int32_t slot : { 11, 12, 13 }) // the slots in the sample tables add no attributes
        port.SelectFirstBase(slot)->spec_role = R"({"hp":100})";
    load("2,2,0,0,0,0");
    const float two = port.GetArtifactPropertyAll(port.queue.All(), true)[0].FightPower();
    load("2,2,2,0,0,0");
    const float three = port.GetArtifactPropertyAll(port.queue.All(), true)[0].FightPower();
    // Without a bonus, three equal slots give at most 1.5 times the power of two, so only a bonus
    // can exceed this.
    EXPECT_GT(three, two * 1.5f) << "three slots give 10 % on top";
    EXPECT_FALSE(port.IsArtifactDiskRed(1));
    EXPECT_EQ(port.GetActivityNum(1), 3);

    Load(fmt::format(R"({{ "user_artifact_wish_log": [{{ "id": 1, "uid": 7, "aid": 1, "endTime": {}, "isGet": 0 }}] }})", 1'800'000'010));
    EXPECT_TRUE(port.GetUserArtifactWishOnWishing(-1));
    EXPECT_FALSE(port.GetUserArtifactWishOnWished(-1));
    // One second after endTime, the same log entry counts as ended.
    Now(1'800'000'011);
    EXPECT_TRUE(port.GetUserArtifactWishOnWished(-1));
    // A collected wish leaves the list, though this reply names it by aid alone.
    Load(R"({ "user_artifact_wish_log": { "aid": 1, "isGet": 1 } })");
    EXPECT_TRUE(port.listUserArtifactWishLog.empty());
}
