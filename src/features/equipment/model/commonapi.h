#pragma once

#include "platform/any.h"

#include <functional>
#include <vector>

struct Base_equip;
struct User_equip;

/// Questions that several features ask.
class CommonAPI {
public:
    using Callback = std::function<void(Any)>;

    /// The equipment that a hero should get next for one place, or null. `userEquips` are the player's pieces of that career and type,
    /// `wearer` is the hero whose place it is.
    static Ptr<Base_equip> GetRecommonBaseEquip(
        const std::vector<Ptr<User_equip>>& userEquips, int32_t career, int32_t type, int32_t wearer);
    /// Whether something must be finished first. Nothing does: whoever asks goes on by itself.
    static bool IsHas(const Callback&, const Any&) { return false; }
    static void clesrCB();

    static inline Callback saveCallBack;
    static inline Any saveCallBackObj;
};
