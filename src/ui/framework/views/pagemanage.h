#pragma once

#include "platform/ui/widgets.h"

/// The elements of a pager: two buttons, the text between them, and the screen that fills its cells.
template <class T>
struct PageMaangeVO {
    Ref<Widget> btnLeft, btnRight;
    Ref<Label> txtPage; // "2/5"
    int32_t num = 1; // entries on a page
    std::function<void(const std::vector<T>&)> updatePage;
    int32_t fewest = 1; // pages of an empty list: "1/1", or "0/0" with 0
};

/// Handles the buttons of a pager.
class PageButtons : public Component {
public:
    std::function<void(int32_t by)> turn;

    void Left() { turn(-1); }
    void Right() { turn(1); }
};

/// Shows a list page by page. It is a member of the screen.
template <class T>
class PageManage {
public:
    explicit PageManage(PageMaangeVO<T> settings)
        : vo(std::move(settings))
    {
        buttons_ = vo.btnLeft->object->template Add<PageButtons>();
        buttons_->turn = [this](int32_t by) { Go(pageCurr + by); };
        vo.btnLeft->click.Add(*buttons_, &PageButtons::Left);
        vo.btnRight->click.Add(*buttons_, &PageButtons::Right);
    }
    ~PageManage()
    {
        if (buttons_)
            buttons_->Destroy(When::Now);
    }
    PageManage(const PageManage&) = delete;
    PageManage& operator=(const PageManage&) = delete;

    /// Sets the list. If it has become shorter, the current page is at most its last page.
    void setData(std::vector<T> items, bool isResetPage = true)
    {
        listData = std::move(items);
        Go(isResetPage ? 0 : pageCurr);
    }

    /// Turns to the page with that entry.
    void Show(size_t place) { Go(int32_t(place) / vo.num); }
    void Redraw() { Go(pageCurr); }

    const std::vector<T>& All() const { return listData; }
    int32_t PageMax() const { return std::max(vo.fewest, (int32_t(listData.size()) + vo.num - 1) / vo.num); }

private:
    void Go(int32_t page)
    {
        pageCurr = std::clamp(page, 0, std::max(0, PageMax() - 1));
        const auto from = listData.begin() + std::min(ptrdiff_t(listData.size()), ptrdiff_t(pageCurr) * vo.num);
        const auto to = from + std::min(listData.end() - from, ptrdiff_t(vo.num));
        vo.txtPage->text = std::to_string(std::min(pageCurr + 1, PageMax())) + "/" + std::to_string(PageMax());
        vo.btnLeft->grey = pageCurr == 0;
        vo.btnRight->grey = pageCurr + 1 >= PageMax();
        if (vo.updatePage)
            vo.updatePage(std::vector<T>(from, to));
    }

    PageMaangeVO<T> vo;
    std::vector<T> listData;
    int32_t pageCurr = 0;
    Ref<PageButtons> buttons_;
};
