#pragma once

#include "data/base/property.h"
#include "data/tables/fwd.h"
#include "platform/ui/list.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroPropertyInfoController;
class SuperEquipActivity;
class SuperEquipDisk;
class SuperEquipPoint;
struct User_artifact;

/// The second tab: an artifact's slots until all are active, then its disk of stars.
class SuperEquipADController : public Column {
public:
    void SetData(const Ptr<User_artifact>& ua, bool isShow);

private:
    void OpenCurUI(const Ptr<User_artifact>& ua, bool isDisk);

    std::vector<Ref<SuperEquipPoint>> superEquipPoint; // a diagram for each artifact
    Ref<Widget> container;
    Ref<SuperEquipActivity> superEquipAct;
    Ref<SuperEquipDisk> superEquipDisk;
};

/// The slots of a new artifact. Each has a condition, and a bonus once it is activated.
class SuperEquipActivity : public Column {
public:
    void SetData(const Ptr<User_artifact>& user_artifact, bool isShow);

    std::vector<Ref<SuperEquipPoint>> superEquipPoints;

private:
    /// The slot to begin with: one that waits, else the first whose condition isn't met.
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

/// One thing that a star costs.
class SuperEquipCostCell : public UIDataController<SuperEquipCostCellVo> {
private:
    void OnCreate() override;
    void OnBagChanged();
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_num;
};

/// The stars of an artifact's grade. They are lit one after the other; then the artifact can rise to the next grade.
class SuperEquipDisk : public Column {
public:
    /// -1 chooses the star that comes next.
    void SetData(const Ptr<User_artifact>& ua, int32_t index);
    void OnClickPoint(int32_t position);
    const std::string& NextUpgradeItem() const { return _cost; }
    void TestSucceed();

    std::vector<Ref<SuperEquipPoint>> superEquipPoint;
    std::function<void(Ptr<User_artifact>)> OnClickUpgrade; // right after a star was asked for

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
    Ptr<Base_artifact_star_upgrade> basu; // of the chosen star
    int32_t curSelect = 0;
    Status status = Status::Star;
    bool isCanUpgrade = false;
};

/// An artifact before and after it has risen to a new grade, and what that grade brings.
class SuperEquipUpgradeSucceed : public UIViewController<User_artifact> {
private:
    void UpdateUI() override;
    void OnClickClose() { OnBackKey(); }

    std::vector<Ref<Image>> img_data;
    Ref<Label> txtName;
    Ref<HeroPropertyInfoController> propRole, propHero; // for the player with the main role, and for the other heroes
};
