#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/tables/social.h"
#include "net/socketcontroller.h"

#include <functional>
#include <map>
#include <set>

struct User_mail;

/// The player's letters. Their states follow the server's replies; screens hear of changes by `onValueChanged`.
class MailBLL : public Port {
public:
    enum Status : int32_t { Unread, Read, Taken, Deleted };
    using Done = std::function<void()>;

    /// A list of letters with the templates that they are made of.
    void GetMails_cb(const json::value& value, Done answer = {});

    // Requests. `answer` runs when the letters have their new states; after a refusal it doesn't run.
    void GetMails(Done answer, Curtain curtain = Curtain::Show);
    void ReadMail(int32_t id, Done answer);
    void GetMailPrize(int32_t id, Done answer);
    void OneKeyGetMail(Done answer);
    /// One id, or several parted by commas.
    void DelMail(const std::string& ids, Done answer);

    void UpdataStatus(std::string_view ids, Status status);
    /// New ones first, then those that expire last.
    void sortUserMailList();

    /// The letter has something new, or something to claim.
    static bool IsMailRed(const User_mail& mail);
    /// Returns whether the letter holds prizes that weren't taken yet.
    static bool HasPrizes(const User_mail& mail);
    static bool IsOver(const User_mail& mail);

    /// Looks through a list of letters for news, without loading it.
    void CheckForMail(const json::value& list);

    Signal<> onValueChanged;
    RecordList<User_mail> queue;
    /// Texts and prizes that many letters share, by id.
    std::map<int32_t, Ptr<Base_mail>> base_mail;

private:
    void Ask(std::string_view request, json::object params, std::function<void(MailBLL& port, const json::object& reply)> take,
        Curtain curtain = Curtain::Show);
    void TakeDeleted(const json::object& reply);
    void Changed();

    std::set<int32_t> checked_; // letters that CheckForMail has seen
};
