#pragma once

#include "sdk/isdk.h"

namespace sdk {

/// An account service for tests that needs no server: it stores the account on this device.
class TestSDK : public ISDK {
public:
    void Init() override;
    Reply Login(const std::string& userName, const std::string& pass, Answered callBack) override;
    void ResetPass() override { }
    Reply Register(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack) override;
    Reply AddEmail(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack) override;
    Reply Register1() override;
    void onLogin(const json::object& data) override;
    void addOnLogin(Answered callback) override { onLoginF = std::move(callback); }
    void setShow(bool) override { }
    void cleanObj() override { }
    Reply editProfile(const std::string&, const std::string&) override { return {}; }

private:
    Answered onLoginF;
};

}
