#pragma once

#include "platform/ui/widgets.h"

/// What a button under the result of a fight leads to.
enum class ResultBtnState : int32_t {
    ToTownNoData,
    ToTown,
    ToCopy,
    NextCopy,
    ReFight,
    ToArena,
    WorldBoss,
    BossGuild,
    ReFightBossGuild,
    Wulin,
    Reward,
    Tower,
    NextTower,
    ToLadder,
    Rank,
    TeamBoss,
    Guild,
    GuildTrain,
    Equip,
    Rider,
    Skill,
    Share,
    Card,
    Hero,
    Rune,
    God,
    Pet,
    Shop,
    Grey,
    ActiveCopy,
    ActiveList,
    ReTower,
    Gaiden,
    GaidenReFight,
    GaidenNextCopy,
    Famous,
    Campaign,
    Maid,
    Bay,
    Wild,
    Mine
};

struct BtnData {
    Ref<Button> btn;
    ResultBtnState state = ResultBtnState::ToTownNoData;
    bool grey = false; // a click says why it leads nowhere
    bool isShow = true;
};
