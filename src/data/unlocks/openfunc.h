#pragma once

#include "data/unlocks/rows.h"
#include "platform/any.h"
#include "platform/ui/widgets.h"

/// The cover of a locked button. It shows a badge, and a click on it explains the condition.
class OpenFuncLock : public Box {
public:
    void SetData(const Base_openFunc& rule);

private:
    Ref<Label> txt_typeA, txt_typeB;
    Ref<Image> icon;
};

/// Features of the game are unlocked step by step: at a level, at a VIP level, or by the main missions. The table base_openfunc
/// has the conditions, and the server can force a feature to be locked or unlocked.
///
/// In a button, `<OpenFunc btnType="241" enterType="1"/>` hides or locks it until then. A click on the lock shows the condition.
class OpenFunc : public Component {
public:
    /// Returns whether a feature is unlocked, by its type. A feature without a condition is unlocked unless the server locks it. `lv`
    /// and `vipLv` receive the levels that unlock it, or 0.
    static bool IsOpen(int32_t btnType, int32_t* lv = nullptr, int32_t* vipLv = nullptr);
    /// Returns whether a screen may be opened with this argument. With `isOpenTip` a notice explains a refusal.
    static bool IsOpen(const std::string& viewName, const Any& data = {}, bool isOpenTip = false);
    /// Returns whether a screen of the challenge hall is unlocked and open at this time. Returns true for all other screens.
    static bool exerciseOpen(const std::string& viewName, bool isOpenTip);

    /// Returns all rows of the table, sorted by id. They are read once.
    static const std::vector<Ptr<Base_openFunc>>& baseList();
    /// Returns the first row of a feature, or null.
    static Ptr<Base_openFunc> OpenDB(int32_t btnType);
    /// Stores the server's settings: one object or several, with the types of features as keys.
    static void SetServerOpenFunc(const json::value& switches) { Base_openFuncServer::Load(switches); }
    /// Returns the server's setting for a feature: 1 unlocked, 0 locked, -1 none.
    static int32_t isOpenServer(int32_t btnType) { return Base_openFuncServer::isOpenServer(btnType); }
    /// Returns whether the button that leads to the draws of equipment and star parts is visible. That depends on the player's level alone.
    static bool _LotteryDrawCardV2_Btn_Equip();

    // Functions that features call to register their own rules.
    /// Registers an additional condition for a feature.
    static bool OnlyIf(int32_t btnType, std::function<bool()> condition);

    int32_t btnType = 0;
    /// The kind of element: 0 button, 1 feature button, 2 icon, 3 picture. A feature may have a row in the table for each.
    int32_t enterType = 0;

private:
    void OnStart() override;
    void Refresh();
    void Lock();
    void Unlock();
    void Explain();
    void AskForNotices();

    Ptr<Base_openFunc> data_;
    Ref<OpenFuncLock> lock_;
    bool isSetting_ = false, hasAsked_ = false;
};
