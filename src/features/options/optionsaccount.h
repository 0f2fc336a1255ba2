#pragma once

#include "platform/ui/widgets.h"

/// The forms for a new password, and for visitors who want an account of their own.
class OptionsAccount : public Component {
public:
    enum class Form { Password, Visitor };
    void Show(Form form);

    /// Back was pressed, or everything is done.
    Signal<> closed;

private:
    enum class Check { None, Correct, Wrong, Asking };
    void ViewCheck(size_t row, Check check, const std::string& reminder = "");
    void Close();

    // A mark beside each input tells what is still wrong with it.
    void OnChangeOldWd();
    void OnChangeNewWd();
    void OnChangeNewEntWd();
    void OnChangePwd();
    void Changed(const std::string& password);

    void OnInputCheckRegisterAccount();
    void OnInputCheckRegisterPassword();
    void OnInputCheckRegisterPassword2();
    void OnInputCheckRegisterEmail();
    void OnClickRegisterVisitor();

    Ref<Column> conChangePwd, conRegisterVisitor;
    std::vector<Ref<Input>> inputsChgPwd, inputsRegister;
    std::vector<Ref<Image>> errorsChgPwd, registerChecks;
    std::vector<Ref<Label>> registerReminders;
    Ref<Toggle> togIsAgree;
};
