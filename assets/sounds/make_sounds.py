#!/usr/bin/env python3
"""Makes the program's sounds: make_sounds.py FOLDER.

Every sound is a few notes of one soft, struck instrument. A note is (start in seconds, pitch,
seconds until it has died away, loudness)."""
import array
import math
import sys
import wave

RATE = 44100
ATTACK = 0.005  # Seconds until a note is at its loudest; less would click.
PEAK = 0.22  # Of full scale: clear beside a voice, never startling.

# (multiple of the pitch, loudness, how much faster it dies away)
OVERTONES = [(1.0, 1.0, 1.0), (2.0, 0.22, 1.6), (3.93, 0.10, 3.5)]

PITCHES = {"G4": 392.00, "C5": 523.25, "D5": 587.33, "E5": 659.26, "G5": 783.99, "A5": 880.00,
           "C6": 1046.50}

# name: (length in seconds, notes). The ringtone is played in a loop and ends in a rest.
SOUNDS = {
    "hand_raise": (0.9, [(0.00, "E5", 0.5, 0.8), (0.11, "A5", 0.8, 1.0)]),
    "recording_on": (1.0, [(0.00, "G4", 0.7, 1.0), (0.00, "D5", 0.7, 0.5), (0.16, "G5", 0.8, 0.5)]),
    "notification": (1.1, [(0.00, "G5", 0.6, 0.8), (0.12, "C6", 0.6, 0.7), (0.24, "E5", 0.8, 0.8)]),
    "ringtone": (3.6, [(start + at, pitch, 1.0, loudness)
                       for start, loudness in ((0.0, 1.0), (1.0, 0.8))
                       for at, pitch in ((0.0, "C5"), (0.16, "E5"), (0.32, "G5"), (0.48, "C6"))]),
}


def add_note(samples, start, pitch, seconds, loudness):
    first = round(start * RATE)
    length = min(round(seconds * RATE), len(samples) - first)
    for multiple, level, haste in OVERTONES:
        step = 2 * math.pi * PITCHES[pitch] * multiple / RATE
        decay = math.exp(-5.5 * haste / (seconds * RATE))
        amplitude = loudness * level
        for i in range(length):
            samples[first + i] += amplitude * math.sin(step * i) * min(1, i / (ATTACK * RATE))
            amplitude *= decay


def main(folder):
    for name, (seconds, notes) in SOUNDS.items():
        samples = [0.0] * round(seconds * RATE)
        for note in notes:
            add_note(samples, *note)
        scale = PEAK * 32767 / max(map(abs, samples))
        with wave.open(f"{folder}/{name}.wav", "wb") as file:
            file.setparams((1, 2, RATE, 0, "NONE", ""))
            file.writeframes(array.array("h", (round(s * scale) for s in samples)).tobytes())


main(sys.argv[1])
