#pragma once

/// What a stream of measurements starts with.
struct StreamStart {
    bool fromSettings = false; // the accessory gets the settings first; without them no data are cleared
    bool clearData = false;
    bool keepAccessPoints = false;
    bool scanFirst = false;
};
