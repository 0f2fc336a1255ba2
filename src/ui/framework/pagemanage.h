#pragma once

#include "platform/ui/widgets.h"

/// Shows a list page by page: two buttons, and "2/5" between them. The screen owns one and fills its cells in `update`.
template <class T>
class PageManage {
public:
    using Items = std::vector<T>;

    PageManage(int32_t num, std::function<void(const Items&)> update) : num_(num), update_(std::move(update)) { }

    /// A shrunk list never leaves the player beyond its last page.
    void setData(Items items, bool isResetPage = true)
    {
        items_ = std::move(items);
        Go(isResetPage ? 0 : page_);
    }
    void onClickLeft() { Go(page_ - 1); }
    void onClickRight() { Go(page_ + 1); }

    int32_t Pages() const { return std::max(1, (int32_t(items_.size()) + num_ - 1) / num_); }
    int32_t Page() const { return page_; }
    std::string Text() const { return std::to_string(page_ + 1) + "/" + std::to_string(Pages()); }

private:
    void Go(int32_t page)
    {
        page_ = std::clamp(page, 0, Pages() - 1);
        const auto from = items_.begin() + std::min(ptrdiff_t(items_.size()), ptrdiff_t(page_) * num_);
        const auto to = from + std::min(items_.end() - from, ptrdiff_t(num_));
        update_(Items(from, to));
    }

    int32_t num_;
    std::function<void(const Items&)> update_;
    Items items_;
    int32_t page_ = 0;
};
