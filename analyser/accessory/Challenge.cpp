#include "analyser/accessory/Challenge.h"

#include "engine/base/MD5.h"

ChallengeAnswer answerChallenge(const Challenge& challenge) {
    constexpr unsigned char KEY[] = ACCESSORY_KEY;
    engine::md5_state_t digest;
    engine::md5_init(&digest);
    engine::md5_append(&digest, challenge.data(), challenge.size());
    engine::md5_append(&digest, KEY, sizeof KEY - 1);
    ChallengeAnswer answer;
    engine::md5_finish(&digest, answer.data());
    return answer;
}
