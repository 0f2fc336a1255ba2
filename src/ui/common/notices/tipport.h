#pragma once

#include "data/ports/port.h"
#include "platform/any.h"
#include "platform/gameobject.h"
#include "ui/common/dialogs/tipdialogvo.h"

#include <functional>
#include <string>

struct RankingCompetitionTipVo;
struct TipAwardsDropVO;
struct TipBriefVO;
struct TipBuyVo;
struct TipEquipCompareVo;
struct TipGotoData;
struct TipOpenFuncVO;
struct User_equip;
struct User_pet;

/// All ways to tell the player something from anywhere: lines that float by, questions, tips of things, awards.
/// `loaded` is called with the window when it is open. Each window has its own class of data; those that take several have Any.
class TipPort : public Port {
public:
    using Loaded = std::function<void(Ref<GameObject> window)>;
    using Action = std::function<void()>;

    /// Where tips stand: above all screens. Null without an interface; then nothing is shown.
    static Ref<GameObject> tipCanvasTf();

    /// A line that rises and goes. With `isWait`, the same text is not shown again within two seconds.
    static void ViewSys(const std::string& content, bool isWait = false);
    /// A notice with one button.
    static void ViewDialog(const std::string& content);
    static void ViewDialog(TipDialogVo vo, Loaded loaded = {});
    /// A question. `onCancelEmpty` is for a tap beside it, otherwise that cancels.
    static void ViewAnswer(
        const std::string& content, Action onEnter, Action onCancel = {}, Action onCancelEmpty = {}, Ref<GameObject> cont = {});
    static void ViewAnswerVO(TipDialogVo vo);
    static void ViewAnswerGo(const std::string& content, const std::string& enterBtnName, Action onEnter, Action onCancel = {});

    // Above everything else, also when no screen is there: errors and what has to be answered.
    static void ViewDialogTop(const std::string& content);
    static void ViewDialogTop(TipDialogVo vo);
    static void ViewRetry(const std::string& content, Action onEnter, const std::string& btnName = "", bool isAlwaysShow = false);
    /// Closes such a question without an answer, because what it asks about works again.
    static void CloseRetry(const std::string& content);
    static void ViewSysErr(const std::string& content, Action onCancel);

    /// The tip of a thing, by its class: rows and records of items, equipment, heroes, costumes, gems, or an award text.
    static void ViewData(Any data, Loaded loaded = {});
    static void ViewItem(Any data, Loaded loaded = {});
    static void ShowTipAll(Any data);
    static void ViewEquipOrProp(Any data);
    static void ViewGetOrUse(Any data);
    /// Where a thing comes from: an award text or a record.
    static void ViewGetWayTo(Any award);
    static void ViewExplain(int32_t eid);

    /// Shows what a reply has brought: its "show_awards", or else its "addWards". Returns whether it has any.
    static bool ShowAwards(const json::object& reply);
    /// "gold:100,i_1001:5", one line after the other.
    static void ViewAwardList(const std::string& award);
    static void ViewTipUp(const std::string& award);
    static void ViewGoodTip(Any vo);
    static void ViewAwardsDrop(Ptr<TipAwardsDropVO> vo);
    static void ViewBriefShow(Ptr<TipBriefVO> vo);
    static void ViewBriefHide();

    static void ViewTeamLvUp(int32_t oldLv);
    static void ViewOpenFunc(Ptr<TipOpenFuncVO> vo);
    static void ViewPowerUp();
    static void ViewGoto(Ptr<TipGotoData> vo);
    static void ViewBuy(Ptr<TipBuyVo> vo);
    static void ViewTipMenu(Any vo);
    static void ViewSocialTipMenu(Any vo);
    static void ViewTipEquipCompare(Ptr<TipEquipCompareVo> vo);
    /// `from` 0: it is worn, 1: it is in the bag.
    static void ViewTipEquipCompare(int32_t from, Ptr<User_equip> ue, Ptr<User_pet> up,
        std::function<void(Ptr<User_equip>, Ptr<User_pet>, int32_t career)> OnAfterClose = {});
    static void ViewTipEquipComparePlayer(Any vo);
    static void ShowPreviewLook(Ptr<RankingCompetitionTipVo> vo, Action loadAfter = {});

    static void ViewUserInfo(Any vo);
    static void ViewUserInfoCity(Any vo);
    /// Another player's card, by "uid". The player's own is not shown.
    static void ViewUserInfoCity(const std::string& uid);

    // What keeps the player from touching anything for a moment. A block with an owner ends with it, and is no other's.
    static void ViewBlock(Ref<Object> owner = {});
    static void ViewUnblock(Ref<Object> owner = {});
    static void ViewNoTouchShow();
    static void ViewNoTouchUnLock();
};
