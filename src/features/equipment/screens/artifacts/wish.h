#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class CostRow;
struct User_artifact;
struct User_artifact_wish_log;

/// A wish that an artifact can fulfil, with its duration, its awards and its price.
class SuperEquipWishCell : public UIDataController<Base_artifact_wish> {
public:
    std::function<void(int32_t aid)> OnClickBtnAction;
    std::function<void(const Base_artifact_wish&)> OnClickGain;

private:
    enum class Status : uint8_t { None, CanWish, Blocked, Locked, CanCollect };

    void UpdateUI() override;
    void HandlerOpen();
    void ShowButton(int32_t text, bool isBright, bool isUsable = true);
    void OnClickBtnConfirm();

    Ref<Label> txt_time, txt_mustGetNum, txt_free, txt_open;
    Ref<CommonCell> cell_mustGet, cell_rateGet;
    Ref<Button> btn_click;
    Ref<Widget> obj_non;
    Ref<Image> img_art;
    Ref<CostRow> tran_container;
    Status curStatus = Status::None;
    bool isFree_ = false;
};

/// The tab with the wishes of an artifact. A wish takes some hours, and only one can be made at a time; then its awards can be claimed.
class SuperEquipWishController : public Column {
public:
    /// Shows the wishes of an artifact. Hides the tab if `isShow` is false or `ua` is null.
    void SetData(const Ptr<User_artifact>& ua, bool isShow);
    void CancelUpdateTimeGain();

private:
    void OnEnable() override;
    void OnDisable() override { CancelUpdateTimeGain(); }
    void Redraw();
    void UpdateCells();
    void ShowLevel();
    void UpdateTimeGain();
    void SetWishingData();
    void SetFxWishPosition(int32_t position);
    void UpdateRedMessage();
    void OnStartWish(int32_t aid); // aid: the id of the wish, also for Collect()
    void Collect(int32_t aid);
    void OnClickGetGain();
    void GainCallBack(const json::object& reply);

    Ref<Widget> obj_timeGain, trans_container, fx_canGet;
    Ref<Label> txt_timeGain, txt_wishLv, txt_wishTimes, txt_next;
    Ref<Bar> slider_timeGain, slider_wish;
    Ref<Button> btn_get;
    std::vector<Ref<Widget>> fx_wish; // for each artifact: a mark that a wish is in progress or fulfilled
    std::vector<Ref<SuperEquipWishCell>> listCell;
    Ptr<User_artifact> curArt;
    Ptr<User_artifact_wish_log> wishing;
    bool isTicking_ = false;
};
