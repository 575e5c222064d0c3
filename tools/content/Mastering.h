// What happens to a whole sound before it becomes a file: its room, its loudness, its form.
#pragma once

#include "engine/base/Files.h"
#include "tools/content/Instruments.h"

namespace Content {

// A room that answers for so many seconds, at so much of the sound's strength.
void AddRoom(double seconds, double share, Stereo& sound);

// As loud as people hear it, in LUFS: a long sound as a whole without its rests, a short one where it is
// loudest.
double MeasureLoudness(const Stereo& sound);

// Ogg Opus, of so many bits a second, with one channel where both are the same.
Engine::Bytes WriteOgg(const Stereo& sound, int bitrate);

}  // namespace Content
