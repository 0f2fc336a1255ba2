#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A window that asks after a level-up whether the player likes the game, once for each level that the server names, and opens the store.
/// When it closes, `then` continues with the next window.
class TipEvaluate : public UIViewController<> {
public:
    /// Opens the window if it is due and calls `then` when it closes, or calls `then` at once.
    static bool Show(std::function<void()> then = {});
    /// Returns the level for which the window is due, or 0.
    static int32_t LvOpen();
    /// The player's level before the last level-up. The level-up screen sets it.
    static inline int32_t oldLv = 0;

    void OnBackKey() override { ClickClose(); }

private:
    void OnStart() override;
    void ShowRating(const json::object& reply);
    void ClickEnter();
    void ClickClose();
    void OpenUrl();
    void OpenStore();
    void Close();

    Ref<Label> txtInfo;
    Ref<Button> btnYes, btnNo;
    Ref<Row> itemList;
    std::string url, content2;
    bool isJumpint = false, hasQuestion = false; // `isJumpint`: the player has answered yes
};
