/*
 * Constant tables that bring written text to the way it is spoken. Two hold whole words with their
 * spoken form, two hold text steps that strip or spell out signs, and one groups words of equal
 * sound. The views point at string literals, so their text lives as long as the program. A const
 * at namespace scope is private to its file unless declared extern first, so the header has to
 * stay included here.
 */
#include "game/speech/cobalt_tables.h"

namespace game::cobalt_tables {

// These keys hold signs that `tokenRemove` turns into spaces, so they can match only while the
// text still has them: "11:00" would already be "11 00". The full stop in "$4.99." is part of the
// key, and "$4.99" without it has no entry.
const Map preReplacements = {
    {"3,000-5,000", "THREE THOUSAND TO FIVE THOUSAND"}, {"11:00", "ELEVEN O'CLOCK"},
    {"$120.25.", "ONE HUNDRED TWENTY DOLLARS AND TWENTY FIVE CENTS "},
    {"$4.99.", "FOUR DOLLARS AND NINETY NINE CENTS "}, {"$8,950.", "EIGHT THOUSAND NINE HUNDRED AND FIFTY DOLLARS "},
    {"11:45", "ELEVEN FOURTY FIVE "}, {"6:30", "SIX THIRTY"}, {"11:30", "ELEVEN THIRTY"}, {"7:00", "SEVEN"},
    {"$0.33", "THIRTY THREE CENTS"}, {"$25,000.", "TWENTY FIVE THOUSAND DOLLARS"},
};
// Keys must be compared with a full word, since some begin others: replacing "3" inside "30" would
// give "THREE0". Readings are chosen word by word, not by a rule: "212" is "TWO TWELVE" but "214"
// is "TWO HUNDRED FOURTEEN".
const Map replacements = {
    {"54TH", "FIFTY FOURTH"}, {"24TH", "TWENTY FOURTH"}, {"27TH", "TWENTY SEVENTH"}, {"3", "THREE"}, {"30", "THIRTY"},
    {"2ND", "SECOND"}, {"2354658", "TWO THREE FIVE FOUR SIX FIVE EIGHT"}, {"214", "TWO HUNDRED FOURTEEN"},
    {"15", "FIFTEEN"}, {"$125", "ONE HUNDRED TWENTY FIVE DOLLARS"}, {"$500", "FIVE HUNDRED DOLLARS"}, {"WI", "WHY"},
    {"6", "SIX"}, {"7", "SEVEN"}, {"MR", "MISTER"}, {"DR", "DOCTER"}, {"10", "TEN"}, {"$4", "FOUR DOLLARS"},
    {"2", "TWO"}, {"25TH", "TWENTY FIFTH"}, {"16TH", "SIXTEENTH"}, {"89", "EIGHTY NINE"}, {"99", "NINETY NINE"},
    {"212", "TWO TWELVE"}, {"CHECK-IN", "CHECK IN"}, {"CARRY-ON", "CARRY ON"}, {"NON-SMOKING", "NON SMOKING"},
    {"26TH", "TWENTY SIXTH"}, {"$25", "TWENTY FIVE DOLLARS"}, {"$3", "THREE DOLLARS"}, {"WEBSITE", "WEB SITE"},
    {"4", "FOUR"}, {"50", "FIFTY"}, {"$5", "FIVE DOLLARS"}, {"1", "ONE"}, {"9", "NINE"}, {"ATM", "A T M"},
    {"MRS", "MISSES"}, {"8", "EIGHT"}, {"12", "TWELVE"}, {"2010", "TWO THOUSAND TEN"}, {"2015", "TWO THOUSAND FIFTEEN"},
    {"13", "THIRTEEN"}, {"18", "EIGHT TEEN"}, {"TV", "T V"}, {"5", "FIVE"}, {"PARENTS'", "PARENTS"},
    {"SOUNDTRACK", "SOUND TRACK"}, {"3D", "THREE D"}, {"DVD", "D V D"}, {"$100", "ONE HUNDRED DOLLARS"},
    {"100", "ONE HUNDRED"}, {"38", "THIRTY EIGHT"}, {"769", "SEVEN HUNDRED SIXTY NINE"}, {"FILMFLICKS", "FILM FLICKS"},
    {"VOLLEYBALL", "VOLLEY BALL"}, {"EXPO", "EX PO"}, {"NETWORKING", "NET WORKING"}, {"SURFING", "SURF ING"},
    {"555", "FIVE FIVE FIVE"}, {"2005", "TWO THOUSAND FIVE"}, {"32", "THIRTYTWO"}, {"0134", "ZERO ONE THREE FOUR"},
    {"SUV", "S U V"}, {"NY", "NEW YORK"}, {"388", "THREE EIGHTY EIGHT"}, {"#15C", "UNIT FIFTEEN C"},
    {"11201", "ONE ONE TWO O ONE"}, {"KOTS", "COTS"}, {"IT'ES", "IT EZ"}, {"DONOT", "DOUGH NUT"},
    {"27", "TWENTY SEVEN"}, {"PAPERNEWS", "PAPER NEWS"}, {"MUCHES", "MUCH IS"}, {"SKATEBOARDING", "SKATE BOARDING"},
    {"CHECKOUT", "CHECK OUT"}, {"2013", "TWO THOUSAND THIRTEEN"}, {"$15", "FIFTEEN DOLLARS"},
    {"SURFBOARDING", "SURF BOARDING"}, {"SOUNDTRACKS", "SOUND TRACKS"}, {"MASHEDED", "MASH DEAD"},
    {"REUSABLE", "RE USABLE"}, {"DONORING", "DONOR ING"}, {"GASING", "GAS ING"}, {"FORING", "FOR ING"},
    {"PRECHECK", "PRE CHECK"}, {"SKATEBOARD", "SKATE BOARDING"}, {"$650", "SIX HUNDRED AND FIFTY DOLLARS"},
    {"I'TS", "I TIS"}, {"SURFED", "SERVED"}, {"HE'ES", "HE ES"}, {"I'RE", "IRE"}, {"4TH", "FOURTH"},
    {"BIOELECTRIC", "BIO ELECTRIC"}, {"BIOMETRICS", "BIO METRICS"}, {"$200", "TWO HUNDRED DOLLARS"},
    {"BAGES", "BADGES"}, {"11", "ELEVEN"}, {"19TH", "NINETEENTH"}, {"SHE'RE", "SHEAR"}, {"BOARDSURF", "BOARD SURF"},
    {"BACKSEAT", "BACK SEAT"}, {"$20", "TWENTY DOLLARS"}, {"HEIS", "HIGHS"}, {"4D", "FOUR D"},
    {"SHOPAWAY", "SHOP AWAY"}, {"SUNSCREEN", "SUN SCREEN"}, {"WRITENOW", "WRITE NOW"}, {"$1", "ONE DOLLAR"},
    {"$10", "TEN DOLLARS"}, {"5TH", "FIFTH"}, {"40", "FOURTY"}, {"COOKBOOKS", "COOK BOOKS"}, {"$50", "FIFTY DOLLARS"},
};
// Marks that may join two words leave a space, so "CARRY-ON" becomes "CARRY ON" and not "CARRYON".
// Brackets leave nothing: "(S)" becomes "S".
const Steps tokenRemove = {
    {"!", " "}, {"\"", " "}, {"-", " "}, {",", " "}, {".", " "}, {";", " "}, {"?", " "}, {":", " "}, {"_", " "},
    {")", ""}, {"(", ""},
};
// "S' " has to stay last, because it needs the space that the punctuation steps leave: "PARENTS'."
// first becomes "PARENTS' " and then "PARENTS ".
const Steps tokenReplacement = {
    {"[/I]", ""}, {"@", " AT "}, {"É", "E"}, {"é", "e"}, {"[I]", ""}, {"°", " DEGREES "}, {"!", " "}, {"\"", " "},
    {"-", " "}, {",", " "}, {".", " "}, {";", " "}, {"?", " "}, {":", " "}, {"_", " "}, {")", ""}, {"(", ""},
    {"S' ", "S "},
};
// A group may have more than two words. They are in upper case like the spoken forms above, so the
// "TWO" made from "2" is found here too.
const std::vector<std::vector<std::string_view>> homophones = {{"TOO", "TO", "TWO"}, {"NO", "KNOW"}};

}  // namespace game::cobalt_tables
