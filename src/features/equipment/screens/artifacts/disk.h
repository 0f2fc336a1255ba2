#pragma once

#include "data/base/fwdrows.h"
#include "data/fights/property.h"
#include "platform/ui/list.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroPropertyInfoController;
class SuperEquipActivity;
class SuperEquipDisk;
class SuperEquipPoint;
struct User_artifact;

/// The second tab of the artifacts' screen. It shows an artifact's slots until all are active, and afterwards its stars.
class SuperEquipADController : public Column {
public:
    /// Shows an artifact. Hides the tab if `isShow` is false or `ua` is null.
    void SetData(const Ptr<User_artifact>& ua, bool isShow);

private:
    void OpenCurUI(const Ptr<User_artifact>& ua, bool isDisk);

    std::vector<Ref<SuperEquipPoint>> superEquipPoint; // the figures of the artifacts, one for each
    Ref<Widget> container;
    Ref<SuperEquipActivity> superEquipAct;
    Ref<SuperEquipDisk> superEquipDisk;
};

/// The slots of a new artifact. Each can be activated under a certain condition and then gives a bonus.
class SuperEquipActivity : public Column {
public:
    /// Shows the slots of an artifact. Hides the panel if `isShow` is false.
    void SetData(const Ptr<User_artifact>& user_artifact, bool isShow);

    std::vector<Ref<SuperEquipPoint>> superEquipPoints;

private:
    /// Returns the slot that is selected first: one that can be activated, or else the first whose condition isn't met.
    int32_t GetPointIndex() const;
    int32_t StateOf(int32_t slot) const;
    void UpdateActivity();
    void UpdateUI();
    void UpdateRedMessage();
    void SelectPoint(int32_t obj);
    void OnClickActivity();
    void Activated(Ref<Widget> point);

    Ref<Label> txtInfoOnly, txtInfoCondition, txtInfo;
    Ref<Image> tick1, tick2;
    Ref<Button> btnActivity;
    Ptr<User_artifact> user_artifact;
    int32_t curSelectPoint = 0;
};

struct SuperEquipCostCellVo {
    std::string cost; // one entry: "i_1221:4"
};

/// An item that a star costs.
class SuperEquipCostCell : public UIDataController<SuperEquipCostCellVo> {
private:
    void OnCreate() override;
    void OnBagChanged();
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};

/// The stars of an artifact's current grade. The player lights them one after the other; after the last one he can raise the artifact to
/// the next grade.
class SuperEquipDisk : public Column {
public:
    /// Shows an artifact and selects a star. If `index` is -1, it is the next one to light.
    void SetData(const Ptr<User_artifact>& ua, int32_t index);
    void OnClickPoint(int32_t position);
    const std::string& NextUpgradeItem() const { return _cost; }
    /// Opens the window that shows the new grade.
    void TestSucceed();

    std::vector<Ref<SuperEquipPoint>> superEquipPoint;
    std::function<void(Ptr<User_artifact>)> OnClickUpgrade; // called after each attempt to light a star

private:
    enum class Status : uint8_t { Star, Grade, Highest };

    void OnDisable() override;
    void SetCost(const std::string& cost);
    void SetEquipPointData(int32_t sort);
    void SetLuckAndSucceed(int32_t luckValue, int32_t succeedValue);
    void SetPropertyDisplay(int32_t index);
    static std::pair<PropertyField, float> GetAddProperty(const Property& p);
    void UpdateRedMessage();
    void OnClickBtnUpgrade();
    void Tried(const json::object& reply);
    void OnClickArtUpgrade();
    void ShowLuck() { tipLuck->Shown(true); }
    void HideLuck() { tipLuck->Shown(false); }

    Ref<Widget> obj_upgradePanel, obj_fullPanel, obj_prop, obj_art, tipLuck, tipLuckClickArea;
    Ref<Button> btn_upgrade, btn_upgradeEvo;
    Ref<List> tableView;
    Ref<Label> txt_star_num, txt_succeed, txt_prop_name, txt_prop;
    Ref<Image> img_prop, img_nextArt;
    std::string _cost;
    Ptr<User_artifact> _ua;
    Ptr<Base_artifact_star_upgrade> basu; // the row of the selected star
    int32_t curSelect = 0;
    Status status = Status::Star;
    bool isCanUpgrade = false;
};

/// The window that opens when an artifact has reached a new grade. It shows the artifact before and after, and the new bonuses.
class SuperEquipUpgradeSucceed : public UIViewController<User_artifact> {
private:
    void UpdateUI() override;
    void OnClickClose() { OnBackKey(); }

    std::vector<Ref<Image>> img_data;
    Ref<Label> txtName;
    Ref<HeroPropertyInfoController> propRole, propHero; // propRole: the attributes for the main role; propHero: those for the other heroes
};
