#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "features/equipment/model/equipmasters.h"
#include "game/uiviewname.h"
#include "testing/ports.h"
#include "ui/framework/main/maincontroller.h"

namespace {

class EquipMastersTest : public PortsTest {
protected:
    /// Returns six worn pieces. The first ones have these levels, the others level 60; the rank of each is a tenth of its level.
    static EquipMasterState::Equips Worn(std::vector<int32_t> levels)
    {
        levels.resize(6, 60);
        EquipMasterState::Equips pieces;
        for (const int32_t lv : levels) {
            const int32_t id = 900 + int32_t(pieces.size());
            Load({ { "user_equip",
                { { "id", id }, { "uid", 7 }, { "eid", 30106 }, { "lv", lv }, { "energy", 0 }, { "rank", lv / 10 }, { "position", 1001 },
                    { "gem", "1,0,0" }, { "exp", 0 } } } });
            pieces.push_back(DataPort::equip->GeUserEquipByID(id));
        }
        return pieces;
    }
};

}

TEST_F(EquipMastersTest, TheWeakestPieceSetsTheTier)
{
    const auto state = EquipMasterState::Of(Worn({ 25, 31, 41 }), EquipMasterType::Strengthen);
    EXPECT_EQ(state.current, 2);
    EXPECT_EQ(state.needed, 30);
    EXPECT_EQ(state.range, GameConfig::EQUIP_MASTER_STRENGTHEN_RANGE) << "the role looks as the server counts";
    EXPECT_EQ(state.Look(1), 1);
    EXPECT_EQ(state.Look(2), 2) << "the role looks better from here on";
    EXPECT_TRUE(EquipMasterState::Of(Worn({ 9, 31 }), EquipMasterType::Strengthen).isBelowFirst);
    EXPECT_TRUE(EquipMasterState::Of({}, EquipMasterType::Strengthen).isBelowFirst);
    EXPECT_TRUE(EquipMasterState::Of({ Worn({}).front() }, EquipMasterType::Strengthen).isBelowFirst) << "five are missing";
    EXPECT_FALSE(EquipMasterState::Of(Worn({ 59, 60 }), EquipMasterType::Strengthen).isComplete);
    EXPECT_TRUE(EquipMasterState::Of(Worn({ 60, 60 }), EquipMasterType::Strengthen).isComplete);
    const auto ranks = EquipMasterState::Of(Worn({ 31, 35, 50 }), EquipMasterType::Refine);
    EXPECT_EQ(ranks.current, 3);
    EXPECT_EQ(ranks.next, 4);
}

TEST_F(EquipMastersTest, AStrongerPieceIsComparedWithWhatItWas)
{
    const auto before = New<User_equip>(*Worn({ 5 }).front());
    const auto after = Worn({ 7 }).front();
    const std::map<std::string, Any> change { { "user_equip_pre", before }, { "user_equip", after },
        { "json", json::object { { "crit", 3 } } } };
    MainController::OpenUI(UIViewName::EQUIP_UPGRADE_LV_SUCCEED, { .data = New<std::map<std::string, Any>>(change) });
    client.Pass(1);
    EXPECT_EQ(client.ui->TextOf("txtLv"), "Level 5");
    EXPECT_EQ(client.ui->TextOf("lvAfter"), "7");
    EXPECT_EQ(client.ui->TextOf("txtCritNumCoin"), "Lucky strike: 3\n");
}
