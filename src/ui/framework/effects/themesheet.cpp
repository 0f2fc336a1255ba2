/*
 * Fills four containers with one sample for each colour, font, frame and shape of the current
 * theme. The names come from the theme itself, so new definitions need no change here. The samples
 * are built once, in OnStart.
 */
#include "ui/framework/effects/themesheet.h"

#include "platform/ui/theme.h"

DESCRIBE(ThemeSheet, colors, fonts, frames, shapes)

using theme::Theme;

namespace {

// Adds the name as a child of the sample. Fonts don't need it, as their sample text contains the
// name.
void NameIt(Widget& thing, const std::string& name)
{
    const auto label = thing.AddChild<Label>();
    label->text = name;
    label->font = "tiny";
    label->align = layout::Align::Center;
}

}

void ThemeSheet::OnStart()
{
    const Theme& all = theme::Current();
    for (const std::string& name : all.Names(Theme::Kind::Color)) {
        const auto box = colors->AddChild<Box>();
        box->h = 20;
        box->frame = "tag";
        box->tint = all.ColorOf(name);
        NameIt(*box, name);
    }
    for (const std::string& name : all.Names(Theme::Kind::Font)) {
        const auto label = fonts->AddChild<Label>();
        label->font = name;
        // The digits and the Chinese character show how a font draws more than Latin letters, as
        // in "tiny 123 海".
        label->text = name == "logo" ? "<size=40>logo</size>" : name + " 123 海";
    }
    for (const std::string& name : all.Names(Theme::Kind::Frame)) {
        const auto box = frames->AddChild<Box>();
        box->h = 44;
        box->frame = name;
        box->tint = all.ColorOf("sky");
        NameIt(*box, name);
    }
    for (const std::string& name : all.Names(Theme::Kind::Shape)) {
        const auto cell = shapes->AddChild<Column>();
        const auto image = cell->AddChild<Image>();
        image->src = "any/" + name;
        image->size = 40;
        NameIt(*cell, name);
    }
}
