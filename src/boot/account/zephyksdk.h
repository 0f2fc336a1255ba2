#pragma once

#include "sdk/isdk.h"
#include "platform/ui/widgets.h"

namespace sdk {

class LoginPanel;

/// An implementation of ISDK that uses the account service, with its own login panel.
class ZephykBaseSDK : public Component, public ISDK {
public:
    void Init() override;
    Reply Login(const std::string& userName, const std::string& pass, Answered callBack) override;
    /// Opens the service's web page for a forgotten password.
    void ResetPass() override;
    Reply Register(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack) override;
    Reply AddEmail(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack) override;
    /// Registers a guest's account. Blocks the program until the service replies.
    Reply Register1() override;
    void onLogin(const json::object& data) override;
    void addOnLogin(Answered callback) override { onLoginF = std::move(callback); }
    void setShow(bool bl) override;
    void cleanObj() override { curUI = nullptr; }
    /// Opens the service's web page for the account, where the player must log in.
    Reply editProfile(const std::string& newPass, const std::string& email) override;

    std::string host; // address of the account service

private:
    void OnDestroy() override;

    struct Request {
        std::string apiName;
        std::vector<std::pair<std::string, std::string>> values;
        Answered callBack;
        int32_t tryingTimes = 0;
    };
    Reply Send(
        std::string apiName, const std::string& userName, const std::string& pass, std::optional<std::string> email, Answered callBack);
    void Call(Request request);
    void wwwwCallBack(Request request, const std::string& text);
    std::string Page(std::string_view name) const;

    std::string userNameStr, passwordStr; // name and password in the latest request
    Answered onLoginF;
    Ref<LoginPanel> curUI;
    bool isWaiting_ = false;
};

class ZephykSDK : public ZephykBaseSDK { };

class ZephykTWSDK : public ZephykBaseSDK {
public:
    std::string getChannelID() const override { return "2"; }
};

class LoginPanel : public Box {
public:
    Ref<ZephykBaseSDK> sdk;

private:
    void OnClickLogin();
    void OnClickRegister();
    void OnClickAddEmail();
    void OnClickResetPass() { sdk->ResetPass(); }

    Ref<Input> inputUserName, inputPassword, inputEmail;
};

}
