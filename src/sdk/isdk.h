#pragma once

#include "platform/data.h"

#include <functional>
#include <optional>
#include <string>

namespace sdk {

/// An interface to an account service. Functions that finish at once return the reply; others pass it to `callBack`. If the service
/// refuses, the reply contains "err".
class ISDK {
public:
    using Answered = std::function<void(const json::object& reply)>;
    using Reply = std::optional<json::object>;

    virtual ~ISDK() = default;

    virtual void Init() = 0;
    virtual std::string getChannelID() const { return "1"; }
    virtual Reply Login(const std::string& userName, const std::string& pass, Answered callBack) = 0;
    virtual void ResetPass() = 0;
    virtual Reply Register(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack) = 0;
    virtual Reply AddEmail(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack) = 0;
    /// Registers an account with a name that the service generates.
    virtual Reply Register1() = 0;
    /// Handles the reply to a login.
    virtual void onLogin(const json::object& data) = 0;
    virtual void addOnLogin(Answered callback) = 0;
    virtual void setShow(bool bl) = 0;
    virtual void cleanObj() = 0;
    virtual Reply editProfile(const std::string& newPass, const std::string& email) = 0;
};

}
