#pragma once

#include "platform/ui/widgets.h"

// Elements that most screens use. Their templates are in ui/pieces.xml.

/// Another name for Label, whose texts are translated: `text="mail/title|Letters"` shows the text with the key "mail/title", or "Letters"
/// if there is none.
using LanguageLabel = Label;

/// An amount of money with its picture. `<Purse id="gold" src="money/gold" click="OnClickGold"/>`
class Purse : public Row {
public:
    void Show(const std::string& amount) { txtCount->text = amount; }
    void Show(const std::string& picture, const std::string& amount);
    const std::string& Amount() const { return txtCount->text; }

    std::string src;
    bool isPlus = true; // shows a plus, as a click leads to a place where the player gets more

private:
    void OnCreate() override;

    Ref<Image> icon, plus;
    Ref<Label> txtCount;
};
