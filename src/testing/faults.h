#pragma once

#include "platform/ui/ui.h"

#include <string>
#include <vector>

/// Examines everything that the interface shows at this moment, and describes what no player should see. Each fault names the
/// view, the element and the line of its template:
///
///     Options/txtName (Options.xml:12): "Marisol of the Ha…" is cut off
///
/// A template can allow kinds of faults for an element and everything in it: `<Label id="txtName" meant="cut"/>`. The kinds are:
///
///     text     an unknown text id, or a key instead of a text
///     number   a number that isn't rounded: "8.700001"
///     letter   a letter that the font lacks
///     picture  a picture that neither exists as a file nor is drawn by the theme
///     cut      a text that is cut off
///     over     a text over another one
///     outside  a text or control outside the screen or its window
///     empty    a button with neither text nor picture
///     language an English sentence in the Chinese game, or Chinese signs in the English one
std::vector<std::string> FindFaults(Ui& ui);

/// Returns how many texts and pictures of a view are visible now.
int32_t CountSeen(Ui& ui, const View& view);

/// Returns the name of the template that created an object, if the object is the template's root. Otherwise the text is empty.
std::string TemplateOf(const GameObject& object);

/// Starts to record which line of which template creates each object. To be called once in a program, before screens are created.
void RememberOrigins();
