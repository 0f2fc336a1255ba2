#pragma once

#include "sdk/isdk.h"

namespace sdk {

/// Without any server: this device is the account.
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
