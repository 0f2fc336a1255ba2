#pragma once

#include "core/above/tipdialogvo.h"
#include "data/base/port.h"
#include "platform/any.h"
#include "platform/gameobject.h"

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

/// All functions that tell the player something from anywhere: short notices, questions, tips about things, awards. `loaded` is called with
/// the window when it is open. Each window has its own class of data; those that accept several take an Any.
class TipPort : public Port {
public:
    using Loaded = std::function<void(Ref<GameObject> window)>;
    using Action = std::function<void()>;

    /// Returns the parent for tips, which is in front of all screens. It is null without a user interface; then nothing is shown.
    static Ref<GameObject> tipCanvasTf();

    /// Shows a line of text that rises and disappears. With `isWait`, the same text is not shown again within two seconds.
    static void ViewSys(const std::string& content, bool isWait = false);
    /// Shows a notice with one button.
    static void ViewDialog(const std::string& content);
    static void ViewDialog(TipDialogVo vo, Loaded loaded = {});
    /// Asks a question. A tap beside the window calls `onCancelEmpty`, or `onCancel` if that is null.
    static void ViewAnswer(
        const std::string& content, Action onEnter, Action onCancel = {}, Action onCancelEmpty = {}, Ref<GameObject> cont = {});
    static void ViewAnswerVO(TipDialogVo vo);
    static void ViewAnswerGo(const std::string& content, const std::string& enterBtnName, Action onEnter, Action onCancel = {});

    // Dialogs in front of everything else, even when no screen is open: errors, and questions that must be answered. ViewRetry has only a
    // button that tries again; with `isAlwaysShow`, it has none, and stays until CloseRetry is called.
    static void ViewDialogTop(const std::string& content);
    static void ViewDialogTop(TipDialogVo vo);
    static void ViewRetry(const std::string& content, Action onEnter, const std::string& btnName = "", bool isAlwaysShow = false);
    /// Closes a question of ViewRetry without an answer, because what failed works again.
    static void CloseRetry(const std::string& content);
    static void ViewSysErr(const std::string& content, Action onCancel);

    /// Shows the tip that suits the type of `data`: a row or record of items, equipment, heroes, costumes or gems, or an award text.
    static void ViewData(Any data, Loaded loaded = {});
    /// Shows the tip of an item or a hero. Does nothing for main roles and other things.
    static void ViewItem(Any data, Loaded loaded = {});
    /// Shows the tip of any thing. Except for equipment and runes, it has buttons to use the thing or to get more.
    static void ShowTipAll(Any data);
    static void ViewEquipOrProp(Any data);
    static void ViewGetOrUse(Any data);
    /// Shows where a thing can be got. `award` is an award text or a record.
    static void ViewGetWayTo(Any award);
    static void ViewExplain(int32_t eid);

    /// Shows the awards in a reply: its "show_awards", or else its "addWards". Returns whether it has any.
    static bool ShowAwards(const json::object& reply);
    /// Shows the awards of a text like "gold:100,i_1001:5", each in a line of its own.
    static void ViewAwardList(const std::string& award);
    static void ViewTipUp(const std::string& award);
    static void ViewGoodTip(Any vo);
    static void ViewAwardsDrop(Ptr<TipAwardsDropVO> vo);
    static void ViewBriefShow(Ptr<TipBriefVO> vo);
    static void ViewBriefHide();

    /// Shows that the player has reached a new level. If an offer is due, it opens instead of the usual screen.
    static void ViewTeamLvUp(int32_t oldLv);
    static void ViewOpenFunc(Ptr<TipOpenFuncVO> vo);
    static void ViewPowerUp();
    /// Shows news with a button that leads to a place. Does nothing in a battle or before the first role is chosen, as the player
    /// couldn't go there then.
    static void ViewGoto(Ptr<TipGotoData> vo);
    static void ViewBuy(Ptr<TipBuyVo> vo);
    static void ViewTipMenu(Any vo);
    static void ViewSocialTipMenu(Any vo);
    static void ViewTipEquipCompare(Ptr<TipEquipCompareVo> vo);
    /// Compares a piece of equipment with the worn one. `from` is 0 if the piece is worn, or 1 if it is in the bag.
    static void ViewTipEquipCompare(int32_t from, Ptr<User_equip> ue, Ptr<User_pet> up,
        std::function<void(Ptr<User_equip>, Ptr<User_pet>, int32_t career)> OnAfterClose = {});
    static void ViewTipEquipComparePlayer(Any vo);
    static void ShowPreviewLook(Ptr<RankingCompetitionTipVo> vo, Action loadAfter = {});

    static void ViewUserInfo(Any vo);
    static void ViewUserInfoCity(Any vo);
    /// Shows the card of the player with this "uid". Does nothing for the player's own.
    static void ViewUserInfoCity(const std::string& uid);

    // Functions that block all touches for a moment. A block with an owner ends when the owner is destroyed, and calls for other owners
    // don't end it.
    static void ViewBlock(Ref<Object> owner = {});
    static void ViewUnblock(Ref<Object> owner = {});
    static void ViewNoTouchShow();
    static void ViewNoTouchUnLock();
};
