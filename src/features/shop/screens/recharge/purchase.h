#pragma once

#include "platform/component.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <functional>

struct Base_charge;

/// Everything that is bought with real money goes this way. With a publisher's SDK the player pays there, and the game server then
/// credits all paid orders; without one the server takes the order itself.
///
///     recharge::Buy(*this, offer, [self = Ref<Charge>(*this)](const json::object& reply, recharge::Credit) { ... });
namespace recharge {

/// Kinds of offers, by their `type`.
enum OfferType : int32_t { MonthCard = 0, Pearls = 1, MorePearls = 2, ExtremeCard = 4, Starter = 5 };

/// Confirmed: a paid order was credited. Direct: there is no SDK, and the server has credited the offer by itself. Nothing: there was no
/// paid order.
enum class Credit : uint8_t { Confirmed, Direct, Nothing };
using Credited = std::function<void(const json::object& reply, Credit credit)>;

/// Returns the first offer of a kind, or null. Offers that are hidden count only if `withHidden` is set.
Ptr<Base_charge> FindOffer(int32_t type, bool withHidden = false);

/// Buys an offer. `credited` is called with the reply that credits it, unless `owner` is gone by then; the player's records get it in any
/// case. Nothing is called if the player doesn't pay.
void Buy(Component& owner, const Ptr<Base_charge>& offer, Credited credited);

/// Has the server credit all paid orders. An order whose reply got lost is asked for again when the player arrives in town the next time.
void CollectPaid(std::function<void(const json::object& reply)> done = {});

/// The same right after a payment: until the server has credited it, the order is remembered.
void CollectOwed(std::function<void(const json::object& reply)> done);

/// Asks again for an order whose credit never arrived. Returns false if there is none.
bool CollectForgotten();

/// Lets the SDK look for orders that were paid but never delivered, and credits them.
void CheckOrders(Component& owner, Credited credited);

/// Opens today's missions, to which the cards add some, and closes whatever sells pearls above them. While they are still locked, a notice
/// says so.
void ShowMissions();

/// Called before the player leaves a screen where something can be bought: credits what is still open, without showing anything.
void Leave();

}
