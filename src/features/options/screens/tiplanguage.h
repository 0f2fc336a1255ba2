#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uicontroller.h"

/// A language in the list from which the player chooses.
struct LanguageListLabelVo {
    std::string name, key; // such as "English" and "en"
    int32_t sort = 0;
    bool isShow = true;
};

struct LanguageList {
    std::vector<LanguageListLabelVo> language;
};

/// The window in which the player chooses a language.
class TipLanguage_Cover : public ClosesOnBack {
public:
    static void Show();
    void OnBackKey() override { OnClickClose(); }

private:
    void OnStart() override;
    void OnPick(int32_t row);
    void OnClickClose() { object->Destroy(); }

    Ref<List> list;
};

class TipLanguage_CoverCell : public Cell {
public:
    void Show(const Any& data) override;

private:
    Ref<Label> txtName;
    Ref<Image> mark;
};
