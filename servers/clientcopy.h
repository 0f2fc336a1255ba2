#pragma once

#include "servers/ledger.h"

#include <map>

namespace server {

/// What a player's client knows of the player's data, and what it still has to be told.
class ClientCopy {
public:
    explicit ClientCopy(const Ledger& data)
        : data_(data)
    {
    }

    /// Notes a change that the client must be told about.
    void Add(Ledger::Change change);
    /// Notes which records an answer returns itself. What changes them later goes out with the next reply.
    void NoteAnswer(const json::object& own);
    /// Returns the reply to a request: everything that has changed since the last one, and the members that the answer itself returned.
    /// `dayZero` is the time when the present day began, or nullopt for a player without a role.
    json::object Reply(json::object own, std::optional<int64_t> dayZero);
    /// Notes which records a reply contains, for `SendAgain`.
    void NoteSent(const json::object& reply, int64_t now);
    /// Makes the next reply repeat what the recent ones contained, as they may have been lost with the connection.
    void SendAgain(int64_t now);
    /// Makes the next reply say that the player has come for the first time on this day.
    void GreetOnNewDay() { isNewDay_ = true; }
    /// Forgets long values. If the client doesn't know their last changes yet, it later gets these values as a whole.
    void Rest();

private:
    const Ledger& data_;
    std::vector<Ledger::Change> unsent_; // changes that the client hasn't been told yet, with the values that it has
    std::vector<Ledger::Change> answered_; // keys that the current answer returns itself, with the values that it read
    std::map<std::string, int64_t, std::less<>> sentTimes_; // when the client was last told of each key
    int64_t sentDay_ = 0;
    bool isNewDay_ = false;
};

}
