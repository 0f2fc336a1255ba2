#pragma once

#include "platform/any.h"

#include <functional>
#include <vector>

struct Base_equip;
struct User_equip;

/// Which equipment a hero should get next.
class CommonAPI {
public:
    using Callback = std::function<void(Any)>;

    /// Returns the equipment that a hero should get next for one place, or null if the player has a good piece already or can't win the
    /// materials yet. `userEquips` are the player's pieces of that career and type, `wearer` is the hero's id.
    static Ptr<Base_equip> GetRecommonBaseEquip(
        const std::vector<Ptr<User_equip>>& userEquips, int32_t career, int32_t type, int32_t wearer);
    /// Returns whether the player must finish something else first. This is never the case any more, so callers can continue.
    static bool IsHas(const Callback&, const Any&) { return false; }
    static void clesrCB(); // clears the stored callback

    static inline Callback saveCallBack;
    static inline Any saveCallBackObj;
};
