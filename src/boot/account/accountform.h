#pragma once

#include "platform/ui/widgets.h"
#include "sdk/sdk.h"

/// One line of an account form: a text field, a mark that shows whether the text is right, and a message about it.
class FormField : public Column {
public:
    enum class Mark : uint8_t { None, Valid, Invalid, Checking };

    const std::string& Text() const { return input->text; }
    void Text(const std::string& text) { input->text = text; }
    void Locked(bool isLocked) { input->touch = isLocked ? Touchable::Off : Touchable::On; }
    /// Empties the field and hides its message.
    void Clear();
    void Show(Mark mark);
    /// Shows a message below the field. Warn shows it in red, and marks the text as invalid.
    void Remind(const std::string& text);
    void Warn(const std::string& text);
    /// Shows a message: in red if the account already has this value, which can't be changed, and otherwise as a hint.
    void Settle(bool isSet, const std::string& text);

    Caption hint;
    bool secret = false;
    int32_t longest = 24;
    /// `check` is sent when the player leaves the field after typing, and `entered` for the Enter key, which submits the form.
    Signal<> check, entered;
    /// The field in which this text must be repeated. It is checked again after each change here.
    Ref<FormField> repeated;

private:
    void OnCreate() override;
    void OnLeft();
    void OnEntered();

    Ref<Input> input;
    Ref<Image> mark;
    Ref<Label> reminder;
    std::string checked_;
};

/// A button that sends a verification code. It is then disabled for a minute.
class CodeButton : public Button {
public:
    /// Disables the button for a minute. It shows the remaining seconds with this unit, such as "59 s", and finally `again`.
    void Wait(const std::string& unit, const std::string& again);

private:
    void OnFrame() override;

    std::string unit_, again_;
    double until_ = 0; // when the button can be pressed again; 0 if it can be now. The countdown continues while another form is shown.
};

/// Base of all account forms. It checks their fields by common rules, on this device and with the account service.
class AccountForm : public Component {
protected:
    /// How a message is shown: as a notice on the screen, or below the field, as a hint or in red.
    enum class As : uint8_t { Nothing, Tip, Plain, Red };
    struct Say {
        As as = As::Nothing;
        int32_t text = 0;
    };
    static constexpr Say Tip(int32_t text) { return { As::Tip, text }; }
    static constexpr Say Plain(int32_t text) { return { As::Plain, text }; }
    static constexpr Say Red(int32_t text) { return { As::Red, text }; }

    /// A request to the account service to check a text.
    using Ask = std::function<void(Component& asks, const std::string& text, SDK::Done success, SDK::Failed fail)>;
    struct Rule {
        Ref<FormField> field;
        bool isRight = false;
        Say fails;
        Say passes {}; // shown if there is no `ask`, or if the service accepts the text
        Ask ask {};
        As refused = As::Tip; // how the service's own message is shown
        Ref<FormField> clears {}; // another field whose message is removed
    };
    void Check(const Rule& rule);
    /// Messages about a field: if it is wrong, if it is right, and how the service's own message is shown.
    struct Words {
        Say fails, passes {};
        As refused = As::Red;
    };
    void CheckPassword(Ref<FormField> field, const Words& words);
    void CheckRepeated(Ref<FormField> field, Ref<FormField> first, const Words& words);
    void Refused(const json::object& failure);
    /// Returns the reason that the service gives for a failure.
    std::string WhyNot(const json::object& failure) const;

    static bool IsMobile(std::string_view text);
    static bool IsEmail(std::string_view text);
    /// Returns whether the text is an invalid e-mail address. An empty one is allowed.
    static bool IsNoEmail(std::string_view text) { return !text.empty() && !IsEmail(text); }
    /// Returns whether the length of the text, in characters, is in this range.
    static bool Has(std::string_view text, size_t least, size_t most = SIZE_MAX);

    /// Returns a text by its number. The login screen and the game have different lists of texts.
    virtual std::string TextOf(int32_t id) const = 0;
    /// Returns the number of the text for failures without a reason, such as a missing answer.
    virtual int32_t NoAnswer() const = 0;

private:
    void Tell(Ref<FormField> field, const Say& say);
    void Tell(Ref<FormField> field, As as, const std::string& text);
};
