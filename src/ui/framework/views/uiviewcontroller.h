#pragma once

#include "platform/any.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiview.h"

/// How screens and cells store a T: records are shared pointers that may be null, all other types are stored by value.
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

    /// Converts the argument of a screen or the row of a list. Throws if it isn't a T.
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

/// A unique name for a group of assets, created at its first use: `LoadManager::LoadAssetBundle(pack, assetId())`.
class AssetId {
public:
    const std::string& operator()();
    void operator()(std::string id) { id_ = std::move(id); }

private:
    std::string id_;
};

/// The base class of screen controllers, which are components beside the screen's UIView. Its callbacks run when the view is
/// shown and hidden. A screen that shows one T, such as a hero, derives from UIViewController<T>, others from
/// UIViewController<>.
template <class T = void>
class UIViewController;

template <>
class UIViewController<void> : public Component {
public:
    Ref<UIView> view;
    AssetId assetId;

    /// Called for the phone's back button or Escape while this screen is the topmost. It closes the screen.
    virtual void OnBackKey();
    /// Returns the argument with which a page opens when the player comes back to it. Called when it closes. Its tabs and lists come back
    /// by themselves.
    virtual Any LeftWith() const { return {}; }

protected:
    void OnCreate() override { SetUpCallback(); }
    void SetUpCallback();

    virtual void OnBeforeShow() { OnRecordsChanged(); }
    virtual void OnAfterShow() { }
    virtual void OnBeforeHide() { }
    virtual void OnAfterHide() { }
    /// Draws what depends on the player's records, such as prices, counts and conditions. Called when the screen opens, and while it shows
    /// whenever a reply or push has changed them. Must not scroll, choose or ask the server.
    virtual void OnRecordsChanged() { }
    /// Returns the argument with which the screen was opened.
    virtual Any GetPinelineData() const;
    /// Calls `take`, and closes the screen if that throws, because the window would be empty.
    void TakeOrClose(const std::function<void()>& take);

private:
    void HearNews();
};

/// Shows one T. `UpdateUI` is called whenever `Data()` is set.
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

/// A screen whose data is set each time it opens.
template <class T>
class UIViewController : public DataBound<T, UIViewController<void>> {
public:
    Any LeftWith() const override { return Bound<T>::IsNone(this->data) ? Any() : Any(this->data); }

protected:
    void OnBeforeShow() override
    {
        this->TakeOrClose([this] { this->Data(Bound<T>::From(this->GetPinelineData())); });
    }
};

/// A cell or a part of a screen that shows one T. Lists set the data automatically.
template <class T>
class UIDataController : public DataBound<T, Cell> {
public:
    void Show(const Any& given) override { this->Data(Bound<T>::From(given)); }
    /// Returns additional data for its owner.
    virtual Any GetOther() const { return {}; }

    AssetId assetId;
};
