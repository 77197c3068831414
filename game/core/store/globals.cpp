/*
 * Keeps values by key in variables_ and calls a key's listeners when it is set. A first access
 * through Get, Set or AddListener creates the variable; Set stores the value, then Notify runs the
 * listeners, which may call back into the store and even delete the key. Use therefore counts the
 * calls still working with a variable, and Remove parks it in leaving_ until the last of them
 * ends. poll_, unsorted_ and sorted_ hold plain pointers, so a key has to leave them before its
 * variable is destroyed.
 */
#include "game/core/store/globals.h"

#include "engine/core/instances.h"
#include "engine/core/json.h"

namespace game {

namespace {

/// What a value holds by reference, if it is of one of these kinds.
template <class... Kinds>
int64_t SizeOfObject(const engine::Value& value, engine::HeldSize& held) {
    // The fold below stops at the first kind that fits. A value of none of them, such as a
    // computed one, keeps this size of a bare reference.
    int64_t size = engine::HeldSize::kReference;
    const auto measure = [&](const auto& object) {
        if (object) size = held.Of(object);
        return object != nullptr;
    };
    (void)(measure(value.Object<Kinds>()) || ...);
    return size;
}

int64_t SizeOfValue(const engine::Value& value, engine::HeldSize& held) {
    using std::string;
    if (const string* text = value.If<string>()) return held.Of(*text);
    return SizeOfObject<List<string>, List<engine::Json>, Set<string>, Dictionary<string, int>,
                        Dictionary<string, string>, Dictionary<string, List<string>>, Dictionary<string, Set<string>>,
                        Array<string>, Array<float>, Array<int>>(value, held);
}

}  // namespace

bool Globals::ByKey::operator()(const InternalVariable* a, const InternalVariable* b) const { return a->key < b->key; }
bool Globals::ByKey::operator()(const InternalVariable* a, std::string_view b) const { return a->key < b; }

// Typed listeners count as well, since their converter is registered among the value listeners.
bool Globals::InternalVariable::HasListeners() const {
    return heard && (!heard->listeners.IsEmpty() || !heard->blindListeners.IsEmpty());
}

std::unique_ptr<Globals::InternalVariable> Globals::InternalVariable::New(std::string_view key) {
    // One allocation holds the variable and, right after it, the characters of its key. The view
    // in `key` points into that same memory, so a variable must stay where it was made; it is
    // passed on by pointer only.
    void* memory = ::operator new(sizeof(InternalVariable) + key.size());
    char* text = static_cast<char*>(memory) + sizeof(InternalVariable);
    std::ranges::copy(key, text);
    auto* variable = ::new (memory) InternalVariable();
    variable->key = {text, key.size()};
    return std::unique_ptr<InternalVariable>(variable);
}

/// A key may leave the store while its listeners run: its variable stays for as long as it is in use.
struct Globals::Use {
    Use(Globals& globals, InternalVariable& variable) : globals(globals), variable(variable) { ++variable.uses; }
    ~Use() {
        if (--variable.uses > 0 || !variable.removed) return;
        const auto place = std::ranges::find(globals.leaving_, &variable, &std::unique_ptr<InternalVariable>::get);
        // Taken out of the list first and destroyed at the end of the scope: what the value's
        // destructor does then finds leaving_ already in order.
        const std::unique_ptr<InternalVariable> gone = std::move(*place);
        globals.leaving_.erase(place);
    }
    Use(const Use&) = delete;

    Globals& globals;
    InternalVariable& variable;
};

Globals& Globals::Instance() { return engine::Single<Globals>(); }

// The lists of plain pointers are emptied before the variables they point to are destroyed.
Globals::~Globals() {
    // What the values hold may still turn to the store while it goes: it finds an empty one.
    poll_.clear();
    unsorted_.clear();
    sorted_.clear();
    const KeyTable<InternalVariable> going = std::exchange(variables_, {});
}

// An unknown key is created with a placeholder value and put at the end of unsorted_, remembering
// its index there so that Remove can find it without a search. Reading a key through Get therefore
// adds it too.
Globals::InternalVariable& Globals::GuarenteeDataReady(std::string_view key) {
    return variables_.FindOrAdd(key, [&] {
        auto variable = InternalVariable::New(key);
        variable->unsorted = uint32_t(unsorted_.size());
        unsorted_.push_back(variable.get());
        return variable;
    });
}

// The local pointer keeps the function alive during the call, even if it replaces its own key. Its
// result is returned as it is and not evaluated once more.
engine::Value Globals::Evaluated(const engine::Value& stored) {
    if (stored.If<engine::Value::Shared>())
        if (const auto computed = stored.Object<CompositeVariable>()) return (*computed)();
    return stored;
}

engine::Value Globals::Get(std::string_view key) { return Evaluated(Stored(key)); }
engine::Value Globals::GetRaw(std::string_view key) { return Stored(key); }

void Globals::Store(InternalVariable& variable, engine::Value value) {
    // A key that was deleted but kept for its listeners is in use again, so the last listener to
    // go no longer deletes it.
    variable.garbage = false;
    // An object that was there may look at this key while it goes, so the new value takes its place first.
    if (variable.data.If<engine::Value::Shared>())
        std::swap(variable.data, value);
    else
        variable.data = std::move(value);
}

void Globals::Set(std::string_view key, engine::Value value) {
    InternalVariable& variable = GuarenteeDataReady(key);
    // Keeps the variable alive to the end of this method, should a listener delete the key.
    const Use use(*this, variable);
    Store(variable, std::move(value));
    Notify(variable);
    // A plain value replaces a computed one, so there is nothing left to poll.
    if (!poll_.empty()) poll_.Remove(&variable);
}

void Globals::SetComputed(std::string_view key, CompositeVariable computed, bool polling) {
    // Without a function an empty value is set, and Set also ends any polling of the key.
    if (!computed) return Set(key, engine::Value());
    InternalVariable& variable = GuarenteeDataReady(key);
    const Use use(*this, variable);
    Store(variable, std::make_shared<CompositeVariable>(std::move(computed)));
    Notify(variable);
    // A listener may have deleted the key during Notify. Adding it then would leave poll_ with a
    // pointer to a variable that is destroyed when `use` ends.
    if (!polling)
        poll_.Remove(&variable);
    else if (!variable.removed)
        poll_.Add(&variable);
}

void Globals::Notify(std::string_view key) { Notify(GuarenteeDataReady(key)); }

bool Globals::IsNotifying(std::string_view key) const {
    const InternalVariable* variable = variables_.Find(key);
    return variable && variable->notifying;
}

void Globals::Notify(InternalVariable& variable) {
    if (variable.notifying) {
        variable.notifying = false;
        throw StackOverflowError("Cannot change/notify a global variable from within a listener");
    }
    if (!variable.heard) return;
    // Declared before the guard and so released after it: the guard still writes to the variable
    // when it clears the flag, also when a listener throws.
    const Use use(*this, variable);
    struct Guard {
        explicit Guard(bool& notifying) : notifying(notifying) { notifying = true; }
        ~Guard() { notifying = false; }
        bool& notifying;
    } const guard(variable.notifying);

    Heard& heard = *variable.heard;
    // Dead listeners go before the test below, so that a computed value isn't evaluated when
    // nobody is left to take it.
    heard.blindListeners.DropDead();
    heard.listeners.DropDead();
    if (!heard.listeners.IsEmpty()) {
        // All get the same value, whatever one of them makes of the key.
        const engine::Value now = Evaluated(variable.data);
        heard.listeners(now);
    }
    heard.blindListeners();
}

void Globals::Remove(InternalVariable& variable) {
    if (variable.unsorted == kSorted) {
        sorted_.erase(variable.sorted);
    } else {
        // The last entry fills the gap and takes over its index: with five keys, removing the one
        // at 1 moves the one at 4 there. If the key is itself the last, it is written onto itself
        // and then popped.
        unsorted_[variable.unsorted] = unsorted_.back();
        unsorted_[variable.unsorted]->unsorted = variable.unsorted;
        unsorted_.pop_back();
    }
    std::unique_ptr<InternalVariable> taken = variables_.Take(variable.key);
    taken->removed = true;
    // Nobody further up the stack uses the variable otherwise, and it is destroyed on return.
    if (taken->uses > 0) leaving_.push_back(std::move(taken));
}

bool Globals::Delete(std::string_view key) {
    InternalVariable* variable = variables_.Find(key);
    if (!variable) return true;
    if (!poll_.empty()) poll_.Remove(variable);
    // The old value lives until this method returns, so its destructor runs when the key has
    // already been reset or removed.
    const engine::Value before = std::exchange(variable->data, engine::Value::Plain());
    // Lets RemoveListener finish the deletion once the last listener has gone.
    variable->garbage = true;
    if (variable->HasListeners()) return false;
    Remove(*variable);
    return true;
}

Globals::Heard& Globals::HeardAt(std::string_view key) {
    InternalVariable& variable = GuarenteeDataReady(key);
    if (!variable.heard) variable.heard = std::make_unique<Heard>();
    return *variable.heard;
}
// Unlike HeardAt, this creates neither the key nor its lists, so asking about a listener leaves
// the store as it is.
Globals::Heard* Globals::FindHeard(std::string_view key) const {
    const InternalVariable* variable = variables_.Find(key);
    return variable ? variable->heard.get() : nullptr;
}

void Globals::AddListener(std::string_view key, OnChange listener, bool init) {
    HeardAt(key).listeners.Add(listener);
    // This first call doesn't go through Notify, so it doesn't mark the key as notifying.
    if (init) listener(Get(key));
}
void Globals::AddListener(std::string_view key, BlindOnChange listener, bool init) {
    HeardAt(key).blindListeners.Add(listener);
    if (init) listener();
}

void Globals::RemoveListener(std::string_view key, const OnChange& listener) {
    InternalVariable& variable = GuarenteeDataReady(key);
    const Use use(*this, variable);
    if (variable.heard) variable.heard->listeners.Remove(listener);
    // Delete is given the variable's own text, which `use` keeps valid until the end. The second
    // test matters when the key already left the store further up the stack, as a new variable may
    // have its name by now.
    if (variable.CanDelete() && !variable.removed) Delete(variable.key);
}
void Globals::RemoveListener(std::string_view key, const BlindOnChange& listener) {
    InternalVariable& variable = GuarenteeDataReady(key);
    const Use use(*this, variable);
    if (variable.heard) variable.heard->blindListeners.Remove(listener);
    if (variable.CanDelete() && !variable.removed) Delete(variable.key);
}

bool Globals::HasListener(std::string_view key, const OnChange& listener) const {
    const Heard* heard = FindHeard(key);
    return heard && heard->listeners.Has(listener);
}
bool Globals::HasListener(std::string_view key, const BlindOnChange& listener) const {
    const Heard* heard = FindHeard(key);
    return heard && heard->blindListeners.Has(listener);
}

std::vector<std::string> Globals::List() const {
    std::vector<std::string> keys;
    keys.reserve(variables_.size());
    variables_.ForEach([&](const InternalVariable& variable) { keys.emplace_back(variable.key); });
    return keys;
}

std::vector<std::string> Globals::ListFrom(std::string_view prefix) {
    // Only the keys added since the last call are sorted. They are then merged in ascending order,
    // with the place behind the previous one as a hint for the next; a poor hint costs time but
    // not correctness.
    std::ranges::sort(unsorted_, ByKey());
    auto place = sorted_.end();
    for (InternalVariable* variable : unsorted_) {
        place = sorted_.insert(place, variable);
        variable->unsorted = kSorted;
        variable->sorted = place++;
    }
    unsorted_.clear();

    std::vector<std::string> keys;
    // Keys with the same beginning stand together: for "sheet.a" the loop passes "sheet.a" and
    // "sheet.ab" and stops at "sheet.b". An empty prefix gives every key.
    for (auto i = sorted_.lower_bound(prefix); i != sorted_.end() && (*i)->key.starts_with(prefix); ++i)
        keys.emplace_back((*i)->key);
    return keys;
}

int64_t Globals::SizeIn(engine::HeldSize& held) const {
    int64_t size = 0;
    variables_.ForEach([&](const InternalVariable& variable) {
        size += held.Of(variable.key) + SizeOfValue(variable.data, held);
    });
    return size;
}

void Globals::Poll() {
    // A key that leaves the polling meanwhile is left out, one that joins waits for the next frame.
    const std::vector<InternalVariable*> polled(poll_.begin(), poll_.end());
    // Has compares the pointer without following it, so a variable destroyed by an earlier
    // listener isn't touched. An exception from a listener ends the round for the keys after it.
    for (InternalVariable* variable : polled)
        if (poll_.Has(variable)) Notify(*variable);
}

}  // namespace game
