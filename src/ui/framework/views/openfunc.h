#pragma once

#include "data/tables/levels.h"
#include "platform/any.h"
#include "platform/ui/widgets.h"

/// What lies over a button that is still locked: a badge, and the touch that explains it.
class OpenFuncLock : public Box {
public:
    void SetData(const Base_openFunc& rule);

private:
    Ref<Label> txt_typeA, txt_typeB;
    Ref<Image> icon;
};

/// Functions of the game open step by step: at a level, at a VIP level, or with the main missions. The table
/// base_openfunc says when, and the server can force one open or shut.
///
/// In a button, `<OpenFunc btnType="241" enterType="1"/>` hides or locks it until then; a touch on the lock says what is
/// missing.
class OpenFunc : public Component {
public:
    /// Whether a function is open to the player, by its type. One without a rule is. `lv` and `vipLv` get the levels at
    /// which it opens, or 0.
    static bool IsOpen(int32_t btnType, int32_t* lv = nullptr, int32_t* vipLv = nullptr);
    /// Whether a screen may open with such data. With `isOpenTip` a refusal is explained.
    static bool IsOpen(const std::string& viewName, const Any& data = {}, bool isOpenTip = false);
    /// The timetable of a screen that the challenge hall lists.
    static bool exerciseOpen(const std::string& viewName, bool isOpenTip);

    /// All rules in the order of their ids, read once.
    static const std::vector<Ptr<Base_openFunc>>& baseList();
    /// The first rule of a function, or none.
    static Ptr<Base_openFunc> OpenDB(int32_t btnType);
    /// Takes the server's switches: one object or several, with the types of functions as keys.
    static void SetServerOpenFunc(const json::value& switches) { Base_openFuncServer::Load(switches); }
    /// What the server has switched: 1 open, 0 shut, -1 neither.
    static int32_t isOpenServer(int32_t btnType) { return Base_openFuncServer::isOpenServer(btnType); }
    /// The draw of equipment goes by the player's level alone.
    static bool _LotteryDrawCardV2_Btn_Equip();

    // For features, beside their own code.
    /// A further condition of one function.
    static bool OnlyIf(int32_t btnType, std::function<bool()> condition);
    /// Which function a screen belongs to, where that hangs on the data it is opened with.
    static bool FunctionOf(const std::string& viewName, std::function<int32_t(const Any& data)> type);

    int32_t btnType = 0;
    /// 0 button, 1 function button, 2 icon, 3 picture: a function may have a rule for each.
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
