#pragma once

#include "platform/component.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <functional>

struct Base_charge;

/// All purchases with real money use these functions. With a publisher's SDK, the player pays there, and the game server then credits all
/// paid orders. Without one, the server credits the offer immediately.
///
///     recharge::Buy(*this, offer, [self = Ref<Charge>(*this)](const json::object& reply, recharge::Credit) { ... });
namespace recharge {

/// The kinds of offers (`Base_charge::type`).
enum OfferType : int32_t { MonthCard = 0, Pearls = 1, MorePearls = 2, ExtremeCard = 4, Starter = 5 };

/// How a purchase ended. Confirmed: a paid order was credited. Direct: there is no SDK, and the server has credited the offer itself.
/// Nothing: there was no paid order.
enum class Credit : uint8_t { Confirmed, Direct, Nothing };
using Credited = std::function<void(const json::object& reply, Credit credit)>;

/// Returns the first offer of a kind, or null. Offers that are hidden count only if `withHidden` is set.
Ptr<Base_charge> FindOffer(int32_t type, bool withHidden = false);

/// Buys an offer. `credited` is called with the reply that credits it, unless `owner` is gone by then; the player's records get it in any
/// case. Nothing is called if the player doesn't pay.
void Buy(Component& owner, const Ptr<Base_charge>& offer, Credited credited);

/// Requests that the server credits all paid orders. `done` is called with the reply.
void CollectPaid(std::function<void(const json::object& reply)> done = {});

/// Does the same as CollectPaid(), right after a payment. A setting on the device marks the order as open until the reply arrives; if it
/// doesn't, the request is repeated when the player arrives in town the next time.
void CollectOwed(std::function<void(const json::object& reply)> done);

/// Repeats the request if an order is still marked as open. Returns false if there is none.
bool CollectForgotten();

/// Asks the SDK for orders that were paid but not credited, and lets the server credit them.
void CheckOrders(Component& owner, Credited credited);

/// Opens the daily missions, to which the monthly and the permanent card add some, and closes the shops in front of them. If the missions
/// are still locked, a notice says so.
void ShowMissions();

/// To be called when the player leaves a shop: credits open orders without showing anything.
void Leave();

}
