#pragma once

#include "platform/ui/ui.h"

#include <string>
#include <vector>

/// Examines everything that the interface shows at this moment, and describes what no player should see. Each fault names the
/// view, the element and the line of its template:
///
///     Options/txtName (Options.xml:12): "Marisol of the Ha…" is cut off
///
/// Kinds of faults, by the words that a template excuses them with. `<Label id="txtName" meant="cut"/>` excuses the element
/// and everything in it:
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

/// How many texts and pictures of a view can be seen now.
int32_t CountSeen(Ui& ui, const View& view);

/// The template that made an object, when the object is its root; else nothing.
std::string TemplateOf(const GameObject& object);

/// Remembers which line of which template made an object. To be called once a program, before the screens are made.
void RememberOrigins();
