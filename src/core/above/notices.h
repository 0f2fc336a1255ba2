#pragma once

#include "core/above/provided.h"
#include "core/above/tipdialogvo.h"
#include "platform/any.h"
#include "platform/data.h"

class Object;
struct Base_openFunc;
struct TipBuyVo;

namespace above {

/// Tells the player something. TipPort, in ui/common/notices, does that; who may include it calls it directly, as it can do more.
class Notices {
public:
    virtual ~Notices() = default;

    /// Shows a line of text that rises and disappears.
    virtual void Say(const std::string& /*text*/) { }
    /// Shows a notice with one button or, if `isAnswer` is set, a question.
    virtual void Show(TipDialogVo /*dialog*/) { }
    /// Asks a question with the usual two buttons.
    void Ask(const std::string& question, std::function<void()> agreed, std::function<void()> declined = {})
    {
        Show({ .content = question, .isAnswer = true, .onEnter = std::move(agreed), .onCancel = std::move(declined) });
    }
    /// Whether a question is visible or waiting, and hasn't been answered yet.
    virtual bool IsAsked(const std::string& /*question*/) { return false; }
    /// Shows either in front of everything else, even when no screen is open: for errors, and for questions that must be answered.
    virtual void ShowInFront(TipDialogVo /*dialog*/) { }
    /// Shows an error there, with a button that tries again.
    virtual void OfferRetry(const std::string& /*error*/, std::function<void()> /*retry*/) { }
    /// Closes such a question without an answer, because what failed works again.
    virtual void Withdraw(const std::string& /*error*/) { }
    /// Offers the player to buy something.
    virtual void Offer(Ptr<TipBuyVo> /*purchase*/) { }
    /// Shows what the next feature of the game will bring.
    virtual void Preview(Ptr<Base_openFunc> /*feature*/) { }
    /// Shows the tip for a thing, which is given by a record, a table row or an award text.
    virtual void ShowThing(Any /*thing*/) { }
    /// Shows the things in a text like "gold:100,i_1001:5", which the player has just got.
    virtual void ShowAwards(const std::string& /*awards*/) { }
    /// Shows the awards in a reply of the server. Returns whether it has any.
    virtual bool ShowAwardsIn(const json::object& /*reply*/) { return false; }

    /// Shows news about flowers on a banner over the town.
    virtual void Announce(const std::string& /*news*/) { }
    /// Shows what the player's new level brings, if the player hasn't seen it yet.
    virtual void TellLevel() { }

    /// Blocks all touches until Unblock is called, or until the owner is destroyed.
    virtual void Block(Object& /*owner*/) { }
    virtual void Unblock(Object& /*owner*/) { }
};

inline constinit Provided<Notices> notices;

}
