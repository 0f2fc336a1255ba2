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

/// Counts the enemies that are beaten.
class KillInfoTipUI : public Component {
public:
    /// "Beaten:_ of them": the number stands at the mark. An empty text hides it.
    void Init(const std::string& tip);
    void SetValue(int32_t count);

private:
    Ref<Label> text;
    std::string before_, after_;
};

}
