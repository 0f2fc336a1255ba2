#pragma once

#include "platform/text/library.h"

#include <string>
#include <vector>

/// One step of a tutorial or a guide: the widget that it points at, the text that it shows, and the events for which it waits. Screens
/// report these events by names such as "Press" or "WeakNextBtn".
///
///     guide Weak221
///       step on=Press target="view RideDressUpV2" strict=true unfold=true
///       step on=WeakNextBtn say=guide/ride taps=1
struct GuideStep {
    /// Returns whether the step waits for this event.
    bool Awaits(std::string_view news) const { return on.empty() || IsIn(on, news); }
    static bool IsIn(const std::string& keys, std::string_view news);

    /// The names of the events for which the step waits, separated by commas; empty for any event. In the forced tutorial the step appears
    /// with such an event; in guides and battles it ends with it.
    std::string on;
    std::string ignores; // the names of events that have no effect on a guide
    /// The widget that the step points at; empty for none. It is a path of ids, such as "FormationV2/btnFight". Several paths are separated
    /// by "|", and the first visible widget is used. Some words have special meanings:
    ///
    /// - "view Mission": the button that opens this screen
    /// - "card 1029": the card of this hero
    /// - "mode Ladder": this mode in the list of trials
    /// - "filled bag": the last item in this widget that the player has
    /// - "weakest HeroPanel/potions": the first such item, which wastes the least
    /// - "better bag": the first piece of equipment there that is better than the worn one
    /// - "goods Exchange/list": the cards of the tutorial's hero there, if the player can buy them with gold
    /// - "best tbView": the most valuable item in a list
    /// - "skilled hero": a hero whose skills can be raised
    /// - "mission": the first row of the mission list on the main screen
    std::string target;
    std::string say; // the id of the text in the speech bubble
    std::string sound;
    std::string opens; // the name of a screen that the step opens
    std::string button; // the id of the text on a second button in the speech bubble; pressing it causes the event "WeakTipMsgBtn"
    std::string leads; // the name of the screen that this second button opens, after other screens were closed
    std::vector<float> at; // for a step without a target: the position of the finger, to the right of the screen's middle and below it
    std::vector<float> arrow; // the position of an arrow, relative to the middle of the target or of the screen
    float turn = 0, size = 1; // the arrow's clockwise rotation in degrees (0 points to the right) and its scale
    float delay = 0; // seconds before the step appears
    float seconds = 0; // in a battle: the number of seconds after which the step ends by itself; 0 for never
    bool pause = false; // whether the battle is paused during the step
    bool dark = false; // whether everything but the target is darkened
    bool round = false; // whether the bright area is a circle
    bool free = false; // whether the player can touch everything during the step
    bool corner = false; // whether the speech bubble is at the top left of the screen, so that it covers nothing near the target
    // If above 0: the distance between the target and a speech bubble to its left, which leaves the area above the target free.
    float aside = 0;
    bool finger = true;
    bool strict = false; // whether the guide continues after other events; otherwise they end it
    bool own = false; // in a guide: whether events count only if they come from the target
    bool stays = false; // in a guide: whether the step is shown again after a change of the scene
    bool last = false; // whether the guide is hidden after this step until the next event
    bool unfold = false; // whether the step opens the main screen's menu
    bool force = false; // in a guide: whether only the target can be touched
    // In a guide to a mode of fighting: the step is left out if the mode's line-up has more heroes than this; -1 for never.
    int32_t heroes = -1;
    int32_t joins = 0; // in the tutorial: the step is left out if the hero with this id is in the line-up already
    int32_t taps = 0; // the number of taps on the speech bubble's button after which the event "WeakNextBtn" occurs

    // Only in battles
    std::string items;
    std::string mark; // the name of a template that stands on the ground during the step
    bool idle = false; // whether the battle's buttons are disabled
    bool clickEnd = false; // whether a tap on an item hides the step; the next step still follows only when this one is done
    bool clickComplete = false; // whether a tap on an item ends the step
    int32_t next = 0; // the number of the step that follows, counted from 1; 0 for the next one in the list
};

/// The steps of a tutorial or a guide, which are defined in a text file.
struct GuidePlan {
    static constexpr std::string_view kind = "guide";

    explicit GuidePlan(const text::Line& line);
    void Check() const { }

    std::vector<GuideStep> steps;
    /// The screens that are closed when a mission starts the guide, so that its first button is visible: `views HeroPet,DressUp`.
    std::vector<std::string> views;
};

extern text::Library<GuidePlan> guides;
