#pragma once

#include "platform/ui/widgets.h"
#include "sdk/sdk.h"

/// One line of an account form: what is typed, a mark whether it is right, and a word about it.
class FormField : public Column {
public:
    enum class Mark : uint8_t { None, Valid, Invalid, Checking };

    const std::string& Text() const { return input->text; }
    void Text(const std::string& text) { input->text = text; }
    void Locked(bool isLocked) { input->touch = isLocked ? Touchable::Off : Touchable::On; }
    /// Empties the field and hides its message.
    void Clear();
    void Show(Mark mark);
    void Remind(const std::string& text);
    void Warn(const std::string& text);
    /// Says what the account has already, in red as it can't be changed, or what may still be given.
    void Settle(bool isSet, const std::string& text);

    Caption hint;
    bool secret = false;
    int32_t longest = 24;
    /// `check`: the player has typed something and looks elsewhere. `entered`: Enter, which sends the form.
    Signal<> check, entered;
    /// The field that repeats this one. It is checked again after each change here.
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

/// Sends a verification code, and then not again for a minute.
class CodeButton : public Button {
public:
    /// "60 s", "59 s" ... and at last `again`.
    void Wait(const std::string& unit, const std::string& again);

private:
    void OnFrame() override;

    std::string unit_, again_;
    double until_ = 0; // 0: it can be pressed. The time goes on while another form shows.
};

/// What all account forms share: their fields are checked by the same rules, here and by the account service.
class AccountForm : public Component {
protected:
    enum class As : uint8_t { Nothing, Tip, Plain, Red };
    struct Say {
        As as = As::Nothing;
        int32_t text = 0;
    };
    static constexpr Say Tip(int32_t text) { return { As::Tip, text }; }
    static constexpr Say Plain(int32_t text) { return { As::Plain, text }; }
    static constexpr Say Red(int32_t text) { return { As::Red, text }; }

    /// Asks the account service about a text.
    using Ask = std::function<void(Component& asks, const std::string& text, SDK::Done success, SDK::Failed fail)>;
    struct Rule {
        Ref<FormField> field;
        bool isRight = false;
        Say fails;
        Say passes {}; // when nobody is asked, or the service agrees
        Ask ask {};
        As refused = As::Tip; // how the service's own words are shown
        Ref<FormField> clears {}; // forgets what was said about another field
    };
    void Check(const Rule& rule);
    /// What is said of a field: when it is wrong, when it is right, and how the service's own words are shown.
    struct Words {
        Say fails, passes {};
        As refused = As::Red;
    };
    void CheckPassword(Ref<FormField> field, const Words& words);
    void CheckRepeated(Ref<FormField> field, Ref<FormField> first, const Words& words);
    void Refused(const json::object& failure);
    /// The service's own words.
    std::string WhyNot(const json::object& failure) const;

    static bool IsMobile(std::string_view text);
    static bool IsEmail(std::string_view text);
    /// An address that need not be given.
    static bool IsNoEmail(std::string_view text) { return !text.empty() && !IsEmail(text); }
    static bool Has(std::string_view text, size_t least, size_t most = SIZE_MAX);

    /// The words of the login screen, or those of the game.
    virtual std::string TextOf(int32_t id) const = 0;
    virtual int32_t NoAnswer() const = 0;

private:
    void Tell(Ref<FormField> field, const Say& say);
    void Tell(Ref<FormField> field, As as, const std::string& text);
};
