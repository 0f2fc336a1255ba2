#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class RedNode;
class RedNodeController;
struct Base_exercise;

/// One mode of challenges, with a picture of its own.
class NetBattleEntranceCell : public UIDataController<Base_exercise> {
private:
    void UpdateUI() override;

    Ref<Label> txtName, txtInfo, txtInfo2, txtTip;
    Ref<Backdrop> loadBG;
    Ref<Image> emblem;
    Ref<Widget> BgTxtInfo2;
    Ref<RedNodeController> redNode;
    Ref<RedNode> helpNode; // others ask for help with the world boss
    Ref<RedNode> towerNode; // a chest waits for the player's place in the tower
    Ref<RedNode> arenaNode; // somebody has attacked the player's place in the arena
};

/// A list that may be held still.
class ChallengeList : public List {
public:
    bool isMovable = true;

private:
    bool TakesDrag(glm::vec2 way) const override { return isMovable && List::TakesDrag(way); }
};

/// The hall of challenges: all modes, those that are open now before the others. It comes back to the mode that the player left.
class NetBattleEntrance : public UIViewController<> {
public:
    /// The modes that the player is shown, in their order.
    static std::vector<Ptr<Base_exercise>> Modes();
    void OnClickMode(int32_t row);
    void OnClickOpenUI(const std::string& viewName);

private:
    void OnStart() override;
    int32_t RowToShow() const;

    Ref<ChallengeList> modes;
    std::vector<Ptr<Base_exercise>> rows_;
};
