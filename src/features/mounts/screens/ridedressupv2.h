#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;
class RideEquipPanel;
class RideInfoPanelV2;
class RideListView;
class RideModel;
class TabController;
struct Base_ride;
struct RideListCell_VO;

/// The screen of the mounts. It contains the list, the figure of the selected mount (with its rider if it has one), and a panel for its
/// growth or its souls.
class RideDressUpV2 : public UIViewController<> {
public:
    static inline Ref<RideDressUpV2> Instance; // null while the screen is closed

    void playPutEff() { addEff("RidePutEffect", "RideNew"); }
    void playLvUpEff() { addEff("RideLvUpEffect", "HeroExpUp"); }
    /// Shows a mount that was selected in the list.
    void SelectRide(const Ptr<RideListCell_VO>& vo);
    /// Selects a mount in the list by its id.
    void Choose(int32_t ride);
    Any LeftWith() const override { return shownRide_; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeHide() override { SetRideSaveData(); } // the player may have got new mounts while the screen was open
    void updateUI();
    void addEff(const std::string& name, const std::string& sound);
    void ShowModel();
    void PlaceFigure(const Base_ride& row);
    void SetRideSaveData();
    void OnTab(int32_t index);
    void OnClickCollection();
    void OnClickHelp();

    Ref<HeroModel> modelRole;
    Ref<RideModel> modelRide;
    Ref<RideListView> listView;
    Ref<RideInfoPanelV2> panelInfo;
    Ref<RideEquipPanel> panelEquip;
    Ref<Widget> EffPosition, roleRideContainer;
    Ref<TabController> txtCtrl;

    Ref<GameObject> effect_;
    Ptr<RideListCell_VO> currSelectVo_;
    int32_t shownRide_ = 0; // the mount that is shown, and whether with a rider
    bool isRidden_ = false;
};
