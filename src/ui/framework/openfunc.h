#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

#include <functional>

struct Base_openFunc;
struct Base_exercise;
struct User;
struct User_mission;

/// The functions of the game that open one after the other. Table base_openfunc refers to them by these numbers.
enum BtnFuncCellType : int32_t {
    d点金手 = 101, // buy gold
    c充值 = 121, // recharge
    z主角 = 131, // main role
    z主角装备 = 141, // main role equipment
    z主角技能 = 151, // main role skills
    z主角时装 = 161, // main role costumes
    z锻造 = 171, // forging
    z装备强化 = 181, // equipment strengthening
    z装备进化 = 191, // equipment evolution
    r任务 = 201, // missions
    r日常任务 = 211, // daily missions
    c成就任务 = 212, // achievements
    z坐骑 = 221, // mounts
    j将星 = 231, // hero stars
    g公会 = 241, // guild
    g公会聊天 = 251, // guild chat
    g公会商店 = 261, // guild shop
    g公会个人研究 = 271, // guild personal research
    h好友 = 281, // friends
    y邮件 = 291, // mail
    p排行榜 = 301, // rankings
    t图鉴 = 311, // hand book
    t图鉴武器图鉴 = 321, // weapon hand book
    t图鉴将星图鉴 = 331, // hero hand book
    l聊天 = 341, // chat
    l聊天世界频道 = 351, // world chat channel
    p跑马灯 = 361, // scrolling notice
    z召唤 = 371, // summon
    c抽装备 = 381, // equipment draw
    c抽将星 = 391, // hero draw
    x新服 = 401, // new-server event
    s首充 = 411, // first recharge
    y运营计划 = 421, // operation plans
    s商店 = 431, // shop
    j竞技商店 = 441, // arena shop
    c闯关 = 451, // stages
    z自动战斗 = 452, // auto battle
    j精英副本 = 461, // elite dungeons
    l历练 = 471, // trials
    l历练竞技场 = 481, // trials: arena
    l历练天梯赛 = 491, // trials: ladder
    l历练名将录 = 511, // trials: famous heroes
    l历练世界首领 = 521, // trials: world boss
    l历练荣耀战殿 = 551, // trials: hall of glory
    h活动公告 = 561, // activity notice
    h活动总按钮 = 571, // activities button
    b宝石 = 581, // gems
    p排位赛商店 = 591, // ranked-match shop
    s扫荡 = 601, // sweep
    r熔炉 = 701, // furnace
    w武将 = 801, // heroes
    f副将 = 901, // lieutenants
    q签到 = 902, // sign-in
    m免费召唤 = 905, // free summon
    s使用提示框 = 910, // use-item tip
    y月卡 = 915, // monthly card
    j觉醒 = 1001, // awakening
    z招财进宝 = 1005, // fortune wheel
    q七日狂欢 = 1010, // seven-day carnival
    x限时礼包 = 1015, // limited gift
    f封魔塔 = 2001, // demon-sealing tower
    misS商店引导 = 10001, // mission guide: shop
    misZ章节宝箱引导 = 10002, // mission guide: chapter chest
    l历练战役1g0g1 = 10101, // trials campaigns
    l历练战役1g0g2 = 10102, // trials campaigns
    l历练战役1g0g3 = 10103, // trials campaigns
    l历练战役1g1g1 = 10104, // trials campaigns
    l历练战役1g1g2 = 10105, // trials campaigns
    l历练战役2g0g1 = 10106, // trials campaigns
    l历练战役2g0g2 = 10107, // trials campaigns
    l历练战役2g0g3 = 10108, // trials campaigns
    l历练战役2g1g1 = 10109, // trials campaigns
    l历练战役2g1g2 = 10110, // trials campaigns
    l历练战役3g0g1 = 10111, // trials campaigns
    l历练战役3g0g2 = 10112, // trials campaigns
    l历练战役3g0g3 = 10113, // trials campaigns
    l历练战役3g1g1 = 10114, // trials campaigns
    l历练战役3g1g2 = 10115, // trials campaigns
    l历练南蛮入侵1 = 10201, // trials: barbarian invasion
    l历练南蛮入侵2 = 10202, // trials: barbarian invasion
    l历练南蛮入侵3 = 10203, // trials: barbarian invasion
    l历练外传1 = 10301, // trials: side stories
    l历练外传2 = 10302, // trials: side stories
    l历练外传3 = 10303, // trials: side stories
    l历练外传4 = 10304, // trials: side stories
    l历练武林 = 10401, // trials: martial world
    l历练悬赏令 = 10501, // trials: bounty orders
    y英雄符文 = 10502, // hero runes
    y英雄神灵 = 10503, // hero spirits
    y英雄宝石 = 10504, // hero gems
    y英雄升级 = 10505, // hero level-up
};

/// The kind of control that a rule is meant for.
enum class BtnFuncIcoType : int32_t { Btn, FuncBtn, Ico, Pic };

/// Whether a function is open to the player yet: by level, VIP level or the progress in the main missions, unless the
/// server switches it. On a button of a template it locks, greys or hides that button until then:
/// `<Button ...><OpenFunc btnType="221"/></Button>`.
class OpenFunc : public Component {
public:
    /// All rules, by id.
    static const std::vector<Ptr<Base_openFunc>>& baseList();
    /// The first rule of a function, or none.
    static Ptr<Base_openFunc> OpenDB(int32_t btnType);

    static bool IsOpen(int32_t btnType);
    /// `lv` and `lvVip` are those of the rule, 0 without one.
    static bool IsOpen(int32_t btnType, int32_t& lv, int32_t& lvVip);
    /// Of a screen, opened with that data. With `isOpenTip` the player is told why not.
    static bool IsOpen(const std::string& viewName, const Any& data = {}, bool isOpenTip = false);
    /// Some screens open on certain days and hours only.
    static bool exerciseOpen(const std::string& viewName, bool isOpenTip);
    static bool IsExerciseOpen(const Base_exercise& mode, bool isOpenTip);
    static bool _LotteryDrawCardV2_Btn_Equip();

    /// What else a function needs, such as an activity that runs. Registered by the feature that knows.
    static bool OnCondition(int32_t btnType, std::function<bool()> isMet);
    /// Which function a screen belongs to, where that depends on its data.
    static bool OnScreen(std::string_view viewName, std::function<int32_t(const Any& data)> typeOf);

    void setBtnType(int32_t type, BtnFuncIcoType enter);
    /// Asked once, then remembered.
    bool isOpen();

    int32_t btnType = 0;
    BtnFuncIcoType enterType = BtnFuncIcoType::Btn;

private:
    void OnStart() override;
    void OnDestroy() override;
    void change();
    void Lock();
    void Unlock();
    void ToEnabled();
    void Press();

    Ptr<Base_openFunc> data;
    Ref<Widget> cover_; // takes the touches while it is locked
    bool isSetting = false;
    int32_t _isOpen = -1;
};

/// Lies over a locked button, and says when it opens.
class OpenFuncLock : public Box {
public:
    void setData(const Base_openFunc& row);

private:
    Ref<Widget> typeA, typeB;
    Ref<Label> txt_typeA, txt_typeB;
};
