#pragma once

#include "platform/any.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiview.h"

/// How screens and cells hold a T: records are shared and may be none, everything else is a value.
template <class T>
struct Bound {
    static constexpr bool isRecord = std::is_class_v<T> && !std::same_as<T, std::string> && !isVector<T> && !isPtr<T>;
    using Type = std::conditional_t<isRecord, Ptr<T>, T>;

    static bool IsNone(const Type& data)
    {
        if constexpr (isRecord || isPtr<T>)
            return !data;
        else if constexpr (std::is_class_v<T>)
            return data.empty();
        else
            return false;
    }

    /// From what a screen was opened with or a list holds. Anything else than a T throws.
    static Type From(const Any& given)
    {
        if constexpr (isRecord) {
            if (const auto record = given.Record<T>(); record || !given)
                return record;
        } else {
            if (const T* value = given.Value<T>())
                return *value;
            if (std::is_class_v<T> && !given)
                return {};
        }
        throw std::invalid_argument("the data is no " + TypeName(typeid(T)));
    }
};

/// A name of one's own for a group of assets, made at its first use: `LoadManager::LoadAssetBundle(pack, assetId())`.
class AssetId {
public:
    const std::string& operator()();
    void operator()(std::string id) { id_ = std::move(id); }

private:
    std::string id_;
};

/// The class beside a screen's UIView. Its hooks run when the view comes and goes. A screen that shows one T, such
/// as a hero, derives from UIViewController<T>, the others from UIViewController<>.
template <class T = void>
class UIViewController;

template <>
class UIViewController<void> : public Component {
public:
    Ref<UIView> view;
    AssetId assetId;

    /// The phone's back button, or Escape, while this screen is the topmost. It closes.
    virtual void OnBackKey();

protected:
    void OnCreate() override { SetUpCallback(); }
    void SetUpCallback();

    virtual void OnBeforeShow() { }
    virtual void OnAfterShow() { }
    virtual void OnBeforeHide() { }
    virtual void OnAfterHide() { }
    /// What the screen was opened with; it stays there until the view is gone.
    virtual Any GetPinelineData() const;
    /// Runs `take`. A screen that fails to take its data closes again: the player must not stand before an empty window.
    void TakeOrClose(const std::function<void()>& take);
};

/// Shows one T: `UpdateUI` draws `Data()` whenever it is set.
template <class T, class Base>
class DataBound : public Base {
public:
    using Type = typename Bound<T>::Type;

    const Type& Data() const { return data; }
    void Data(Type value)
    {
        data = std::move(value);
        Bound<T>::IsNone(data) ? UpdateUINull() : UpdateUI();
    }

protected:
    virtual void UpdateUI() { }
    virtual void UpdateUINull() { }

    Type data {};
};

/// Each opening sets the data.
template <class T>
class UIViewController : public DataBound<T, UIViewController<void>> {
protected:
    void OnBeforeShow() override
    {
        this->TakeOrClose([this] { this->Data(Bound<T>::From(this->GetPinelineData())); });
    }
};

/// A cell or a part of a screen that shows one T. Lists set it by themselves.
template <class T>
class UIDataController : public DataBound<T, Cell> {
public:
    void Show(const Any& given) override { this->Data(Bound<T>::From(given)); }
    /// Whatever else its owner may want to know of it.
    virtual Any GetOther() const { return {}; }

    AssetId assetId;
};
