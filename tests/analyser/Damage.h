#pragma once

#include <string>

class Dice;

// What bad disks and other programs do to the user's files.

/// Fills all configuration slots with settings of which some bytes, or all, are random.
void damageStoredSettings(Dice& dice);

/// Cuts the file short, overwrites bytes of it, or puts absurd values into its tables.
void damageRecording(const std::string& path, Dice& dice);
