#include "data/dots/redtree.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/port.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/records.h"
#include "data/guild/port.h"
#include "data/guild/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/mounts/port.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/shop/rows.h"
#include "data/shop/vipport.h"

#include <fmt/format.h>

namespace RedMessage {

namespace {

constexpr int32_t careers = 4, positions = 6; // positions: places for equipment, and as many for star parts

/// Adds the nodes of the main hero's equipment and costumes, and of each piece of equipment.
void AddRole(Node_Red& root)
{
    Node_Red& role = root.AddNode("role");
    Node_Red& equip = role.AddNode("equip");
    equip.AddNode("mostPower", "Node_EquipCanChangeV2");
    for (int32_t type = 1; type <= positions; ++type)
        equip.AddNode(fmt::format("position_{}", type)).AddNode("canDress", "Node_EquipCanDress", { type });
    role.AddNode("dress").AddNode("unlock", "Node_DressCanUnlock");

    Node_Red& pieces = root.AddNode("equip", "Node_Equip");
    for (const auto& piece : DataPort::equip->GetAllUserEquip())
        SetEquipNode(pieces, piece->id);
}

/// Adds the nodes of all heroes. Only one main hero has nodes, the one in use.
void AddHeroes(Node_Red& root)
{
    Node_Red& heroes = root.AddNode("hero");
    const auto role = DataPort::user->Role();
    for (const auto& hero : DataPort::pet->ListBase.All())
        if (!hero->IsRole() || (role && role->pid == hero->id))
            AddHeroNode(heroes, *hero);
}

void AddMissions(Node_Red& root)
{
    Node_Red& missions = root.AddNode("mission");
    missions.AddNode("missionMain", "Node_MissionMain");
    missions.AddNode("missionDaily", "Node_MissionDaily");
    missions.AddNode("missionAchieve", "Node_MissionAchieve");
}

void AddRides(Node_Red& root)
{
    Node_Red& rides = root.AddNode("ride");
    rides.AddNode("getNew", "Node_RideGetNew");
    for (const auto& row : DataPort::ride->ListBase.All()) {
        Node_Red& ride = rides.AddNode(fmt::format("rid_{}", row->id));
        ride.AddNode("rideUpgrade", "Node_RideCanUpgrade", { row->id });
        ride.AddNode("rideStar", "Node_RideCanUpgStar", { row->id });
    }
}

/// Adds the nodes for recharges, sign-ins, drawing cards, VIP levels and shops.
void AddShop(Node_Red& root)
{
    root.AddNode("firstRecharge").AddNode("getPrize", "Node_FirstRechargeGetPrize");
    Node_Red& month = root.AddNode("monthCard");
    month.AddNode("isCharge", "Node_ChargeIsCost");
    month.AddNode("canGet", "Node_MonthCanGetPrize");
    Node_Red& sign = root.AddNode("sign");
    sign.AddNode("getPrize", "Node_SignGetPrize");
    sign.AddNode("weekday", "Node_SignWeekday");
    Node_Red& card = root.AddNode("card");
    card.AddNode("heroGet", "Node_CardHeroCanGet");
    card.AddNode("equipGet", "Node_CardEquipCanGet");
    Node_Red& vip = root.AddNode("vip");
    const auto levels = static_cast<int32_t>(DataPort::vip->ListBase.All().size());
    for (int32_t lv = 1; lv < levels; ++lv)
        vip.AddNode(fmt::format("v{}", lv), "Node_VipGetAward", { lv });
    vip.AddNode("daily", "Node_VipDaily");
    Node_Red& shop = root.AddNode("shop");
    shop.AddNode("shopCommonRefresh", "Node_ShopCommonRefresh");
    shop.AddNode("shopGuildRefresh", "Node_ShopGuildRefresh");
    shop.AddNode("shopLadderRefresh", "Node_ShopLadderRefresh");
}

void AddStarParts(Node_Red& root)
{
    Node_Red& petStar = root.AddNode("petStar");
    for (int32_t position = 1; position <= positions; ++position)
        petStar.AddNode(fmt::format("position_{}", position)).AddNode("petSet", "Node_PetStarSet", { position });
    for (const auto& part : DataPort::petStar->GetUserAll())
        SetNewPetStarNode(root, *part);
}

/// Adds a node for each chapter up to the highest one, even for chapters without stages in the table.
void AddChapters(Node_Red& copy, const std::string& name, int32_t type)
{
    Node_Red& chapters = copy.AddNode(name);
    int32_t last = 0;
    for (const auto& stage : DataPort::copy->ListBaseCopy.All())
        if (stage->type == type)
            last = std::max(last, stage->part);
    for (int32_t part = 1; part <= last; ++part)
        chapters.AddNode(fmt::format("copy_{}", part)).AddNode("prize", "Node_CopyPrizeGet", { part, type });
}

/// Adds the nodes for the prizes of the side stories ("outcast").
void AddOutcasts(Node_Red& strengthen)
{
    Node_Red& outcast = strengthen.AddNode("outcast", "Node_OutCast");
    std::map<int32_t, int32_t> stages; // the highest stage of each chapter
    for (const auto& row : Rows<Base_copyactivity_outcast>().All())
        stages[row->chapter] = std::max(stages[row->chapter], row->stage);
    for (const auto& [chapter, last] : stages) {
        Node_Red& node = outcast.AddNode(fmt::format("chapter_{}", chapter));
        for (int32_t stage = 1; stage <= last; ++stage)
            node.AddNode(fmt::format("stage_{}", stage)).AddNode("getPrize", "Node_OutCastGetPrize", { chapter, stage });
    }
}

/// Adds the nodes for prizes of the adventure and of the competitions.
void AddFights(Node_Red& root)
{
    Node_Red& copy = root.AddNode("copy"); // the stages of the adventure
    AddChapters(copy, "normal", 1);
    AddChapters(copy, "elite", 2);
    AddChapters(copy, "hard", 3);
    Node_Red& strengthen = root.AddNode("strengthen");
    strengthen.AddNode("rankingCompetition").AddNode("getPrize", "Node_RankingCompetitionGetPrize");
    strengthen.AddNode("ladderCompetition").AddNode("getPrize", "Node_LadderCompetitionPrizeGet");
    AddOutcasts(strengthen);
}

/// Adds the nodes for friends, letters, the guild and chats.
void AddPeople(Node_Red& root)
{
    root.AddNode("social", "Node_Social").AddNode("friend", "Node_SocialAddFriends");
    root.AddNode("mail", "Node_Mail");
    Node_Red& guild = root.AddNode("guild");
    if (DataPort::guild->IsOutGuild() == 0)
        InitGuildNode(guild);
    root.AddNode("chat", "Node_Chat").AddNode("private");
}

void AddActivities(Node_Red& root)
{
    Node_Red& activity = root.AddNode("activity");
    Node_Red& sign = activity.AddNode("signOpen");
    sign.AddNode("getPrize", "Node_Activity_SignOpenGetPrize");
    sign.AddNode("firstLook", "Node_Activity_SignOpenLook");
    Node_Red& rank = activity.AddNode("newRank");
    rank.AddNode("getPrize", "Node_Activity_NewRankGetPrize");
    rank.AddNode("firstLook", "Node_Activity_newRankLook");
    Node_Red& bank = activity.AddNode("bank");
    bank.AddNode("getPrize", "Node_Activity_BankGetPrize");
    bank.AddNode("firstLook", "Node_Activity_BankLook");
    activity.AddNode("puzzle").AddNode("getPrize", "Node_ActivityPuzzleGetPrize");
    root.AddNode("plan", "Node_Plan");
}

/// Adds the nodes of a hero's skills in a career. The first normal skill has none, as it can't be raised.
void AddSkills(Node_Red& skill, const Base_pet& hero, int32_t career)
{
    Node_Red& node = skill.AddNode(fmt::format("career_{}", career));
    const auto normal = static_cast<int32_t>(hero.GetListSkills(career).size());
    for (int32_t i = 1; i < normal; ++i)
        node.AddNode(fmt::format("skill_{}", i)).AddNode("skillUpgrade", "Node_SkillCanUpgrade", { career, i, hero.id });
    // Main heroes have one ultimate skill, that of the weapon.
    const auto ultimate = hero.lead != 0 ? 1 : static_cast<int32_t>(hero.GetListAoyi(career).size());
    for (int32_t i = 0; i < ultimate; ++i)
        node.AddNode(fmt::format("aoyi_{}", i)).AddNode("upgrade", "Node_SkillAoyiCanUpgrade", { career, i, hero.id });
}

}

void InitNode(Node_Red& root)
{
    root.AddNode("actionGet", "Node_ActionGet");
    AddRole(root);
    AddHeroes(root);
    AddMissions(root);
    AddRides(root);
    AddShop(root);
    AddStarParts(root);
    Node_Red& book = root.AddNode("book").AddNode("bookEquip");
    for (const auto& entry : DataPort::equip->user_Equip_Books)
        SetEquipBookNew(book, entry->eid);
    AddFights(root);
    AddPeople(root);
    AddActivities(root);
}

void AddHeroNode(Node_Red& heroes, const Base_pet& hero)
{
    Node_Red& node = heroes.AddNode(fmt::format("p_{}", hero.id));
    if (hero.lead == 0)
        node.AddNode("summon", "Node_HeroSummon", { hero.id });
    Node_Red& property = node.AddNode("property");
    property.AddNode("runeDress", "Node_HeroRuneDress", { hero.id });
    property.AddNode("runeRiseUp", "Node_HeroRuneRiseUp", { hero.id });
    node.AddNode("starUp").AddNode("starUpgrade", "Node_HeroStarUp", { hero.id });
    Node_Red& skill = node.AddNode("skill");
    for (int32_t career = 1; career <= careers; ++career)
        AddSkills(skill, hero, career);
}

void SetEquipNode(Node_Red& pieces, int32_t id)
{
    const std::string name = fmt::format("ue_{}", id);
    Node_Red& piece = pieces.AddNode(name);
    piece.AddNode(name + "_strengthen", "Node_EquipStrengthen", { id });
    piece.AddNode(name + "_evo", "Node_EquipEvo", { id });
    piece.AddNode(name + "_stone").AddNode("slotOpen", "Node_EquipStoneSlotOpen", { id });
}

void SetEquipBookNew(Node_Red& entries, int32_t eid)
{
    const auto row = DataPort::equip->ListBaseEquip.Find(eid);
    if (row && row->IsWeapon())
        entries.AddNode(fmt::format("bookNew_eid_{}", row->same_eid), "Node_BookGetNew", { row->same_eid });
}

void SetNewPetStarNode(Node_Red& root, const User_pet_star_item& part)
{
    const auto row = part.BaseData();
    if (Node_Red* position = row ? root.FindNode(fmt::format("root/petStar/position_{}", row->pos)) : nullptr)
        position->AddNode(fmt::format("ps_{}", part.id)).AddNode("isNew", "Node_PetStarCellGetNew", { part.id });
}

void SetNewMail(Node_Red& mails, int32_t id)
{
    mails.AddNode(fmt::format("m_{}", id)).AddNode("mgetPrize", "Node_MailCanGetPrize", { id });
}

void InitGuildNode(Node_Red& guild)
{
    Node_Red& info = guild.AddNode("info");
    info.AddNode("sign", "Node_GuildSign");
    info.AddNode("signPrize", "Node_GuildSignGetPrize");
    guild.AddNode("member").AddNode("duty", "Node_GuildDuty");
    Node_Red& act = guild.AddNode("act");
    Node_Red& enemy = act.AddNode("enemy", "Node_GuildEnemy");
    act.AddNode("devote", "Node_GuildLookDevote");
    for (const auto& boss : Rows<Base_guild_boss>().All())
        enemy.AddNode(fmt::format("getPrize_{}", boss->id), "Node_GuildEnemyGetPrize", { boss->id });
}

void AddPlanNode(Node_Red& plans, int32_t id)
{
    plans.AddNode(fmt::format("plan_{}", id)).AddNode("once", "Node_PlanBaseOnceCheck", { id });
}

}
