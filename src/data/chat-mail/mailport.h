#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/social/rows.h"
#include "net/socketcontroller.h"

#include <functional>
#include <map>
#include <set>

struct User_mail;

/// The player's mails. Their states change with the server's replies, and `onValueChanged` is emitted.
class MailBLL : public Port {
public:
    enum Status : int32_t { Unread, Read, Taken, Deleted };
    using Done = std::function<void()>;

    /// Replaces all mails, and the templates that they refer to, by those in a reply.
    void GetMails_cb(const json::value& value, Done answer = {});

    // Requests to the server. `answer` is called when the mails have their new states, but not if the server refuses.
    void GetMails(Done answer, Curtain curtain = Curtain::Show);
    /// Tells the server that the player has read a mail.
    void ReadMail(int32_t id, Done answer);
    void GetMailPrize(int32_t id, Done answer);
    /// Claims the prizes of all mails.
    void OneKeyGetMail(Done answer);
    /// Deletes one mail, or several whose ids are separated by commas.
    void DelMail(const std::string& ids, Done answer);

    /// Changes the state of all mails whose ids are in the text.
    void UpdataStatus(std::string_view ids, Status status);
    /// Sorts the mails by state, new ones first, and then by the time of expiry, the latest first.
    void sortUserMailList();

    /// Returns whether a mail needs a red dot, because it is unread or contains prizes to claim.
    static bool IsMailRed(const User_mail& mail);
    /// Returns whether a mail contains prizes that haven't been claimed.
    static bool HasPrizes(const User_mail& mail);
    /// Returns whether a mail has expired.
    static bool IsOver(const User_mail& mail);

    /// Shows a red dot if a list from the server contains new mails. The list isn't loaded.
    void CheckForMail(const json::value& list);

    Signal<> onValueChanged;
    RecordList<User_mail> queue;
    /// The templates with texts and prizes that many mails have in common, by id.
    std::map<int32_t, Ptr<Base_mail>> base_mail;

private:
    void Ask(std::string_view request, json::object params, std::function<void(MailBLL& port, const json::object& reply)> take,
        Curtain curtain = Curtain::Show);
    void TakeDeleted(const json::object& reply);
    void Changed();

    std::set<int32_t> checked_; // the ids of the mails that CheckForMail has checked
};
