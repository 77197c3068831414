/*
 * Checks the shim that ties keys of the global store to the save. Persist puts the saved value or
 * a default into the store and then writes later changes of the key to the save as text, until
 * StopListening or a clear ends it. The account's token takes another path and goes to the key
 * ring instead of the save. The last test covers Scalar, which reads and writes the save directly.
 * Save, shim, store and key ring are shared instances, so a binding left over from one step would
 * affect the next.
 */
#include "game/core/persistence/persistence_shim.h"

#include "engine/files/preferences.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/scalar.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// Keys with and without marks, of the type and of the object; what is no text is none.
struct Settings {
    static constexpr std::string_view SOUND = "sound";
    static constexpr std::string_view TIME = "time";
    static constexpr int VERSION = 3;
    std::string own = "own";

    // Static members are listed by address and the object's own member by member pointer. VERSION
    // is listed although it is no text, to show that GetKeys skips it.
    static constexpr auto Fields() {
        return ListFields(
            MarkedField{Field("SOUND", &SOUND), DefaultPersistedValueAttribute{true}, ConflictProtectionAttribute()},
            Field("VERSION", &VERSION), MarkedField{Field("TIME", &TIME), DefaultPersistedValueAttribute{900}},
            Field("own", &Settings::own));
    }
};

class PersistenceShimTest : public GameTest {
public:
    // The model is shared between tests, so what an earlier one saved is dropped first.
    PersistenceShimTest() { save.setFullStateString(""); }

    PersistenceModel& save = PersistenceModel::main();
    PersistenceShim& shim = PersistenceShim::Instance();
    Secrets& secrets = Secrets::Instance();
};

// An empty saved text counts as not saved, so the default applies; "False" is a saved value and
// beats the default.
TEST_F(PersistenceShimTest, ADefaultCountsUntilTheKeyIsSaved) {
    const struct {
        const char *name, *saved;
        bool isOn;
    } cases[] = {{"absent", nullptr, true}, {"empty", "", true}, {"saved", "False", false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        save.setFullStateString("");
        if (one.saved) (*save._scalars)["sfx"] = one.saved;
        globals.Set("sfx", one.saved ? one.saved : "");
        shim.Persist("sfx", true);
        // The key is bound already, so neither the other default nor the request for protection
        // has an effect; the missing R_SAVE_ mark below shows it.
        shim.Persist("sfx", "second binding", true);
        EXPECT_EQ(globals.Get<bool>("sfx"), one.isOn);
        // The default itself isn't saved.
        EXPECT_EQ(save.getString("sfx"), one.saved ? one.saved : "");
        EXPECT_FALSE(save.hasValue("R_SAVE_sfx"));
        // Ends the binding, or the next case would be taken for a second binding of the same key.
        shim.StopListening("sfx");
    }
}

TEST_F(PersistenceShimTest, EveryChangeOfABoundKeyIsSavedAsText) {
    // The last argument asks for protection, which is saved at once as the mark R_SAVE_key.
    // Merging a remote copy looks for this mark.
    shim.Persist("key", nullptr, true);
    EXPECT_EQ(save.getString("R_SAVE_key"), "1");
    const std::pair<Value, const char*> values[] = {{false, "False"}, {true, "True"}, {-12, "-12"},
                                                    {0.5, "0.5"},     {"tea", "tea"}, {nullptr, ""}};
    for (const auto& [value, text] : values) {
        globals.Set("key", value);
        EXPECT_EQ(save.getString("key"), text);
    }
    globals.Set("key", 1);
    // Once the binding has ended, the store can change to 2 while the save keeps 1.
    shim.StopListening("key");
    globals.Set("key", 2);
    EXPECT_EQ(save.getString("key"), "1");
}

TEST_F(PersistenceShimTest, WordsAreSavedAsJsonAndNeverOverwrittenByAnotherKindOfObject) {
    constexpr const char* kWords = "progress.words.dict";
    shim.Persist(kWords);
    shim.Persist("progress.pronunciation.all_learned_phonemes");
    // Persist has put an empty dictionary into the store for this key. The pointer is shared, so
    // editing the words alone tells nobody; the Set that follows triggers the saving, even with
    // the same object.
    const auto words = globals.Get<Dictionary<std::string, int>>(kWords);
    (*words)["tea"] = 2;
    (*words)["a \"cup\""] = 1;
    globals.Set(kWords, words);
    EXPECT_EQ(save.getString(kWords), R"({"tea":2,"a \"cup\"":1})");
    globals.Set("progress.pronunciation.all_learned_phonemes", Share(Set<std::string>{"T", "AH"}));
    EXPECT_EQ(save.getString("progress.pronunciation.all_learned_phonemes"), R"(["T","AH"])");

    // A dictionary with texts instead of numbers is refused with one error, and the words saved
    // before stay untouched.
    globals.Set(kWords, Share(Dictionary<std::string, std::string>{{"tea", "2"}}));
    EXPECT_THAT(TakeLog(LogLevel::Error), SizeIs(1));
    EXPECT_EQ(save.getString(kWords), R"({"tea":2,"a \"cup\"":1})");

    // Half a letter, as a cut text may end.
    (*words)["th\xC3"] = 1;
    // The byte C3 opens a two-byte letter in UTF-8 and its second byte is missing. The text must
    // still survive being written to the file and read back, with all three words.
    globals.Set(kWords, words);
    save.saveImmediate();
    save.loadLocal();
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_EQ((globals.Get<Dictionary<std::string, int>>(kWords)->size()), 3);
}

// GetKeys follows the order of Fields and takes the key from the value of each text, so the
// changed member gives "mine". A field without a default has a null value.
TEST_F(PersistenceShimTest, AHolderBindsAllItsTextsWithTheirDefaults) {
    const auto keys = PersistenceShim::GetKeys(Settings{.own = "mine"});
    ASSERT_THAT(keys, SizeIs(3));
    EXPECT_TRUE(keys[0].ConflictProtection);
    EXPECT_FALSE(keys[1].ConflictProtection);
    EXPECT_EQ(keys[2].Key, "mine");
    EXPECT_TRUE(keys[2].Value.IsNull());

    shim.PersistAll(Settings(), "prefs.");
    EXPECT_EQ(globals.Get("prefs.sound"), Value(true));
    EXPECT_EQ(globals.Get("prefs.time"), Value(900));
    // The mark for protection has no effect here.
    EXPECT_EQ(*save._scalars, SavedTexts());
    globals.Set("prefs.own", "x");
    globals.Set("prefs.sound", false);
    // Only the two changed keys are saved; prefs.time still has its default and is left out.
    EXPECT_EQ(*save._scalars, (SavedTexts{{"prefs.own", "x"}, {"prefs.sound", "False"}}));

    // The keys without the prefix aren't bound.
    shim.ClearAll(Settings());
    EXPECT_EQ(save.getString("prefs.own"), "x");
    // Clearing removes the key from the save but leaves the value in the store.
    shim.Clear("prefs.own");
    EXPECT_FALSE(save._scalars->Has("prefs.own"));
    EXPECT_EQ(globals.Get<std::string>("prefs.own"), "x");
}

// Clearing everything also drops values that were set directly in the save, leaves one mark in the
// new save and ends the bindings, so the later change of a is not saved.
TEST_F(PersistenceShimTest, ClearingAllLeavesANewSaveAndTheStoreAsItWas) {
    shim.Persist("a");
    globals.Set("a", "1");
    save.setString("direct", "1");
    shim.ClearAll();
    EXPECT_EQ(*save._scalars, (SavedTexts{{"R_SAVE_TUTORIAL_FIN", "1"}}));
    EXPECT_EQ(globals.Get<std::string>("a"), "1");
    globals.Set("a", "2");
    EXPECT_FALSE(save.hasValue("a"));
}

struct Clearer {
    void OnChange() { PersistenceShim::Instance().Clear("key"); }
};

// Clear is called while the store is still telling the listeners of this key about the change.
// Neither that change nor the next one may leave the key in the save.
TEST_F(PersistenceShimTest, AKeyMayBeClearedFromInsideItsOwnChange) {
    Clearer clearer;
    globals.AddListener("key", Bind<&Clearer::OnChange>(&clearer), false);
    shim.Persist("key");
    globals.Set("key", "1");
    globals.Set("key", "2");
    EXPECT_FALSE(save.hasValue("key"));
}

TEST_F(PersistenceShimTest, TheAccountsTokenIsKeptInTheKeyRingOnly) {
    const std::string key(Persist::ACCOUNT_TOKEN);
    // A file of an earlier version.
    save.setString(key, "old");
    save.saveImmediate();
    save.loadLocal();
    EXPECT_EQ(save.getString(key), "old");
    // Binding moves the old token: it is copied to the key ring and the store and removed from the
    // save.
    shim.PersistAll(Persist());
    EXPECT_EQ(secrets.Get(key), "old");
    EXPECT_EQ(globals.Get<std::string>(key), "old");
    EXPECT_FALSE(save._scalars->Has(key));

    globals.Set(key, "new");
    EXPECT_EQ(secrets.Get(key), "new");
    EXPECT_FALSE(save._scalars->Has(key));

    // The next start: what the key ring holds counts, and not what is left in a save.
    shim.StopListening(key);
    // Together with the unbinding this imitates a fresh start with an empty store. The key ring's
    // "new" then has to win over "old" in the save and over the default, and the leftover is
    // removed.
    globals.Delete(key);
    save.setString(key, "old");
    shim.Persist(key, "nobody");
    EXPECT_EQ(globals.Get<std::string>(key), "new");
    EXPECT_FALSE(save._scalars->Has(key));

    globals.Set(key, "");
    EXPECT_EQ(secrets.Get(key), "");
    globals.Set(key, "again");
    // Clearing the token empties the key ring too, not just the save.
    shim.Clear(key);
    EXPECT_EQ(secrets.Get(key), "");
}

// The key is statePrefix followed by id. Writing false where nothing is saved stores nothing. The
// scalar keeps no copy, so a change made through the save is seen at once: 7 doesn't read as true,
// 1 does. An empty text counts as no value.
TEST_F(PersistenceShimTest, AScalarReadsAndWritesTheSaveUnderItsOwnKey) {
    Scalar scalar;
    scalar.statePrefix = "NORMAL";
    scalar.id = "goal";
    scalar.SetBoolValue(false);
    EXPECT_FALSE(save._scalars->Has("NORMALgoal"));
    scalar.SetValue(7);
    EXPECT_EQ(save.getString("NORMALgoal"), "7");
    EXPECT_FALSE(scalar.boolValue());
    save.setString("NORMALgoal", "1");
    EXPECT_TRUE(scalar.boolValue());
    EXPECT_EQ(scalar.value(), 1);
    EXPECT_EQ(scalar.stringValue(), "1");
    scalar.SetStringValue("");
    EXPECT_FALSE(scalar.hasValue());
}

}  // namespace
