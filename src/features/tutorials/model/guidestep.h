#pragma once

#include "platform/text/library.h"

#include <string>
#include <vector>

/// One step of a tutorial or a guide: what it points at, what it says, and which news from the screens lead on.
///
///     guide Weak221
///       step on=Press target="view RideDressUpV2" strict=true unfold=true
///       step on=WeakNextBtn say=guide/ride taps=1
struct GuideStep {
    /// Whether it waits for these news.
    bool Awaits(std::string_view news) const { return on.empty() || IsIn(on, news); }
    static bool IsIn(const std::string& keys, std::string_view news);

    std::string on; // the keys of these news, with commas; none means any
    std::string ignores; // news that neither lead on nor end a guide
    /// The element, by its path of ids, such as "FormationV2/btnFight", or several with "|", of which the first counts that shows; "view
    /// Mission" is the button that opens this screen, "card 1029" the card of that hero, "mode Ladder" that one of the trials, "filled
    /// bag" the last thing in there that the player has, "weakest HeroPanel/potions" the first, of which the least is wasted, "better bag"
    /// the first piece of equipment in there that is better than the worn one, "goods Exchange/list" the first thing there that the player
    /// can pay with gold, "best tbView" the most precious thing in a list, "skilled hero" a hero whose skills can rise, and "mission" the
    /// first row of the story on the main screen. Empty: nothing is pointed at.
    std::string target;
    std::string say; // the id of a text
    std::string sound;
    std::string opens; // a screen
    std::string button; // the id of a text: on a second button in the bubble, whose press is news, too: "WeakTipMsgBtn"
    std::string leads; // the screen that this button opens in place of the others
    std::vector<float> at; // without a target: the finger stands there, so far to the right of the screen's middle and below it
    std::vector<float> arrow; // an arrow stands so far from the middle of the target, or of the screen
    float turn = 0, size = 1; // it points to the right unless it is turned, clockwise in degrees
    float delay = 0; // seconds before it shows
    float seconds = 0; // in a battle, after which it is over by itself
    bool pause = false; // a battle stands still meanwhile
    bool dark = false; // all but the target is dark
    bool round = false; // and the bright place is a circle
    bool free = false; // everything can be touched meanwhile
    bool corner = false; // the words stand at the top left, because everything near the target matters
    float aside = 0; // the words stand so far to the left of the target, because what lies above it is needed, too
    bool finger = true;
    bool strict = false; // other news don't end the guide
    bool own = false; // in a guide: news count only if they come from the target
    bool stays = false; // in a guide: it goes on here after a change of the scene
    bool last = false; // nothing shows after it, until more news come
    bool unfold = false; // the main screen's menu opens for it
    bool force = false; // in a guide: only the target can be touched
    int32_t heroes = -1; // in a guide to a mode of fighting: left out if more of them stand in its line-up
    int32_t joins = 0; // in the tutorial: left out if the hero of this number stands in the line-up already
    int32_t taps = 0; // on the button in the bubble, until that is news: "WeakNextBtn"

    // In a battle
    std::string items; // templates that show meanwhile (see battle/modes/opening/lessonitems.h), and have the words then
    std::string mark; // a template that stands on the ground meanwhile
    bool idle = false; // buttons don't react
    bool clickEnd = false; // a tap on an item hides the step, which goes on only when it is done
    bool clickComplete = false; // a tap ends it
    int32_t next = 0; // the number of the step that follows, counted from 1; 0: the one below
};

/// The steps of one tutorial or guide, as read from a content text.
struct GuidePlan {
    static constexpr std::string_view kind = "guide";

    explicit GuidePlan(const text::Line& line);
    void Check() const { }

    std::vector<GuideStep> steps;
    /// Screens that close when a mission begins the guide, so that its first button can be seen: `views HeroPet,DressUp`.
    std::vector<std::string> views;
};

extern text::Library<GuidePlan> guides;
