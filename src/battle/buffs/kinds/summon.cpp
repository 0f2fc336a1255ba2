#include "battle/buffs/kinds/kind.h"

#include "battle/fighter/physicsscript.h"
#include "battle/fighter/player.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/netcharacter.h"
#include "battle/net/utility.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/rows.h"
#include "platform/room/rooms.h"

// A buff that creates summoned fighters beside its fighter.

namespace M::Buff {

namespace {

/// Calculates the attributes of a summoned fighter. The parameters replace those of its row in the tables (fix, per) or add to them (add,
/// mul). `per` and `mul` are shares of the summoner's attributes.
Property Attributes(const NumberedBuff& buff, Property row, const Property& summoner)
{
    constexpr std::pair<const char*, float Property::*> all[] = { { "Hp", &Property::hp }, { "Mp", &Property::energy },
        { "AtkP", &Property::pAtk }, { "AtkM", &Property::mAtk }, { "DefP", &Property::pDef }, { "DefM", &Property::mDef },
        { "PenP", &Property::pArP }, { "PenM", &Property::mArP }, { "Crit", &Property::crit }, { "Tenacity", &Property::tenacity } };
    for (const auto& [name, attribute] : all) {
        const auto part = [&](const char* head) { return buff.GetValue<float>(std::string(head) + name); };
        const float own = summoner.*attribute, instead = part("fix") + own * part("per");
        row.*attribute = (instead > 0 ? instead : row.*attribute) + part("add") + own * part("mul");
    }
    return row;
}

/// Creates a summoned fighter. In a room, it is created on all machines.
Ref<Battle::Summoner> Make(
    const Battle::Character& master, const Battle::NetEnemy::Called& who, const glm::vec3& place, const glm::quat& rotation)
{
    if (M_Utility::isNetGame) {
        const Ref<RoomView> view = master.View(); // null for enemies in a room that isn't shared with others
        const Ref<GameObject> made
            = master.world.Get<Rooms>().Make("Summoned", place, rotation, Battle::NetEnemy::Data(who, view ? view->Id() : 0));
        return made ? made->Find<Battle::Summoner>() : nullptr;
    }
    const Ref<GameObject> made = master.world.Create("Summoned");
    made->transform->position = place;
    made->transform->rotation = rotation;
    return made->Add<Battle::Summoner>();
}

/// Returns the camp of a summoned fighter as it is sent to the other machines: that of its master's player, or 255 for none.
uint8_t SideOf(const Battle::Character& master)
{
    using Tag = BaseClass::StageObjectTag;
    constexpr uint8_t nobodys = 255;
    const Tag tag = master.Tag();
    if (tag == Tag::Player || tag == Tag::Friend || tag == Tag::FriendlyObstacles)
        return 0;
    return master.netOwnerID() >= 1 && (tag == Tag::Opponent || tag == Tag::OpponentObstacles) ? 1 : nobodys;
}

/// Creates fighters that help the buff's owner, from the table of enemies (`eid`) or of heroes (`pid`).
void Summon(NumberedBuff& buff)
{
    auto* master = dynamic_cast<Battle::Character*>(buff.owner());
    if (!master || !M_Utility::isNotNetGameOrIsServer() || !Battle::InGameManager::IsValid())
        return; // in a room, only the master creates them, for everybody
    const int32_t lv = buff.Has("lv") ? buff.GetValue<int32_t>("lv") : 1,
                  amount = buff.Has("amount") ? buff.GetValue<int32_t>("amount") : 1;
    const bool isEnemy = buff.Has("eid");
    const int32_t id = buff.GetValue<int32_t>(isEnemy ? "eid" : "pid");
    const Ptr<Base_enemy> enemy = isEnemy ? Rows<Base_enemy>().Find(id) : nullptr;
    const Ptr<Base_pet> hero = isEnemy ? nullptr : Rows<Base_pet>().Find(id);
    if (!enemy && !hero)
        return;
    const Ptr<FightRoleVo> own = master->fightRoleVo();
    const Property attributes
        = Attributes(buff, enemy ? Property(*enemy, lv) : Property(*hero, lv), own && own->property ? *own->property : Property());
    const Ptr<FightRoleVo> data = Battle::GameInfo::GetEnemyFightData(id, lv, /*spawnIndex=*/0, isEnemy ? "enemy" : "Role", &attributes);
    if (!data)
        return;
    glm::vec3 place = master->transform->WorldPosition();
    glm::quat rotation = master->transform->rotation;
    for (int32_t i = 0; i < amount; ++i) {
        const Ref<Battle::Summoner> summoned = Make(*master, { id, lv, isEnemy }, place, rotation);
        if (!summoned || !summoned->Become(*data, isEnemy ? 0 : id))
            return;
        const Ptr<FightRoleVo> copy = data->Clone(/*total=*/true);
        if (buff.Has("lifeTime"))
            copy->SetLifeTime(buff.GetValue<float>("lifeTime"));
        Battle::InGameManager::I()->InitSummoner(*master, *summoned, copy, data->aiData ? data->aiData->name : "");
        Battle::InGameManager::I()->SetSummonPos(*master, *summoned, place, rotation);
        summoned->PhysicsScript()->actorController->SetPosition(place);
        summoned->PhysicsScript()->actorController->SetRotation(rotation);
        if (M_Utility::isNetGame && !summoned->world.Get<Rooms>().IsOffline())
            summoned->RumqRPC_SetNetControl(true);
        if (M_Utility::isNetGame)
            summoned->View()->Call(
                To::All, "SetNetCharacterInfo", place, rotation, summoned->transform->scale, SideOf(*master), /*inputType=*/uint8_t(1));
    }
}

const bool registered = Describe({ { .id = 10044, .enter = Summon } });

}

}
