/*
 * Feeds server replies into a test client and checks which red dots light up, both in the tree of
 * nodes below "root" and in the list of news that is looked up by key. The fixture fixes the
 * clock, enters the game and initialises both ports before a test begins. Tests then mostly change
 * records with Load and ask for the colour of a path at once. Where a test writes to a record
 * directly, it calls UpdateAll itself, because no reply starts the checks there. The last two
 * tests look for nodes and keys that have no check.
 */
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/dots/redtree.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/records.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "testing/ports.h"
#include "ui/common/widgets/reddot.h"

using namespace RedMessage;

namespace {

constexpr int32_t day = 86400;

/// A player who has played for weeks and has just arrived in town.
class RedDotsTest : public PortsTest {
protected:
    // The clock is set first, so that entering the game and building the tree already see this
    // day. The number is a multiple of 86400 (20834 days), as a day has to start at midnight.
    RedDotsTest()
    {
        Today(1'800'057'600);
        Enter("known");
        DataPort::redMessage->init();
        DataPort::redV2->Init();
    }

    /// Sets the server's clock to noon of this day.
    static void Today(int32_t dayZero)
    {
        // Both values must change together: times of day are counted from dayZero, while the clock
        // itself stands 43200 seconds later.
        Singleton::Instance()->dayZero = dayZero;
        Now(dayZero + day / 2);
    }
    static bool IsRed(std::string_view path) { return DataPort::redV2->GetRed(path); }
};

// Builds a letter as the server sends it. It expires at 2,000,000,000, which is later than the
// tests' clock of about 1,800,100,800, so expiry doesn't affect the dot.
json::object Letter(int32_t id, int32_t status, const char* prizes)
{
    json::object letter { { "id", id }, { "mid", 0 }, { "uid", 7 }, { "title", "Hello" }, { "content", "" }, { "prizes", prizes },
        { "status", status }, { "expirationTime", 2'000'000'000 } };
    for (const char* sender : { "sid", "sname", "savatar", "scareer" })
        letter[sender] = "";
    return letter;
}

}

TEST_F(RedDotsTest, ADotFollowsWhatRepliesBring)
{
    const auto dot = world.Create("Dot")->Add<RedNodeController>();
    dot->SetNodeName("root/mail");
    // The four letters share the id 1, so each reply changes the same letter. An unread one
    // (status 0) is red even without prizes. A letter with status 1 is red only while it has
    // prizes, and with status 2 the prizes no longer count.
    for (const auto& [letter, isRed] : { std::pair(Letter(1, 0, ""), true), std::pair(Letter(1, 1, ""), false),
             std::pair(Letter(1, 1, "gold:5"), true), std::pair(Letter(1, 2, "gold:5"), false) }) {
        Load(json::object { { "mailInfo", { { "list", json::array { letter } } } } });
        // The tree is right as soon as the reply is loaded, without a call of UpdateAll. The
        // widget is checked only after some time has passed, since it follows the tree in its own
        // update.
        EXPECT_EQ(IsRed("root/mail"), isRed) << json::serialize(letter);
        client.Pass(0.1);
        EXPECT_EQ(dot->IsRed(), isRed) << json::serialize(letter);
    }
}

/// A change of any type of record must update the red dots that depend on it, such as a side story that of the missions.
TEST_F(RedDotsTest, ADotFollowsRecordsOfAllKinds)
{
    // Only status 2 is red. Going from 1 over 2 to 3 shows that the dot both appears and goes out
    // again.
    for (const auto& [status, isRed] : { std::pair(1, false), std::pair(2, true), std::pair(3, false) }) {
        Load(json::object { { "user_mission_drama",
            json::array { { { "id", 1 }, { "uid", 7 }, { "mid", 1 }, { "type", 0 }, { "progress", 0 }, { "status", status },
                { "prizes", false }, { "num", 1 }, { "isShow", true }, { "ET", 0 } } } } });
        EXPECT_EQ(IsRed("root/mission/missionMain"), isRed) << status;
    }
}

TEST_F(RedDotsTest, ALockedFunctionHidesItsNews)
{
    Load(json::object { { "mailInfo", { { "list", json::array { Letter(1, 0, "") } } } } });
    EXPECT_TRUE(IsRed("root/mail/m_1/mgetPrize"));
    Load(R"({ "openfunc": { "291": 0 } })");
    // The dots are checked again explicitly here, so the test says nothing about whether the reply
    // with the locked function would do so by itself.
    DataPort::redV2->UpdateAll();
    // The letter is still unread, so only the lock can have turned off both the leaf and the node
    // above it.
    EXPECT_FALSE(IsRed("root/mail"));
    EXPECT_FALSE(IsRed("root/mail/m_1/mgetPrize"));
}

TEST_F(RedDotsTest, PathsNameNodesFromTheRoot)
{
    Node_Red root("root");
    Node_Red& role = root.AddNode("role");
    Node_Red& equip = role.AddNode("equip");
    // Adding a name that exists returns the node that is there, so callers may add a node without
    // looking for it first.
    EXPECT_EQ(&role.AddNode("equip"), &equip);
    // Paths are absolute, whichever node is asked: equip finds "root" and its own parent too.
    // "root/equip" is null because equip lies below role, and a slash at the end matches nothing.
    for (const auto& [path, node] : std::initializer_list<std::pair<const char*, Node_Red*>> { { "root", &root }, { "other", nullptr },
             { "root/", nullptr }, { "root/role", &role }, { "root/role/equip", &equip }, { "root/equip", nullptr } }) {
        EXPECT_EQ(root.FindNode(path), node) << path;
        EXPECT_EQ(equip.FindNode(path), node) << path;
    }
    EXPECT_EQ(equip.GetTotalName(), "root/role/equip");
    // Removing a path without a node changes nothing and returns false. The next call removes the
    // real node, after which role has no children.
    EXPECT_FALSE(root.RemoveNode("root/equip"));
    EXPECT_TRUE(root.RemoveNode("root/role/equip"));
    EXPECT_EQ(role.GetCount(), 0);
}

TEST_F(RedDotsTest, WhatWasLookedAtIsNewsAgainTomorrow)
{
    const int32_t today = Singleton::Instance()->dayZero;
    EXPECT_TRUE(IsDueToday("planLook")); // true on the first day
    LookedToday("planLook");
    EXPECT_FALSE(IsDueToday("planLook"));
    Today(today + day);
    EXPECT_TRUE(IsDueToday("planLook"));
    // Unlike planLook, which was due before the test first looked, a key without a stored entry
    // isn't due.
    EXPECT_FALSE(IsDueToday("neverWritten"));
}

TEST_F(RedDotsTest, GoodsThatCameWhileTheGameWasClosedAreNews)
{
    constexpr auto shop = TypeShopRefresh::ShopCommon;
    Load(R"({ "shop_SilverRefresh": ["09:00", "18:00"], "shop_LadderRefresh": [], "shop_GuildRefresh": [] })");
    const int32_t today = Singleton::Instance()->dayZero;
    // The shop was last checked at 12:00, so the goods of 09:00 are old. At 17:59:59 nothing has
    // come since then; at 18:00:00 the second delivery counts, so the time of a delivery itself is
    // included.
    for (const auto& [now, isNew] : { std::pair(today + 18 * 3600 - 1, false), std::pair(today + 18 * 3600, true) }) {
        // Clears the result of the previous pass, so that CheckShops alone decides whether the
        // goods are new.
        DataPort::redV2->SetShopRefreshData(shop, 0);
        RedMessageDataManager::Save2Local("shopChecked", std::to_string(today + day / 2));
        Now(now);
        DataPort::redV2->CheckShops();
        EXPECT_EQ(DataPort::redV2->GetShopRefreshData(shop), isNew) << now - today;
        EXPECT_EQ(IsRed("root/shop"), isNew);
    }
    // Marking the goods as seen must put out the dot directly, without another call of CheckShops.
    DataPort::redV2->SetShopRefreshData(shop, 0);
    EXPECT_FALSE(IsRed("root/shop"));
}

TEST_F(RedDotsTest, KeysAreSummedUpAndGoOutWithAClick)
{
    Port_RedMessage& dots = *DataPort::redMessage;
    const auto button = world.Create("Button")->Add<Widget>();
    const auto dot = button->AddChild<RedNode>();
    dot->noteName = "actSeven";
    dot->clickAfterUpdate = true;
    client.Pass(0.1);
    dots.UpdateMessageByName("all");
    EXPECT_TRUE(dot->IsRed()); // this red dot appears once a day until it is clicked
    // The click goes to the button, not to the dot, which is its child. With clickAfterUpdate set,
    // this is enough to put the dot out.
    button->click();
    EXPECT_FALSE(dot->IsRed());

    // The server's list of red dots says that there is a friend request.
    Load(R"({ "user": { "reds": "0,0,0,0,0,0,1" } })");
    // The seventh entry, index 6 counted from 0, is RedType::FriendApply. The key "social" has to
    // be red as well, because it sums up its parts.
    EXPECT_TRUE(dots.IsRed("social/friend"));
    EXPECT_TRUE(dots.NewsOf("social")->isRed);
    EXPECT_EQ(dots.NewsOf("role/equip"), nullptr); // this key has no red dots
    Load(R"({ "user": { "reds": "" } })");
    EXPECT_TRUE(dots.IsRed("social/friend")); // removing the entry from the list starts no check
    dots.UpdateMessageByName("social/friend");
    EXPECT_FALSE(dots.IsRed("social/friend"));
}

TEST_F(RedDotsTest, AnUnlockedSkillOfTheMainRoleIsNewUntilItWasClicked)
{
    const auto role = DataPort::user->Role();
    // The reply is compared with the record, so the old skills must be in place before the call.
    // The entry 1:1 goes from 0 to 1 and becomes new, while 2:1 was 1 already. Both numbers of an
    // entry return as the last two arguments of OnClickRoleSkill.
    role->skillNormal = "1:1,0#|2:1,1#";
    DataPort::redV2->CheckUserPetData(*role, { { "skillnormal", "1:1,1#|2:1,1#" } });
    EXPECT_FALSE(DataPort::redV2->OnClickRoleSkill(0, 2, 1)) << "it was there before";
    EXPECT_TRUE(DataPort::redV2->OnClickRoleSkill(0, 1, 1));
    EXPECT_FALSE(DataPort::redV2->OnClickRoleSkill(0, 1, 1));
}

TEST_F(RedDotsTest, AClaimedVipAwardIsNoNews)
{
    // The level must be set before the records are loaded, because loading them starts the check.
    // With level 2, v3 stays dark whatever the list says.
    DataPort::user->data->vip = 2;
    for (const auto& [claimed, first, second] : { std::tuple("0,0", true, true), std::tuple("1,0", false, true),
             std::tuple("1,1", false, false), std::tuple("0", false, false) }) { // the last list has too few entries for the level
        Load(json::object { { "user_vip", { { "id", 1 }, { "uid", 7 }, { "isGet", claimed }, { "dailyGet", false } } } });
        EXPECT_EQ(IsRed("root/vip/v1"), first) << claimed;
        EXPECT_EQ(IsRed("root/vip/v2"), second) << claimed;
        EXPECT_FALSE(IsRed("root/vip/v3")) << claimed;
    }
}

TEST_F(RedDotsTest, OnlyWhatLiesInTheBagIsBetterThanWhatIsWorn)
{
    const auto& pieces = DataPort::equip->GetAllUserEquip();
    const int32_t role = DataPort::user->data->roleId, another = role + 1;
    const auto& rows = DataPort::equip->ListBaseEquip.All();
    constexpr int32_t weapon = 1, shield = 2;
    for (const int32_t type : { weapon, shield }) {
        // Returns a predicate for pieces of this type at a position: the role's id for a worn
        // piece, 0 for one in the bag. The predicate copies its values, as it outlives this call.
        const auto isThere = [&](int32_t position) {
            return [=](const auto& piece) { return piece->position == position && piece->BaseEquip()->type == type; };
        };
        // The results are used without a check, so the player must have both a worn and a spare
        // piece of each type.
        const auto worn = *std::ranges::find_if(pieces, isThere(role)), spare = *std::ranges::find_if(pieces, isThere(0));
        const auto fits
            = [type, career = worn->BaseEquip()->career](const auto& row) { return row->type == type && row->career == career; };
        // Rows that don't fit count as -1 here and as 99 below, so they lose against fitting rows
        // as long as real qualities lie between these numbers.
        const auto best = std::ranges::max(rows, {}, [&](const auto& row) { return fits(row) ? row->quality : -1; });
        const auto worst = std::ranges::min(rows, {}, [&](const auto& row) { return fits(row) ? row->quality : 99; });
        // Apart from the row, both pieces get the same level, rank and empty gems, so only the
        // quality makes the spare one better.
        for (const auto& [piece, row] : { std::pair(worn, worst), std::pair(spare, best) })
            piece->Update({ { "id", piece->id }, { "uid", piece->uid }, { "eid", row->id }, { "lv", 1 }, { "energy", 0 }, { "rank", 0 },
                { "position", piece->position }, { "gem", "0,0,0" }, { "exp", 0 } });
        // The bag comes first and the other hero second. The strong weapon thus stays with that
        // hero and can't light the dot during the shield's turn.
        for (const auto& [wearer, isRed] : { std::pair(0, true), std::pair(another, false) }) {
            spare->position = wearer;
            DataPort::redV2->UpdateAll();
            EXPECT_EQ(IsRed("root/role/equip/mostPower"), isRed) << type << " " << wearer;
        }
    }
}

TEST_F(RedDotsTest, APartIsNewsForItsOwnPlaceAlone)
{
    const auto& parts = DataPort::petStar->GetUserAll();
    // The pos of a part tells who wears it, with 0 for nobody, while the pos of its base data is
    // the place from 1 to 6 where it fits. A spare part for place 3 may light position_3 only.
    const auto spare = *std::ranges::find_if(parts, [](const auto& part) { return part->pos == 0; });
    for (const auto& part : parts)
        part->pos = part == spare ? 0 : 99; // all other parts are worn by heroes
    DataPort::redV2->UpdateAll();
    for (int32_t place = 1; place <= 6; ++place)
        EXPECT_EQ(IsRed(fmt::format("root/petStar/position_{}/petSet", place)), place == spare->BaseData()->pos) << place;
}

/// The login adds most nodes; here are those that come later.
TEST_F(RedDotsTest, EveryNodeHasACheck)
{
    Node_Red root("root");
    InitGuildNode(root);
    SetNewMail(root, 1);
    AddPlanNode(root, 1);
    DataPort::redV2->SaveChatPrivateData("9", /*isRead=*/false);
    EXPECT_TRUE(IsRed("root/chat/private/uid_9"));
    // The node is removed first, so that finding it below proves that OnAddNewPlan created it.
    DataPort::redV2->RemoveRedNode("root/seven");
    const auto sevenDays = New<Base_plan>();
    sevenDays->type = 16;
    DataPort::activity->OnAddNewPlan(sevenDays);
    EXPECT_TRUE(DataPort::redV2->GetNodeRedFromRoot("root/seven/getPrize"));
    // The text after the expectation is evaluated only if it fails, so begin() isn't read from an
    // empty set.
    EXPECT_EQ(KindsWithoutCheck().size(), 0u) << *KindsWithoutCheck().begin();
}

// Needs no player and thus no fixture. The result is a text, which is empty if no key lacks a
// check.
TEST(RedDotChecks, EveryKeyHasOne) { EXPECT_EQ(KeysWithoutCheck(), ""); }
