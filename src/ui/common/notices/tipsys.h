#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One line of text that slides up, stays for a while and fades.
class TipSysLine : public Box {
public:
    void Show(const std::string& text, double seconds);
    /// Moves the line up to make room for a later one below it.
    void Rise(float way);

private:
    Ref<Label> txtContent;
};

/// The window for short lines of text that disappear by themselves. A new line appears below those that are still visible, so none is lost.
class TipSys : public UIViewController<std::string> {
public:
    /// Shows a line. With `isWait`, the same text is not shown again within two seconds of game time. If `seconds` is 0, the line stays for
    /// two seconds.
    static void Say(const std::string& text, bool isWait, float seconds = 0);

private:
    void UpdateUI() override { Add(data, 0); }
    void OnFrame() override;
    void Add(const std::string& text, float seconds);

    Ref<Column> lines;
    static constexpr size_t Most = 4;
};
