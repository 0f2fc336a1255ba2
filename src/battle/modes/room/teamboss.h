#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// A row of the ranking in a battle against a boss.
class TeamBossRow : public Component {
public:
    void Show(const std::string& icon, const std::string& name, int32_t value, bool isMe);

private:
    Ref<Widget> bg; // highlights the player's own row
    Ref<Image> icon;
    Ref<Label> nameText, damage;
};

/// The ranking of the players in a battle against a boss, by damage or kills. A handle opens and closes the panel.
class TeamBossUIController : public Component {
public:
    struct RoleData {
        int32_t playerId = 0;
        std::string iconUrl, playerName;
        int32_t damage = 0;
    };

    /// Prepares an empty ranking and opens the panel.
    void InitUI(int32_t rankType, const std::string& tip);
    /// Shows the players, those with the highest values first.
    void SetData(int32_t me, std::vector<RoleData> rows);
    void OnClick();

    int32_t RankType = -1;
    float launchTime = 0.2f; // seconds to open or close the panel

private:
    Ref<Widget> moveTrans;
    Ref<Image> clickTrans;
    std::vector<Ref<TeamBossRow>> infos;
    Ref<Label> rankTip;
    float moveStartPos = -290; // shift of the panel when it is closed
    bool clickState_ = false;
};

/// Shows the goal of a battle against a boss, and how many of its enemies have been killed.
class KillInfoTipUI : public Component {
public:
    /// Sets the goal of the battle and the number of its enemies. Without a goal or without enemies, the widget is hidden. A "_" in the
    /// text separates its two parts and isn't shown.
    void Init(const std::string& tip, int32_t enemies);
    void SetValue(int32_t count);

private:
    Ref<Label> text;
    std::string goal_;
    int32_t enemies_ = 0;
};

}
