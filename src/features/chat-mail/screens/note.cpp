#include "features/chat-mail/screens/note.h"

#include "data/base/dataport.h"
#include "data/chat-mail/noteport.h"
#include "data/unlocks/openfunc.h"
#include "platform/world.h"
#include "ui/common/getway/tipgoto.h"

DESCRIBE(Note, txtMain, speed)
DESCRIBE(NoteUIController)

void Note::OnCreate() { alpha = 0; }

/// Moves the running text. When it has left the strip, the next one follows, or the strip fades out.
void Note::OnFrame()
{
    // the number of the news strip in the table of the game's features
    constexpr int32_t newsLine = 361;
    if (width_ > 0) {
        txtMain->shift.x -= speed * world.clock.Delta();
        if (txtMain->shift.x > -width_)
            return;
        width_ = 0;
    }
    if (!OpenFunc::IsOpen(newsLine))
        return;
    DataPort::note->Update();
    if (const std::string text = DataPort::note->Next(); !text.empty())
        RunShow(text);
    else if (isShown_)
        MainView(false);
}

/// Lets a text run across the strip.
void Note::RunShow(const std::string& text)
{
    txtMain->text = text;
    txtMain->w = {};
    width_ = txtMain->Wanted().x;
    txtMain->w = width_; // The label is as wide as its text, even if that is longer than the strip.
    txtMain->shift.x = Place().w;
    MainView(true);
}

/// Fades the strip in or out.
void Note::MainView(bool isShown)
{
    isShown_ = isShown;
    world.tweens.Kill(*this);
    world.tweens.To(*this, &Widget::alpha, isShown ? 1.f : 0.f, 0.25);
}

void NoteUIController::OnEnable() { TipGoto::SetShowHide(true); }
void NoteUIController::OnDisable() { TipGoto::SetShowHide(false); }
