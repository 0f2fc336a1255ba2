#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

/// Shows a list page by page, with two buttons and the number of the page. The screen draws what belongs to the page:
///
///     <Pager id="pages" num="20" turned="DrawPage"/>
///     pages->setData(records);                                   // calls DrawPage, which asks
///     for (const Ptr<User_item>& item : pages->Page<Ptr<User_item>>()) ...
class PageManage : public Row {
public:
    /// Sets the list, and begins with its first page or stays at the present one. If the list has become shorter, that is at most its
    /// last page.
    template <class T>
    void setData(const std::vector<T>& items, bool isResetPage = true)
    {
        all_.assign(items.begin(), items.end());
        Go(isResetPage ? 0 : current_);
    }

    /// Shows the page that contains this entry.
    void Show(size_t place) { Go(int32_t(place) / num); }
    void Redraw() { Go(current_); }

    int32_t PageMax() const { return std::max(fewest, (int32_t(all_.size()) + num - 1) / num); }
    /// Returns the entries of the present page, and those of all pages.
    template <class T> std::vector<T> Page() const { return Part<T>(size_t(current_ * num), size_t(num)); }
    template <class T> std::vector<T> All() const { return Part<T>(0, all_.size()); }

    int32_t num = 1; // how many entries a page has
    int32_t fewest = 1; // how many pages an empty list has: 1 shows "1/1", and 0 shows "0/0"
    Signal<> turned; // emitted when another page, or other entries, must be drawn

private:
    template <class T>
    std::vector<T> Part(size_t from, size_t count) const
    {
        std::vector<T> part;
        for (size_t i = from; i < std::min(from + count, all_.size()); ++i)
            if constexpr (std::same_as<T, Any>)
                part.push_back(all_[i]);
            else
                part.push_back(*all_[i].template Value<T>());
        return part;
    }
    void Go(int32_t page);
    void OnClickLeft() { Go(current_ - 1); }
    void OnClickRight() { Go(current_ + 1); }

    Ref<Button> btnLeft, btnRight;
    Ref<Label> txtPage; // such as "2/5"
    std::vector<Any> all_;
    int32_t current_ = 0;
};
