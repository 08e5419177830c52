/*
 * Picks the word form that goes with a number and uses it to build short texts, such as a length
 * of time.
 */
#include "game/core/numberWords.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"

namespace tess {

// The numbers 10 to 20 count as 0, so 12 takes the word for many, while 22 gives 2 and takes the
// one for a few.
int calcNameIndex(int number) { return number >= 10 && number <= 20 ? 0 : number % 10; }

const std::string& wordFor(int number, const std::string& one, const std::string& few, const std::string& many) {
    const int form = calcNameIndex(number);
    return form == 1 ? one : form >= 2 && form <= 4 ? few : many;
}

const std::string& monsterWord(int count) {
    return wordFor(count, Localize::monstra, Localize::monstra, Localize::monsters);
}

std::string formatTime(int seconds) {
    // 60 is still shown in seconds; 61 to 119 give one minute, as the rest is dropped.
    const int minutes = seconds > 60 ? seconds / 60 : 0;
    const std::string& word = minutes ? wordFor(minutes, Localize::minutu, Localize::minuty, Localize::minutes)
                                      : wordFor(seconds, Localize::secondu, Localize::secondy, Localize::seconds);
    return formatText("{0} {1} ", minutes ? minutes : seconds, word);
}

}
