#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/itemdata.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "servers/tests/gametest.h"
#include "testing/ports.h"
#include "ui/common/things/itemcell.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uicontroller.h"

class GemsItemsTest : public PortsTest {
protected:
    static void LoadItems(std::string_view rows) { Load(fmt::format(R"({{ "user_item": {} }})", rows)); }
    static void LoadGems(std::string_view rows) { Load(fmt::format(R"({{ "user_gem": {} }})", rows)); }
    static int64_t Held(std::string_view thing) { return DataPort::item->GetUserHasNum(thing); }
};

struct Heard : Object {
    std::vector<std::string> news;
    void Stack(Ptr<User_item> item) { news.push_back(item ? std::to_string(item->num) : "none"); }
    void Gem(Ptr<User_gem> gem) { news.push_back(gem ? std::to_string(gem->num) : "none"); }
    void Reply(std::vector<int32_t> iids) { news.push_back(fmt::format("[{}]", fmt::join(iids, " "))); }
};

TEST_F(GemsItemsTest, AReplyUpdatesTheStacksAndTellsWhoListens)
{
    struct Case {
        const char *rows, *news;
        int64_t held;
    };
    const Keep<Heard> heard = *new Heard;
    DataPort::item->onValueChanged.Add(*heard, &Heard::Stack);
    DataPort::item->OnItemValueChange.Add(*heard, &Heard::Reply);
    for (const auto& [rows, news, held] : { Case { R"({ "id": 3, "uid": 7, "iid": 1303, "num": 3 })", "none [1303]", 3 },
             { R"([{ "id": 3, "uid": 7, "iid": 1303, "num": 8 }, { "id": 4, "uid": 7, "iid": 99, "num": 8 }])", "8 [1303]", 8 },
             { R"([{ "id": 3, "uid": 7, "iid": 1303, "num": 0 }])", "none [1303]", 0 },
             { R"([{ "id": 3, "uid": 7, "iid": 1303, "num": 0 }])", "none [1303]", 0 }, { "[]", "[]", 0 } }) {
        heard->news.clear();
        LoadItems(rows);
        EXPECT_EQ(values::Join(heard->news, " "), news) << rows;
        EXPECT_EQ(Held("i_1303"), held) << rows;
    }
    EXPECT_FALSE(DataPort::item->GetUserBag(1303));
}

TEST_F(GemsItemsTest, GainsWaitWhileTheMainScreenIsAway)
{
    DataPort::isFirstLogin = true; // the first arrival in town is over
    LoadItems(R"([{ "id": 1, "uid": 7, "iid": 1303, "num": 3 }, { "id": 2, "uid": 7, "iid": 1012, "num": 3 }])");
    LoadItems(R"([{ "id": 1, "uid": 7, "iid": 1303, "num": 8 }])");
    const Keep<Heard> heard = *new Heard;
    DataPort::item->newItems.ListenTo(*heard, [heard](const auto& items, TipType type) {
        for (const auto& item : items)
            heard->news.push_back(fmt::format("{}:{} {}", item->iid, item->num, int32_t(type)));
    });
    DataPort::item->_FightEndCheck();
    EXPECT_EQ(values::Join(heard->news), "1303:3 1,1303:5 1") << "only what can be used is told";
}

TEST_F(GemsItemsTest, EverythingThatCostsNameIsCounted)
{
    Enter("known");
    Load(R"({ "user": { "gold": 5000000000, "food": 70, "strength": 9, "honor": 12 } })");
    LoadItems(R"([{ "id": 1, "uid": 7, "iid": 1001, "num": 2 }])");
    LoadGems(R"([{ "id": 1, "uid": 7, "gid": 40101, "num": 8 }])");
    const auto pet = DataPort::user->Role();
    pet->card = 31;
    for (const auto& [thing, held] :
        std::map<std::string, int64_t> { { "gold:100", 5'000'000'000 }, { "i_1:0", 5'000'000'000 }, { "i_14", 70 }, { "food", 70 },
            { "i_13:5", 9 }, { "honor:1", 12 }, { "i_4:0", 60 }, { "i_1001:9", 2 }, { "i_3000", 0 }, { "pf", 31 }, { "pf_0:1", 31 },
            { "pf_1001:10", 31 }, { "pf_999:10", 0 }, { "g_40101:1", 8 }, { "f_101:1", 20 }, { "nothing:3", 0 }, { "x_3:3", 0 } })
        EXPECT_EQ(Held(thing), held) << thing;
    EXPECT_EQ(DataPort::item->GetUserHasNum(Any(DataPort::item->ListBaseItem.Find(1))), 5'000'000'000);
    EXPECT_EQ(ItemPort::getCoinByID("nothing"), -1);

    EXPECT_TRUE(DataPort::item->GetUserIsHasNum("gold:2000000000,i_1001:2", true));
    EXPECT_FALSE(DataPort::item->GetUserIsHasNum("gold:100,i_1001:3", true));
    EXPECT_TRUE(DataPort::item->GetUserIsHasNum("", true));
}

TEST_F(GemsItemsTest, GemsAreCountedInTheBagAndInEquipment)
{
    const Keep<Heard> heard = *new Heard;
    DataPort::gem->onValueChanged.Add(*heard, &Heard::Gem);
    LoadGems(
        R"([{ "id": 1, "uid": 7, "gid": 40101, "num": 2 }, { "id": 2, "uid": 7, "gid": 40302, "num": 1 }, { "id": 3, "uid": 7, "gid": 7, "num": 1 }])");
    LoadGems(R"({ "id": 1, "uid": 7, "gid": 40101, "num": 5 })");
    LoadGems(R"([{ "id": 2, "uid": 7, "gid": 40302, "num": 0 }, { "id": 4, "uid": 7, "gid": 40108, "num": 0 }])");
    EXPECT_EQ(values::Join(heard->news), "none,none,5,none,none");
    ASSERT_EQ(DataPort::gem->GetAllUserGem().size(), 1u);

    std::vector<Ptr<User_equip>> pieces;
    for (const char* slots : { "40101,1,40101", "0,40101" }) {
        const auto piece = pieces.emplace_back(DataPort::equip->queue.Add(New<User_equip>()));
        piece->gem = slots;
    }
    EXPECT_EQ(DataPort::gem->GetGemAllNumByGid(40101), 8);
    const auto set = Port_gem::GetUserGemByEquips(pieces);
    ASSERT_EQ(set.size(), 1u);
    EXPECT_EQ(set[0]->num, 3);
    EXPECT_EQ(pieces[1]->Gems().at(1)->num, 1) << "the pieces keep their own";

    LoadGems(R"([{ "id": 5, "uid": 7, "gid": 40203, "num": 1 }, { "id": 6, "uid": 7, "gid": 40103, "num": 1 }])");
    std::vector<int32_t> order;
    for (const auto& gem : DataPort::gem->Sorted())
        order.push_back(gem->gid);
    EXPECT_EQ(order, (std::vector { 40103, 40203, 40101 }));
    EXPECT_EQ(DataPort::gem->GetNextOf(40101)->id, 40102);
    EXPECT_FALSE(DataPort::gem->GetNextOf(40108));
}

TEST_F(GemsItemsTest, DisplayDataTellsOfRecordsRowsAndAwards)
{
    Enter("known");
    const auto hero = DataPort::pet->GetUserPetPID(1002);
    struct Case {
        Any thing;
        const char *upTxt, *urlPic, *key;
        int32_t amount, color, star;
        bool clip;
    };
    for (const auto& [thing, upTxt, urlPic, key, amount, color, star, clip] :
        { Case { DataPort::item->GetUserBag(1012), "", "dustore", "i_1012", 300, 1, 0, false },
            { hero, "LV", "Pets/marenhero", "", 1, 3, hero->grow, false },
            { std::string("pf_1002:10"), "", "Pets/marenhero", "", 10, 3, 0, true },
            { std::string("e_30101:1"), "", "Equips/sword", "e_30101", 1, 0, 0, false },
            { std::string("gold:70"), "", "goldcoin", "i_1", 70, 4, 0, false }, { std::string("nothing"), "", "", "", 1, 0, 0, false } }) {
        const auto data = ItemData::CreateItemData(thing);
        EXPECT_TRUE(data->upTxt.starts_with(upTxt)) << data->upTxt;
        EXPECT_EQ(data->urlPic, urlPic);
        EXPECT_EQ(data->key, key);
        EXPECT_EQ(data->amount, amount) << urlPic;
        EXPECT_EQ(data->color, color) << urlPic;
        EXPECT_EQ(data->star, star) << urlPic;
        EXPECT_EQ(data->clip, clip) << urlPic;
    }
    EXPECT_TRUE(ItemData::CreateItemData(hero)->Compare(ItemData::CreateItemData(hero)));
    EXPECT_FALSE(ItemData::CreateItemData("i_1012:1")->Compare(ItemData::CreateItemData("i_1012:1")));
    EXPECT_EQ(ItemData::award2ItemData("i_1012:4")->num, 4);
}

TEST_F(GemsItemsTest, AnItemCellFollowsItsRecord)
{
    Enter("known");
    const auto cell = templates.Make<ItemCell>("ItemCell", *UIController::Canvas()->Find<Widget>());
    const auto amount
        = [&] { return std::string(cell->object->FindAll<CommonCell>().front()->object->transform->Find("txtNum")->Find<Label>()->text); };
    const auto stack = DataPort::item->GetUserBag(1012);
    cell->Data(ItemData::CreateItemData(stack));
    EXPECT_EQ(amount(), "300");
    stack->num = 12;
    cell->UpdateData();
    EXPECT_EQ(amount(), "12");

    cell->Data(ItemData::CreateItemData("pf_1002:10"));
    cell->UpdateData();
    EXPECT_EQ(amount(), "10") << "an award keeps its count";
    EXPECT_TRUE(cell->isClip());

    cell->Data(ItemData::CreateItemData(DataPort::equip->GetUserEquipList(1001).front()));
    EXPECT_TRUE(cell->EquipSign());
    cell->isNeedEquipSign(false);
    EXPECT_FALSE(cell->EquipSign());
    cell->Data(nullptr);
    EXPECT_FALSE(cell->EquipSign());
}

TEST_F(GemsItemsTest, AGemThatTheTablesLackIsNotThere)
{
    const auto piece = New<User_equip>();
    piece->gem = "98765,40101,0";
    EXPECT_EQ(piece->Gems().size(), 1u);
    EXPECT_TRUE(piece->Gems().contains(1));
    EXPECT_GT(piece->GemProperty().pAtk, 0);
}

/// The reply must not list gems that were used up for better ones.
TEST_F(GameServerTest, ComposingAllGemsTellsWhatIsLeftOfThem)
{
    server::Player& anna = Enter("anna");
    anna.Give(fmt::format("g_40101:{}", 26 - anna.Has("g_40101")));
    EXPECT_EQ(Ask("anna", "Gem.Composite", { { "type", 1 } }).at("addWards"), "g_40103:1");
    EXPECT_EQ(anna.Has("g_40101"), 1);
}
