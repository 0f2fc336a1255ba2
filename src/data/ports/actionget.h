#pragma once

#include "data/ports/port.h"

struct User;
struct User_actionGet;

/// The free action points that can be picked up at certain hours.
class Port_actionGet : public Port {
public:
    Port_actionGet();

    void LoadActionGet(const json::value& value);
    /// The same news may come with the player's record.
    void OnUserChange(const Ptr<User>& user, const json::value& loaded);

    Ptr<User_actionGet> userActivityAction;
};
