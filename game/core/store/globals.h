#pragma once

#include <set>
#include <stdexcept>

#include "game/core/events/listeners.h"
#include "game/core/store/conversion.h"
#include "game/core/store/key_table.h"

namespace engine {
class HeldSize;
}

namespace game {

/// A key was set or notified from inside one of its own listeners, or keys mirror each other in a circle.
struct StackOverflowError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The application's one store of values by dotted key. Parts follow each other by listening to keys: setting a key
/// calls its listeners before it returns. For the main thread.
///
///     globals.Set("runtime.lives", 3);
///     int lives = globals.Get<int>("runtime.lives");
///     globals.AddListener("runtime.lives", engine::Bind<&LivesView::OnLives>(this));  // OnLives(int), OnLives()
///
/// Numbers, truth values, texts, dates, enumerations, vectors and colours are held by value. All else is an object,
/// shared and never copied: a read gives the very object that was set. What lives in a scene is set and read as
/// `Ref<T>`, every other object as `std::shared_ptr`, of a record or of one of the collections in `collections.h`,
/// which are kinds of their own: `Array` (fixed rows of values), `List`, `Set`, `Dictionary`, `Queue`.
///
///     globals.Set("runtime.tags", Share(List<std::string>{"park", "bench"}));
///     std::shared_ptr<List<std::string>> tags = globals.Get<List<std::string>>("runtime.tags");
///     void TagsView::OnTags(const std::shared_ptr<List<std::string>>& tags);
///     Ref<Object> player = globals.Get<Ref<Object>>("runtime.player");
///
/// A typed read is never null: what is missing or doesn't convert reads as false, 0, an empty text or a new empty
/// object, which isn't stored. See `conversion.h` for what converts.
class Globals final {
public:
    using OnChange = engine::Callback<void(const engine::Value&)>;
    using BlindOnChange = engine::Callback<void()>;
    using CompositeVariable = engine::Callback<engine::Value()>;

    static Globals& Instance();
    ~Globals();

    /// An unset key gives its placeholder, an object that equals only itself.
    engine::Value Get(std::string_view key);
    template <class T>
    Held<T> Get(std::string_view key);
    /// A computed value isn't evaluated: it comes as the stored object.
    engine::Value GetRaw(std::string_view key);

    /// Calls the key's listeners: first those that take the value, then the blind ones. An exception from one ends this
    /// and reaches the caller; the value stays. Throws `StackOverflowError` inside a listener of the same key.
    void Set(std::string_view key, engine::Value value);
    /// The function is evaluated at each read. With `polling`, the listeners are called once every frame.
    template <std::same_as<CompositeVariable> Computed>
    void Set(std::string_view key, Computed computed, bool polling = true) {
        SetComputed(key, std::move(computed), polling);
    }
    void Notify(std::string_view key);
    /// Are the key's listeners being called? Then it can't be set.
    bool IsNotifying(std::string_view key) const;
    /// Calls nobody. True when the key is gone; one with listeners stays, unset, until the last one goes.
    bool Delete(std::string_view key);

    /// With `init`, the listener is called once at once. A listener whose owner was a thing of a scene goes when that
    /// is destroyed.
    void AddListener(std::string_view key, OnChange listener, bool init = true);
    void AddListener(std::string_view key, BlindOnChange listener, bool init = true);
    /// Takes the value converted to the kind of its argument. Those of one kind run together, where the first one
    /// stands.
    template <class Argument>
    void AddListener(std::string_view key, engine::Callback<void(Argument)> listener, bool init = true);
    void RemoveListener(std::string_view key, const OnChange& listener);
    void RemoveListener(std::string_view key, const BlindOnChange& listener);
    template <class Argument>
    void RemoveListener(std::string_view key, const engine::Callback<void(Argument)>& listener);
    bool HasListener(std::string_view key, const OnChange& listener) const;
    bool HasListener(std::string_view key, const BlindOnChange& listener) const;
    template <class Argument>
    bool HasListener(std::string_view key, const engine::Callback<void(Argument)>& listener) const;

    /// All keys, in no order.
    std::vector<std::string> List() const;
    /// The keys that begin with a text, sorted. Costs what it finds and what was added since the last call.
    std::vector<std::string> ListFrom(std::string_view prefix);
    /// Notifies the polled keys; see `GlobalPolling`.
    void Poll();
    /// Of all keys and values, with the lists and maps that the game puts into the store.
    int64_t SizeIn(engine::HeldSize& held) const;

private:
    /// One for each key and kind of typed listener: a value listener of the key that converts for all of them.
    struct IConverter {
        virtual ~IConverter() = default;
        virtual void OnChange(const engine::Value& value) = 0;
        std::string key;
    };
    template <class Argument>
    struct Converter;

    struct Heard {
        Listeners<const engine::Value&> listeners;
        Listeners<> blindListeners;
        std::vector<std::shared_ptr<IConverter>> converters;
    };
    struct InternalVariable;
    struct ByKey {
        using is_transparent = void;
        bool operator()(const InternalVariable* a, const InternalVariable* b) const;
        bool operator()(const InternalVariable* a, std::string_view b) const;
    };
    using Sorted = std::set<InternalVariable*, ByKey>;
    struct InternalVariable {
        /// The key's text lies right behind the variable, in the same piece of memory.
        static std::unique_ptr<InternalVariable> New(std::string_view key);
        static void operator delete(void* memory) { ::operator delete(memory); }

        std::string_view key;
        engine::Value data = engine::Value::Plain();
        std::unique_ptr<Heard> heard;
        /// Its place among the keys that aren't sorted yet, or `kSorted` and its place among the others.
        uint32_t unsorted = 0;
        Sorted::iterator sorted = {};
        uint32_t uses = 0;
        bool notifying = false;
        bool garbage = false;
        bool removed = false;

        bool HasListeners() const;
        bool CanDelete() const { return garbage && !HasListeners(); }
    };
    static constexpr uint32_t kSorted = UINT32_MAX;
    struct Use;

    InternalVariable& GuarenteeDataReady(std::string_view key);
    const engine::Value& Stored(std::string_view key) { return GuarenteeDataReady(key).data; }
    /// The value itself, or what a computed one gives now.
    static engine::Value Evaluated(const engine::Value& stored);
    Heard& HeardAt(std::string_view key);
    Heard* FindHeard(std::string_view key) const;
    void SetComputed(std::string_view key, CompositeVariable computed, bool polling);
    static void Store(InternalVariable& variable, engine::Value value);
    void Notify(InternalVariable& variable);
    void Remove(InternalVariable& variable);
    template <class Argument>
    static Converter<Argument>* FindConverter(const Heard* heard);

    KeyTable<InternalVariable> variables_;
    game::Set<InternalVariable*> poll_;
    /// Out of the store, but still in use further up the stack.
    std::vector<std::unique_ptr<InternalVariable>> leaving_;
    std::vector<InternalVariable*> unsorted_;
    Sorted sorted_;
};

template <class T>
Held<T> Globals::Get(std::string_view key) {
    const engine::Value& stored = Stored(key);
    if constexpr (BasicKind<T> && !std::is_enum_v<T>)
        if (const T* same = stored.template If<T>()) return *same;
    if constexpr (detail::kIsShared<T>)
        if (auto same = stored.template Object<typename detail::KindOf<T>::Type>()) return same;
    return stored.template If<engine::Value::Shared>() ? Convert<T>(Evaluated(stored)) : Convert<T>(stored);
}

template <class Argument>
struct Globals::Converter final : IConverter {
    using Kind = std::remove_cvref_t<Argument>;

    void OnChange(const engine::Value& value) override {
        while (const auto* dead = listeners.FindDead())
            Instance().RemoveListener<Argument>(key, engine::Callback<void(Argument)>(*dead));
        if (listeners.IsEmpty()) return;
        if constexpr (BasicKind<Kind> && !std::is_enum_v<Kind>)
            if (const Kind* same = value.template If<Kind>()) return listeners(*same);
        listeners(Convert<Kind>(value));
    }

    Listeners<Argument> listeners;
};

template <class Argument>
Globals::Converter<Argument>* Globals::FindConverter(const Heard* heard) {
    if (heard)
        for (const auto& converter : heard->converters)
            if (auto* found = dynamic_cast<Converter<Argument>*>(converter.get())) return found;
    return nullptr;
}

template <class Argument>
void Globals::AddListener(std::string_view key, engine::Callback<void(Argument)> listener, bool init) {
    Heard& heard = HeardAt(key);
    Converter<Argument>* converter = FindConverter<Argument>(&heard);
    if (!converter) {
        const auto made = std::make_shared<Converter<Argument>>();
        converter = made.get();
        converter->key = key;
        heard.converters.push_back(made);
        heard.listeners.Add(engine::Bind<&IConverter::OnChange>(std::shared_ptr<IConverter>(made)));
    }
    converter->listeners.Add(listener);
    if (init) listener(Get<std::remove_cvref_t<Argument>>(key));
}

template <class Argument>
void Globals::RemoveListener(std::string_view key, const engine::Callback<void(Argument)>& listener) {
    Heard* heard = FindHeard(key);
    Converter<Argument>* converter = FindConverter<Argument>(heard);
    if (!converter) return;
    converter->listeners.Remove(listener);
    if (!converter->listeners.IsEmpty()) return;
    const auto place = std::ranges::find(heard->converters, converter, &std::shared_ptr<IConverter>::get);
    const std::shared_ptr<IConverter> unused = std::move(*place);
    heard->converters.erase(place);
    RemoveListener(unused->key, engine::Bind<&IConverter::OnChange>(unused));
}

template <class Argument>
bool Globals::HasListener(std::string_view key, const engine::Callback<void(Argument)>& listener) const {
    const Converter<Argument>* converter = FindConverter<Argument>(FindHeard(key));
    return converter && converter->listeners.Has(listener);
}

}  // namespace game
