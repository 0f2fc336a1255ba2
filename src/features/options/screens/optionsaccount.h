#pragma once

#include "boot/account/accountform.h"

/// The forms for changing the password, and for visitors who want to register an account.
class OptionsAccount : public AccountForm {
public:
    enum class Form { Password, Visitor };
    /// Shows one of the two forms, with empty fields.
    void Show(Form form);
    bool IsRegistering() const { return conRegisterVisitor->Shown(); }

    /// Emitted when the player presses the back button, or when the form has succeeded.
    Signal<> closed;

private:
    std::string TextOf(int32_t id) const override;
    int32_t NoAnswer() const override { return 8033; } // "The check failed. Please try again."
    void Close() { closed(); }

    void OnChangeOldWd();
    void OnChangeNewWd();
    void OnChangeNewEntWd();
    void OnChangePwd();

    void OnInputCheckRegisterAccount();
    void OnInputCheckRegisterPassword();
    void OnInputCheckRegisterPassword2();
    void OnInputCheckRegisterEmail();
    void OnClickRegisterVisitor();

    void Changed(const std::string& password);

    Ref<Column> conChangePwd, conRegisterVisitor;
    Ref<FormField> changeOld, changeNew, changeNew2;
    Ref<FormField> registerAccount, registerPassword, registerPassword2, registerEmail;
    Ref<Toggle> togIsAgree;
};
