#include "features/guild/screens/boss/guildenemy.h"

#include "assets/packs/assetbundletrack.h"
#include "battle/flow/fightentry.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "features/guild/model/guildboss.h"
#include "features/guild/screens/boss/guildenemyranking.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"

DESCRIBE(GuildEnemyBtnCell, content, img_kill, obj_slider, img_lock, img_ZheZhao, obj_select, slider, txt_slider_number, txt_name, portrait,
    redNode)
DESCRIBE(GuildEnemyBest, img_icon, txt_name, txt_guild_name)
DESCRIBE(GuildEnemyFight, best, txt_boss, txt_life, txt_fight_number, btnFight, guildEnemySliderBoxs, awards, _EnemyHeroModel,
    OnClickGoFight, OnClickCallback)
DESCRIBE(GuildEnemyController, obj_enemy, obj_tip, obj_ranking, obj_fight, btn_hero, txt_role, OnClickBtnHero, OnClickRanking,
    OnClickReturnMain, OnClickExplain, CheckDay)

using M::Language;

// ---- The list of bosses ----

void GuildEnemyBtnCell::SetData(const GuildEnemyBtnCellVo& vo)
{
    const bool isDead = vo.bossblood >= 100, isLocked = !vo.isOpen;
    const auto enemy = Rows<Base_enemy>().Find(vo.pid);
    txt_name->text = enemy ? enemy->name : "";
    portrait->src = "icon/head/" + (enemy ? enemy->urlPic : "");
    obj_slider->Shown(vo.bossblood > 0 && !isDead);
    slider->value = vo.bossblood / 100;
    txt_slider_number->text = values::Shown(vo.bossblood) + "%";
    content->grey = isDead;
    img_kill->Shown(isDead);
    img_lock->Shown(isLocked);
    img_ZheZhao->Shown(isLocked);
    obj_select->Shown(!isDead && !isLocked);
    redNode->SetNodeName(fmt::format("root/guild/act/enemy/getPrize_{}", vo.id));
}

void GuildEnemyController::OnStart()
{
    if (const Ref<MainTopBtn> bar = MainTopBtn::instance())
        bar->AddHistory_Back("GuildMember");
    constexpr int32_t rules = 22;
    const auto row = Rows<Base_explain>().First([](const Base_explain& each) { return each.eid == rules; });
    txt_role->text = row ? row->content : "";
}

void GuildEnemyController::OnBeforeShow()
{
    fought_ = GetPinelineData().Record<Base_guild_boss>();
    OnClickReturnMain(); // shows the data that the client has already
    Ask();
    Repeat(1, 1, "CheckDay");
}

/// Loads the data again when a new day begins: at midnight all bosses have their full life again, and the boxes for damage can be earned
/// again.
void GuildEnemyController::CheckDay()
{
    if (day_ == GuildBoss::Today())
        return;
    OnClickReturnMain();
    Ask();
}

/// Requests how much life the bosses have left. If the player comes from a battle, the panel of its boss opens afterwards.
void GuildEnemyController::Ask()
{
    day_ = GuildBoss::Today();
    Request("GuildBoss.config").Send(*this);
    // "idstr" is only used for players without a guild
    Request("Guild.open", { { "idstr", "" } }).Send(*this, [](GuildEnemyController& screen, const json::object& reply) {
        screen.day_ = GuildBoss::Today(); // calculated again, because the reply has corrected the client's copy of the server time
        if (reply.contains("user_guild"))
            screen.ShowChain();
        if (const auto fought = std::exchange(screen.fought_, nullptr))
            screen.OnClickBtnHero(fought->sort);
    });
}

/// Chooses the tab with the activities for the guild's home, which the back button opens before this screen closes.
void GuildEnemyController::OnAfterShow() { DataPort::guild->GuildMemberType = 2; }

/// Shows the row of bosses. Each opens when the one before it is beaten.
void GuildEnemyController::ShowChain()
{
    const auto& chain = GuildBoss::Chain();
    for (size_t i = 0; i < btn_hero.size(); ++i) {
        btn_hero[i]->Shown(i < chain.size());
        if (i < chain.size())
            btn_hero[i]->SetData(
                { chain[i]->id, values::ParseInt(chain[i]->pid), 100 - GuildBoss::LifeLeft(i), chain[i]->sort, GuildBoss::IsOpen(i) });
    }
}

void GuildEnemyController::OnClickBtnHero(int32_t index)
{
    const auto& chain = GuildBoss::Chain();
    if (!DataPort::guild->userGuild || !DataPort::guild->userGuildBoss || index < 0 || size_t(index) >= chain.size())
        return;
    if (!GuildBoss::IsOpen(size_t(index)))
        return TipPort::ViewSys(Language::DebugGet(18412)); // "Defeat the previous boss first."
    Open(obj_fight);
    obj_fight->SetData(chain[size_t(index)]);
}

void GuildEnemyController::OnClickRanking()
{
    Open(obj_ranking);
    obj_ranking->SetData();
}

void GuildEnemyController::OnClickReturnMain()
{
    ShowChain();
    Open(obj_enemy);
}

/// Shows the row of bosses, the panel of one boss, or the ranking, and hides the other two.
void GuildEnemyController::Open(const Ref<Widget>& panel)
{
    obj_enemy->Shown(panel == obj_enemy);
    obj_tip->Shown(panel == obj_enemy);
    obj_fight->Shown(panel == Ref<Widget>(obj_fight));
    obj_ranking->Shown(panel == Ref<Widget>(obj_ranking));
}

void GuildEnemyController::OnClickExplain() { TipPort::ViewExplain(22); }

// ---- One boss ----

void GuildEnemyBest::Show(const Ptr<User_guild_boss>& best)
{
    // the picture of the player's costume, or else of the male or the female main role
    const std::string head = !best ? ""
        : best->dressid != 0       ? std::to_string(best->dressid)
        : best->roleId == 1001     ? "Male"
        : best->roleId == 3000     ? "Girl"
                                   : "";
    img_icon->Shown(!best);
    if (!best)
        img_icon->src = "ui/nothing";
    if (!head.empty())
        AssetBundleTrack::GetSetImageSprite(img_icon, "icon/head", head, [head](const Ref<Image>& image) {
            const bool isThere = bool(LoadManager::GetBundleAsset<Sprite>("icon/head", head));
            if (!isThere)
                spdlog::error("不存在该图片!!!! (this picture doesn't exist)");
            if (image)
                image->Shown(isThere);
        });
    txt_name->text = best ? Escaped(best->name) : Language::DebugGet(18413); // "Nobody yet"
    txt_guild_name->text = best ? "【" + Escaped(best->gname) + "】" : "";
}

void GuildEnemyFight::SetData(Ptr<Base_guild_boss> row)
{
    datavo = std::move(row);
    for (const auto& place : best)
        place->Show(nullptr);
    const auto enemy = Rows<Base_enemy>().Find(values::ParseInt(datavo->pid));
    txt_boss->text = enemy ? enemy->name : "";
    _EnemyHeroModel->Data(enemy);
    awards->setData(datavo->award);
    txt_fight_number->text = Language::DebugGet(18414, { DataPort::guild->userGuildBoss->num }); // "Fights left: {0}"
    ShowBoxes();
    Request("GuildBoss.getBossRank", { { "id", datavo->id } })
        .Send(*this, [id = datavo->id](GuildEnemyFight& panel, const json::object& reply) {
            if (panel.datavo->id == id) // the player may have opened another boss before the reply came
                panel.ShowBest(reply);
        });
}

/// Shows the reward boxes, which open when the guild has done enough damage to the boss.
void GuildEnemyFight::ShowBoxes()
{
    const auto place = size_t(datavo->sort);
    const float damage = 100 - GuildBoss::LifeLeft(place);
    txt_life->text = values::Shown(100 - damage) + "%";
    btnFight->grey = damage >= 100 || DataPort::guild->userGuildBoss->num <= 0;
    const auto needed = values::Split(datavo->blood), prizes = values::Split(datavo->bloodaward, '|');
    const auto flags = values::Split(values::EntryOfAll(DataPort::guild->userGuildBoss->bossaward, place, '|'));
    std::vector<BoxOfBar> boxes;
    for (size_t i = 0; i < std::min(needed.size(), prizes.size()); ++i) {
        using State = BoxOfBar::State;
        const int32_t number = values::ParseInt(needed[i]);
        const bool isClaimed = i < flags.size() && flags[i] == "1";
        const State state = isClaimed ? State::Claimed : damage >= float(number) ? State::Claimable : State::Unfinished;
        boxes.push_back({ .award = prizes[i], .number = number, .state = state, .unit = "%" });
    }
    guildEnemySliderBoxs->SetData(std::move(boxes), values::ToWhole(damage));
}

void GuildEnemyFight::ShowBest(const json::object& reply)
{
    const json::value* list = reply.if_contains("ranklist");
    if (!list || !list->is_array())
        return;
    for (size_t i = 0; i < std::min(list->get_array().size(), best.size()); ++i)
        best[i]->Show(NewRecord<User_guild_boss>(list->get_array()[i]));
}

/// Claims one of the boxes for the damage that the guild has done to this boss.
void GuildEnemyFight::OnClickCallback(int32_t index)
{
    Request("GuildBoss.getBloodAward", { { "index", index }, { "id", datavo->id } })
        .Send(*this, [](GuildEnemyFight& panel, const json::object& reply) {
            TipPort::ShowAwards(reply);
            panel.ShowBoxes();
        });
}

void GuildEnemyFight::OnClickGoFight()
{
    if (GuildBoss::LifeLeft(size_t(datavo->sort)) <= 0)
        return TipPort::ViewSys(Language::DebugGet(18415)); // "It has been beaten already."
    if (DataPort::guild->userGuildBoss->num <= 0)
        return TipPort::ViewSys(Language::DebugGet(13527)); // "No fights left today."
    FightEntry::Open(FormationType::NORMAL, *this, [boss = datavo] { GuildBoss::Fight(boss); });
}
