#pragma once

#include "data/heroes/port.h"
#include "platform/ui/widgets.h"

class TeamBossRoomView;
struct FightPlayerVO;
struct TeamBossSelectCellVO;

/// A member of the team in the tutorial about team bosses.
class TipPiPeiTeachCell : public Column {
public:
    /// Shows this player after `time` seconds, as if the player had just joined. With -1 the place stays empty.
    void setData(int32_t time, Ptr<FightPlayerVO> player);
    void setDataMy();
    void Init();
    bool IsReady() const { return isReady; }

private:
    void UpdateUI();
    void Show(const std::string& face, int32_t lv, const std::string& name, int32_t power);

    Ref<Image> icon;
    Ref<Widget> objLV, objClose;
    Ref<Label> txtLv, txtName, txtPower;
    Ptr<FightPlayerVO> vo;
    bool isReady = false;
};

/// The tutorial about team bosses. Three robots join the player at once, so that the first fight in a team can begin.
class TeamBossTeach : public Component {
public:
    void SetData(Ptr<TeamBossSelectCellVO> choice) { vo = std::move(choice); }
    /// Starts the tutorial's fight, if all places are filled.
    void OnClickStart();

    Ref<TeamBossRoomView> tbrv; // disabled while the tutorial's fight begins

private:
    void OnCreate() override;
    void OnStart() override;
    void GetRobot();
    void CallBack(const json::object& reply);

    Ref<Label> txtTitle;
    Ref<TipPiPeiTeachCell> myIcon;
    std::vector<Ref<TipPiPeiTeachCell>> icons;
    PetPort::Heroes petList; // the player's main hero, and the first hero of each robot
    std::vector<Ptr<FightPlayerVO>> robots_;
    Ptr<TeamBossSelectCellVO> vo;
};
