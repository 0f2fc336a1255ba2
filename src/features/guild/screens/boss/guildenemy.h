#pragma once

#include "data/base/fwdrows.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class GuildEnemyRanking;
class HeroModelEnemy;
class RedNodeController;
class SliderBoxsController;
struct User_guild_boss;

/// The state of a boss, as its button shows it.
struct GuildEnemyBtnCellVo {
    int32_t id = 0, pid = 0;
    float bossblood = 0; // the damage that the guild has done, in percent
    int32_t sort = 0;
    bool isOpen = false; // whether the boss can be attacked, because the one before it is dead
};

/// The button that opens one of the bosses.
class GuildEnemyBtnCell : public Box {
public:
    void SetData(const GuildEnemyBtnCellVo& vo);

private:
    Ref<Widget> content, img_kill, obj_slider, img_lock, img_ZheZhao, obj_select;
    Ref<Bar> slider;
    Ref<Label> txt_slider_number, txt_name;
    Ref<Image> portrait;
    Ref<RedNodeController> redNode;
};

/// One of the three places for the players with the most damage to a boss, or an empty place.
class GuildEnemyBest : public Column {
public:
    /// Shows a player, or an empty place if `best` is null.
    void Show(const Ptr<User_guild_boss>& best);

private:
    Ref<Image> img_icon;
    Ref<Label> txt_name, txt_guild_name;
};

/// The panel of a boss: its prizes, the boxes for damage, the three best players, and the button that starts the fight.
class GuildEnemyFight : public Row {
public:
    /// Shows a boss with its prizes, its life and the boxes for damage, and requests the three players with the most damage.
    void SetData(Ptr<Base_guild_boss> row);
    void OnClickGoFight();

private:
    void ShowBoxes();
    void ShowBest(const json::object& reply);
    void OnClickCallback(int32_t index);

    std::vector<Ref<GuildEnemyBest>> best;
    Ref<Label> txt_boss, txt_life, txt_fight_number;
    Ref<Button> btnFight;
    Ref<SliderBoxsController> guildEnemySliderBoxs;
    Ref<CellItemList> awards;
    Ref<HeroModelEnemy> _EnemyHeroModel;
    Ptr<Base_guild_boss> datavo;
};

/// The guild's bosses, which open one after the other. After a battle the screen opens with the panel of that boss.
class GuildEnemyController : public UIViewController<> {
public:
    /// Opens the panel of a boss, if the one before it is beaten.
    void OnClickBtnHero(int32_t index);
    void OnClickRanking();
    /// Goes back to the row of bosses.
    void OnClickReturnMain();

private:
    void OnStart() override;
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnClickExplain();
    void ShowChain();
    void Ask();
    void CheckDay();
    void Open(const Ref<Widget>& panel);

    int32_t day_ = 0; // the day of the last request, to notice midnight
    Ptr<Base_guild_boss> fought_; // the boss of the last battle, whose panel opens after the reply; null otherwise
    Ref<Widget> obj_enemy, obj_tip;
    Ref<GuildEnemyRanking> obj_ranking;
    Ref<GuildEnemyFight> obj_fight;
    std::vector<Ref<GuildEnemyBtnCell>> btn_hero;
    Ref<Label> txt_role;
};
