#include "boot/account/accountform.h"

#include "game/func.h"
#include "platform/regex/regex.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(FormField, hint, secret, longest, check, entered, input, mark, reminder)
DESCRIBE(CodeButton)

// ---- Fields ----

void FormField::OnCreate()
{
    input->hint = hint;
    input->secret = secret;
    input->longest = longest;
    input->left.Add(*this, &FormField::OnLeft);
    input->entered.Add(*this, &FormField::OnEntered);
    Show(Mark::None);
    Remind("");
}

/// Called when the player leaves the field. If the text has changed, it is checked.
void FormField::OnLeft()
{
    if (!Shown() || std::exchange(checked_, input->text) == input->text)
        return;
    check();
    if (repeated && !repeated->Text().empty())
        repeated->check();
}

void FormField::OnEntered()
{
    OnLeft();
    entered();
}

void FormField::Show(Mark status)
{
    const std::array pictures { "", "ui/check", "ui/wrong", "ui/wheel" };
    mark->Shown(status != Mark::None);
    mark->src = pictures.at(size_t(status));
}

void FormField::Clear()
{
    input->text.clear();
    checked_.clear();
    Show(Mark::None);
    Remind("");
}

void FormField::Remind(const std::string& text)
{
    reminder->Shown(!text.empty());
    reminder->text = text;
}

void FormField::Warn(const std::string& text)
{
    Remind("<color=red>" + text + "</color>");
    Show(Mark::Invalid);
}

void FormField::Settle(bool isSet, const std::string& text)
{
    Remind(isSet ? "<color=red>" + text + "</color>" : text);
    Show(Mark::None);
}

// ---- Verification codes ----

void CodeButton::Wait(const std::string& unit, const std::string& again)
{
    touch = Touchable::Off;
    grey = true;
    unit_ = unit;
    again_ = again;
    until_ = world.clock.Now() + 60;
}

void CodeButton::OnFrame()
{
    if (until_ <= 0)
        return;
    const double left = until_ - world.clock.Now();
    text = left > 0 ? fmt::format("{:.0f}{}", std::ceil(left), unit_) : again_;
    if (left > 0)
        return;
    touch = Touchable::On;
    grey = false;
    until_ = 0;
}

// ---- Rules ----

bool AccountForm::IsMobile(std::string_view text) { return Func::isMobile(text); }

bool AccountForm::IsEmail(std::string_view text)
{
    static const regex::Pattern pattern(R"(^\s*[^\s@]+@([^\s@.]+\.)+[^\s@.]{2,}\s*$)");
    return pattern.In(text);
}

bool AccountForm::Has(std::string_view text, size_t least, size_t most)
{
    const size_t length = values::Utf16Length(text);
    return length >= least && length <= most;
}

/// Checks the text of a field: first on this device and then, if the rule has a question for it, on the server.
void AccountForm::Check(const Rule& rule)
{
    if (!rule.isRight) {
        rule.field->Show(FormField::Mark::None); // an earlier text may have been marked as right
        return Tell(rule.field, rule.fails);
    }
    if (rule.clears)
        rule.clears->Remind("");
    if (!rule.ask)
        return Tell(rule.field, rule.passes);
    rule.field->Show(FormField::Mark::Checking);
    const std::string asked = rule.field->Text(); // if the text changes before the answer arrives, the answer is ignored
    rule.ask(
        *this, asked,
        [self = Ref<AccountForm>(*this), rule, asked] {
            if (rule.field->Text() != asked)
                return;
            rule.field->Show(FormField::Mark::Valid);
            self->Tell(rule.field, rule.passes);
        },
        [self = Ref<AccountForm>(*this), rule, asked](const json::object& failure) {
            if (rule.field->Text() != asked)
                return;
            rule.field->Show(FormField::Mark::Invalid);
            self->Tell(rule.field, rule.refused, self->WhyNot(failure));
        });
}

/// Checks whether a password is long enough.
void AccountForm::CheckPassword(Ref<FormField> field, const Words& words)
{
    Check({ .field = field, .isRight = Has(field->Text(), 6), .fails = words.fails, .passes = words.passes });
}

/// Checks whether a field contains the same text as the first one. It is checked again when the first one changes.
void AccountForm::CheckRepeated(Ref<FormField> field, Ref<FormField> first, const Words& words)
{
    first->repeated = field;
    Check({ .field = field, .isRight = field->Text() == first->Text(), .fails = words.fails, .passes = words.passes });
}

void AccountForm::Tell(Ref<FormField> field, const Say& say) { Tell(field, say.as, say.text ? TextOf(say.text) : ""); }

void AccountForm::Tell(Ref<FormField> field, As as, const std::string& text)
{
    if (as == As::Tip)
        TipPort::ViewSys(text);
    if (as == As::Red)
        field->Warn(text);
    if (as != As::Plain)
        return;
    field->Remind(text);
    field->Show(FormField::Mark::Valid);
}

// The service's own message is in English, so the text for its code has priority.
std::string AccountForm::WhyNot(const json::object& failure) const
{
    if (const std::string words = failure.contains("code") ? SDK::Code2Msg(failure) : ""; !words.empty())
        return words;
    return failure.contains("err") ? values::TextForm(failure.at("err")) : TextOf(NoAnswer());
}

void AccountForm::Refused(const json::object& failure) { TipPort::ViewSys(SDK::Code2Msg(failure)); }
