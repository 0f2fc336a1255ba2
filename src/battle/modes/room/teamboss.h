#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// One row of the ranking in a battle against a boss.
class TeamBossRow : public Component {
public:
    void Show(const std::string& icon, const std::string& name, int32_t value, bool isMe);

private:
    Ref<Widget> bg; // behind the player's own row
    Ref<Image> icon;
    Ref<Label> nameText, damage;
};

/// Ranks the players of a room by what they have done to the boss. It slides in and out on a handle.
class TeamBossUIController : public Component {
public:
    struct RoleData {
        int32_t playerId = 0;
        std::string iconUrl, playerName;
        int32_t damage = 0;
    };

    void InitUI(int32_t rankType, const std::string& tip);
    /// The highest first.
    void SetData(int32_t me, std::vector<RoleData> rows);
    void OnClick();

    int32_t RankType = -1;
    float launchTime = 0.2f; // seconds of a whole slide

private:
    Ref<Widget> moveTrans;
    Ref<Image> clickTrans;
    std::vector<Ref<TeamBossRow>> infos;
    Ref<Label> rankTip;
    float moveStartPos = -290; // hidden
    bool clickState_ = false;
};

/// The goal of a battle against a boss, and how many of its enemies are beaten.
class KillInfoTipUI : public Component {
public:
    /// An empty text hides it. A "_" in it only separates its two parts.
    void Init(const std::string& tip, int32_t enemies);
    void SetValue(int32_t count);

private:
    Ref<Label> text;
    std::string goal_;
    int32_t enemies_ = 0;
};

}
