#pragma once

#include "data/base/port.h"

struct User;
struct User_actionGet;

/// The free action points that can be picked up at certain hours.
class Port_actionGet : public Port {
public:
    Port_actionGet();

    void LoadActionGet(const json::value& value);
    /// Updates the record if a reply with the player's own record contains the fields "actGet" or "actGetTime".
    void OnUserChange(const Ptr<User>& user, const json::value& loaded);

    Ptr<User_actionGet> userActivityAction;
};
