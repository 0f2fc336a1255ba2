#include "assets/loading/loadprogressui.h"
#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/richtext.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/widgets/guildicon.h"

// Loading screens of battles in rooms. They show the players and the progress of each.

namespace M::Battle::Load {

namespace {

using Members = std::vector<Ptr<room::Player>>;

/// Returns the loading progress that the player's machine has sent, from 0 to 1.
float Loaded(const Ptr<room::Player>& player)
{
    const float told = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERLOADPROGRESS, 0.f);
    return told > 0 ? std::min(told, 1.f) : 0; // also 0 for an invalid number
}

std::string Percent(float share) { return fmt::format("{:.0f}%", share * 100); }

std::string NameOf(const Ptr<room::Player>& player)
{
    return Escaped(M_Utility::GetNetPlayerProperties<std::string>(player, ConstUtility::NETPLAYERNAME));
}

/// Updates the progress at each player's place. Places are found by the player's number, as others may have left.
template <class Place>
void ShowProgressOf(const Members& camp, const std::vector<Ref<Place>>& places)
{
    for (const Ref<Place>& place : places)
        for (const Ptr<room::Player>& player : camp)
            if (player->number == place->number)
                place->ShowProgress(player);
}

/// Returns the player's first hero, or null.
Ptr<User_pet> LeaderOf(const Ptr<room::Player>& player)
{
    const auto team = GameInfo::netUserPet.find(player->number);
    return team == GameInfo::netUserPet.end() || team->second.empty() ? nullptr : team->second.front();
}

}

/// Sends this player's loading progress to the others. For robots it simulates a progress that is a little ahead.
class RoomProgressUI : public LoadProgressUI {
public:
    void SetCurrentProgress(float progress) override
    {
        if (!world.Get<Rooms>().IsInRoom()
            || progress == sentProgress_
            // always sends the end of loading, even if the progress has changed by less than a hundredth
            || (progress < 1 && std::abs(progress - sentProgress_) < 0.005f))
            return;
        sentProgress_ = progress;
        M_Utility::SetNetPlayerProperties({ { ConstUtility::NETPLAYERLOADPROGRESS, progress } });
    }

protected:
    /// Called once, when the screen appears. `own` are the members of the player's camp.
    virtual void Set(const Members& /*own*/, const Members& /*others*/) { }
    virtual void ShowProgress(const Members& own, const Members& others) = 0;

private:
    void OnEnable() override
    {
        LoadProgressUI::OnEnable();
        sentProgress_ = -1;
        for (const Ptr<room::Player>& robot : Robots())
            M_Utility::SetNetPlayerProperties(
                robot, { { ConstUtility::NETPLAYERLOADPROGRESS, 0.f }, { ConstUtility::NETPLAYERISINITREADY, false } });
        Set(Camp(/*isOwn=*/true), Camp(/*isOwn=*/false));
    }

    // Lets the robots' progress follow that of the player, and shows the progress of everybody.
    void OnAfterFrame() override
    {
        const float goal = Loaded(world.Get<Rooms>().Me()) + 0.1f;
        for (const Ptr<room::Player>& robot : Robots()) {
            const float now = Loaded(robot), pace = 0.9f + 0.1f * float(robot->number % 4);
            const float next = std::min(1.f, std::max(now, std::lerp(now, goal, std::min(1.f, world.clock.Delta() * pace))));
            M_Utility::SetNetPlayerProperties(
                robot, { { ConstUtility::NETPLAYERLOADPROGRESS, next }, { ConstUtility::NETPLAYERISINITREADY, next >= 1 } });
        }
        ShowProgress(Camp(/*isOwn=*/true), Camp(/*isOwn=*/false));
    }

    Members Robots() const
    {
        Members robots;
        if (world.Get<Rooms>().IsOffline())
            std::ranges::copy_if(world.Get<Rooms>().Members(), std::back_inserter(robots), [](const auto& each) { return !each->isMe; });
        return robots;
    }

    Members Camp(bool isOwn) const
    {
        const auto campOf = [](const auto& player) { return M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERCAMP, 0); };
        const int32_t own = campOf(world.Get<Rooms>().Me());
        Members camp;
        for (const Ptr<room::Player>& player : world.Get<Rooms>().Members()) {
            if (player->user != room::BattleServerUser && (campOf(player) == own) == isOwn)
                camp.push_back(player);
        }
        return camp;
    }

    float sentProgress_ = -1;
};

/// The loading screen of a duel between two players with several heroes each.
class LoadProgressUI_PVPV2 : public RoomProgressUI {
public:
    std::vector<Ref<HeroPetCard>> heroPetCards_L, heroPetCards_R;
    Ref<Label> txt_name_L, txt_name_R, LprogressText, RprogressText;
    Ref<Bar> LprogressSlider, RprogressSlider;

private:
    void Set(const Members& own, const Members& others) override
    {
        Fill(own, *txt_name_L, heroPetCards_L);
        Fill(others, *txt_name_R, heroPetCards_R);
    }

    static void Fill(const Members& camp, Label& name, const std::vector<Ref<HeroPetCard>>& cards)
    {
        name.text = camp.empty() ? "" : NameOf(camp.front());
        const FightStartTypeVo::Heroes heroes = camp.empty() ? FightStartTypeVo::Heroes() : GameInfo::netUserPet[camp.front()->number];
        for (size_t i = 0; i < cards.size(); ++i) {
            const Ptr<User_pet> hero = i < heroes.size() ? heroes[i] : nullptr;
            cards[i]->Shown(hero != nullptr);
            cards[i]->hasRunes = false;
            if (hero)
                cards[i]->Show(hero->BasePet(), hero);
        }
    }

    void ShowProgress(const Members& own, const Members& others) override
    {
        const auto show = [](const Members& camp, Bar& bar, Label& text) {
            bar.value = camp.empty() ? 0 : Loaded(camp.back());
            text.text = Percent(bar.value);
        };
        show(own, *LprogressSlider, *LprogressText);
        show(others, *RprogressSlider, *RprogressText);
    }
};

/// The row of a player on a loading screen: face, name, level and progress.
class LoadInfo : public Row {
public:
    void Set(const Ptr<room::Player>& player)
    {
        number = player->number;
        const Ptr<User_pet> hero = LeaderOf(player);
        const auto known = [&player](const char* key) { return M_Utility::GetNetPlayerProperties<std::string>(player, key); };
        const std::string face = known(ConstUtility::NETPLAYERICON), level = known(ConstUtility::NETPLAYERLV);
        Icon->src = "icon/head/" + (face.empty() && hero ? hero->CurDressIcon() : face);
        PlayerName->text = NameOf(player);
        PlayerLv->text = M::Language::DebugGet(44) + (hero ? std::to_string(hero->lv) : Escaped(level)); // "Lv. "
    }

    void ShowProgress(const Ptr<room::Player>& player)
    {
        progressSlider->value = Loaded(player);
        progressText->text = M::Language::DebugGet(22013) + Percent(progressSlider->value); // "Loading "
    }

    int32_t number = 0; // number of the player in the room
    Ref<Image> Icon;
    Ref<Label> PlayerName, PlayerLv, progressText;
    Ref<Bar> progressSlider;
};

/// Shows all players of the own camp.
class LoadProgressUI_PVE : public RoomProgressUI {
public:
    using Places = std::vector<Ref<LoadInfo>>;
    Places _PveInfo;

protected:
    void Set(const Members& own, const Members&) override { Fill(own, _PveInfo); }
    void ShowProgress(const Members& own, const Members&) override { ShowProgressOf(own, _PveInfo); }

    static void Fill(const Members& camp, const Places& places)
    {
        for (size_t i = 0; i < places.size(); ++i) {
            places[i]->Shown(i < camp.size());
            if (i < camp.size())
                places[i]->Set(camp[i]);
        }
    }
};

/// A player of a team, shown as the first of its heroes.
class LoadFighter : public Column {
public:
    void Set(const Ptr<room::Player>& player)
    {
        number = player->number;
        if (const Ptr<User_pet> hero = LeaderOf(player))
            _heroModel->Data(hero);
        PlayerName->text = NameOf(player);
        PlayerLv->text
            = M::Language::DebugGet(44) + Escaped(M_Utility::GetNetPlayerProperties<std::string>(player, ConstUtility::NETPLAYERLV));
    }

    void ShowProgress(const Ptr<room::Player>& player)
    {
        progressSlider->value = Loaded(player);
        progressText->text = Percent(progressSlider->value);
    }

    int32_t number = 0; // number of the player in the room
    Ref<HeroModel> _heroModel;
    Ref<Label> PlayerName, PlayerLv, progressText;
    Ref<Bar> progressSlider;
};

/// A position in a camp. Shows the player whose property NETPLAYERPOSITION equals `station`.
class LoadStation : public Row {
public:
    void Show(const Members& camp)
    {
        const auto found = std::ranges::find_if(camp, [this](const Ptr<room::Player>& player) {
            return M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERPOSITION, 0) == station;
        });
        Shown(found != camp.end());
        if (found == camp.end())
            return;
        if (!std::exchange(isSetInfo, true))
            Set(*found);
        progressSlider->value = Loaded(*found);
        progressText->text = Percent(progressSlider->value);
    }

    int32_t station = 0;
    Ref<Image> icon;
    Ref<Label> petName, userName, progressText;
    Ref<Bar> progressSlider;

private:
    void Set(const Ptr<room::Player>& player)
    {
        const auto first = [&player](const char* key) {
            const auto all = M_Utility::GetNetPlayerProperties<std::vector<std::string>>(player, key);
            return all.empty() ? std::string() : all.front();
        };
        const Ptr<User_pet> leader = LeaderOf(player);
        // if possible the hero's real row, as the player's properties may be false
        const Ptr<Base_pet> row = leader ? leader->BasePet() : nullptr;
        const std::string hero = row ? row->name : first(ConstUtility::NETPLAYERHERONAME);
        petName->text = hero.empty() ? "???" : Escaped(hero);
        icon->src = "icon/head/" + (row ? row->urlSwf : first(ConstUtility::NETPLAYERPLAYERS));
        userName->text = NameOf(player);
    }

    bool isSetInfo = false;
};

/// Shows the heroes of a team beside each other; in battles between players, two camps with each player at the own position.
class LoadProgressUI_PVP : public RoomProgressUI {
public:
    std::vector<Ref<LoadFighter>> _PveInfo;
    std::vector<Ref<LoadStation>> leftInfo, rightInfo;
    Ref<Widget> con, versus;

private:
    void Set(const Members& own, const Members&) override
    {
        isTeam_ = NetInGameManager::Kind().IsTogether();
        con->Shown(isTeam_);
        versus->Shown(!isTeam_);
        for (size_t i = 0; i < _PveInfo.size(); ++i) {
            _PveInfo[i]->Shown(i < own.size());
            if (isTeam_ && i < own.size())
                _PveInfo[i]->Set(own[i]);
        }
    }

    void ShowProgress(const Members& own, const Members& others) override
    {
        if (isTeam_)
            ShowProgressOf(own, _PveInfo);
        for (const Ref<LoadStation>& place : isTeam_ ? std::vector<Ref<LoadStation>>() : leftInfo)
            place->Show(own);
        for (const Ref<LoadStation>& place : isTeam_ ? std::vector<Ref<LoadStation>>() : rightInfo)
            place->Show(others);
    }

    bool isTeam_ = false;
};

/// The loading screen of a battle between two guilds. The own camp is on the left.
class LoadProgressUI_GuildFightMatch : public LoadProgressUI_PVE {
public:
    Places _RightPveInfo;
    Ref<Label> _LguildName, _RguildName;
    Ref<Guild_IconCell> _LguildCoin, _RguildCoin;

private:
    void Set(const Members& own, const Members& others) override
    {
        Fill(own, _PveInfo);
        Fill(others, _RightPveInfo);
        ShowGuild(own, *_LguildName, *_LguildCoin);
        ShowGuild(others, *_RguildName, *_RguildCoin);
    }

    void ShowProgress(const Members& own, const Members& others) override
    {
        ShowProgressOf(own, _PveInfo);
        ShowProgressOf(others, _RightPveInfo);
    }

    /// Shows name and emblem of the first player's guild, if there is one.
    static void ShowGuild(const Members& camp, Label& name, Guild_IconCell& emblem)
    {
        const std::string banner
            = camp.empty() ? "" : M_Utility::GetNetPlayerProperties<std::string>(camp.front(), ConstUtility::NETPLAYERGUILDINFO);
        const std::vector<std::string> parts = ::values::SplitAll(banner);
        const bool isWhole = parts.size() == 4; // the name, and three numbers for the emblem
        name.text = isWhole ? Escaped(parts[0]) : "";
        emblem.Shown(isWhole);
        if (isWhole)
            emblem.setData(std::atoi(parts[1].c_str()), std::atoi(parts[2].c_str()), std::atoi(parts[3].c_str()));
    }
};

}

DESCRIBE(M::Battle::Load::LoadProgressUI_PVPV2, heroPetCards_L, heroPetCards_R, txt_name_L, txt_name_R, LprogressText, RprogressText,
    LprogressSlider, RprogressSlider)
DESCRIBE(M::Battle::Load::LoadInfo, Icon, PlayerName, PlayerLv, progressText, progressSlider)
DESCRIBE(M::Battle::Load::LoadProgressUI_PVE, _PveInfo)
DESCRIBE(M::Battle::Load::LoadFighter, _heroModel, PlayerName, PlayerLv, progressText, progressSlider)
DESCRIBE(M::Battle::Load::LoadStation, station, icon, petName, userName, progressText, progressSlider)
DESCRIBE(M::Battle::Load::LoadProgressUI_PVP, _PveInfo, leftInfo, rightInfo, con, versus)
DESCRIBE(M::Battle::Load::LoadProgressUI_GuildFightMatch, _RightPveInfo, _LguildName, _RguildName, _LguildCoin, _RguildCoin)
