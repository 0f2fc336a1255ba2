#pragma once

#include "platform/ui/widgets.h"

/// The frame of a window over the town or another screen, with a title on a plaque and a cross that closes it:
///
///     <UIView name="Mail" class="MailPanel" look="dialog">
///       <Dialog title="mail/title|Letters" w="620">
///         <List id="list" cell="MailCell" h="300" nothing="mail/empty|No letters yet."/>
///         <Row look="buttons"><Button id="btnGet" look="gold" text="mail/claim|Claim" click="OnClickGet"/></Row>
///       </Dialog>
///     </UIView>
///
/// The cross, a tap beside it and the back key all do the same: the screen's controller gets `OnBackKey`, which closes it
/// unless the controller says otherwise. A dialog within a screen binds `close`, and the back key closes it before the screen.
class Dialog : public Column {
public:
    Caption title; // if it is empty, there is no plaque
    bool isClosable = true; // whether it has a cross; without one, a tap beside it doesn't close it either
    bool isBesideClosed = true; // whether a tap beside it closes it; false where something typed or selected would be lost
    Signal<> close; // if the template binds this, it is called instead of closing the screen
    Signal<> help; // if the template binds this, there is a button with a question mark

protected:
    void OnCreate() override;
    void OnStart() override;
    bool Changed() override;
    bool TakesPress() const override { return true; } // so that a tap on the dialog doesn't count as one beside it

private:
    void Close();
    void Help() { help(); }

    Ref<class DialogHead> head_;
};

/// The elements on the upper edge of a dialog. Its template is in ui/Dialog.xml.
class DialogHead : public Box {
public:
    Ref<Widget> plaque;
    Ref<Label> txtTitle;
    Ref<Button> btnClose, btnHelp;
};
