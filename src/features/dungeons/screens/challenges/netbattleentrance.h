#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class RedNode;
class RedNodeController;
struct Base_exercise;

/// A mode in the hall of challenges, with its picture.
class NetBattleEntranceCell : public UIDataController<Base_exercise> {
private:
    void OnStart() override { Repeat(1, 1, "ShowOpen"); }
    void UpdateUI() override;
    void ShowOpen();

    Ref<Label> txtName, txtInfo, txtInfo2, txtTip;
    Ref<Backdrop> loadBG;
    Ref<Image> emblem;
    Ref<Widget> BgTxtInfo2;
    Ref<RedNodeController> redNode;
    Ref<RedNode> helpNode; // red dot of the world boss: other players need help against it
    Ref<RedNode> towerNode; // red dot of the tower: the player can claim a chest for his place in the ranking
    Ref<RedNode> arenaNode; // red dot of the arena: another player has attacked
};

/// A list whose scrolling can be disabled.
class ChallengeList : public List {
public:
    bool isMovable = true;

private:
    bool TakesDrag(glm::vec2 way) const override { return isMovable && List::TakesDrag(way); }
};

/// The hall of challenges: a list of the modes, unlocked ones first. When the player comes back from a mode, the list is scrolled to it.
class NetBattleEntrance : public UIViewController<> {
public:
    /// Returns the modes in the order of the list.
    static std::vector<Ptr<Base_exercise>> Modes();
    void OnClickMode(int32_t row);
    void OnClickOpenUI(const std::string& viewName);

private:
    void OnStart() override;
    int32_t RowToShow() const;

    Ref<ChallengeList> modes;
    std::vector<Ptr<Base_exercise>> rows_;
};
