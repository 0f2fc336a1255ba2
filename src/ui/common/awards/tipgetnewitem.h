#pragma once

#include "data/things/newthings.h"
#include "platform/any.h"
#include "platform/ui/widgets.h"

class CommonCell;
struct User_equip;
struct User_item;

/// Returns the best new piece of equipment of each type, if it is better than the worn one.
std::vector<Ptr<User_equip>> WorthWearing(const std::vector<Ptr<User_equip>>& gained, const std::vector<Ptr<User_equip>>& worn);

/// A tip on the main screen that offers new things, one after the other, which the player can wear, use or put together at once.
class TipGetNewItem : public Column {
public:
    /// Removes all offers. To be called when the player is about to use the same things on another screen.
    static void ClearData();
    /// Returns the tip while it shows on the main screen, which another screen may cover, or null.
    static Ref<TipGetNewItem> Visible();

    /// Wears, uses or composes the offered thing, and then shows the next offer.
    void OnClickBtn();
    void OnClickCloseUI() { CheckHandle(); }
    void CheckAgain();

private:
    void OnCreate() override;
    template <class Record> void Listen(NewThings<Record>& things);
    void Take(const std::vector<Any>& things, TipType type);
    /// Adds an item to one of the same kind in the queue, so that they are offered together. Returns false if there is none.
    bool Merge(const Ptr<User_item>& item);
    void OnUserChanged();
    void OnRecordsChanged();
    void CheckHandle();
    /// Returns whether the offer still makes sense, since the player may have used the thing or found a better one.
    static bool IsWorthIt(const Any& thing);
    void ShowHandle(const Any& thing);
    void Compose(const std::string& request, const std::string& key, int32_t id);

    Ref<CommonCell> cell;
    Ref<Label> txt_name;
    Ref<Button> btn;
    std::vector<std::pair<TipType, std::vector<Any>>> queue_; // in the order in which the kinds came
    Any nowData;
};
