#pragma once

#include <array>
#include <cstdint>

using Challenge = std::array<std::uint8_t, 8>;
using ChallengeAnswer = std::array<std::uint8_t, 16>;

/// Proves that this program holds the key that it shares with the accessories.
ChallengeAnswer answerChallenge(const Challenge& challenge);
