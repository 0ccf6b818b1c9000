const RATE = 8_000
const LONGEST_SECONDS = 120
const HEADER = 44

/** A WAV of two voices that hum in turns, as long as the talk was, up to two minutes. */
export function recordingBytes(seconds: number): Buffer {
  const length = Math.min(seconds, LONGEST_SECONDS) * RATE
  const wav = Buffer.alloc(HEADER + length)
  wav.write('RIFF....WAVEfmt ', 'latin1')
  wav.writeUInt32LE(HEADER - 8 + length, 4)
  wav.writeUInt32LE(16, 16)
  // Plain samples, one channel, a byte for each.
  wav.writeUInt16LE(1, 20)
  wav.writeUInt16LE(1, 22)
  wav.writeUInt32LE(RATE, 24)
  wav.writeUInt32LE(RATE, 28)
  wav.writeUInt16LE(1, 32)
  wav.writeUInt16LE(8, 34)
  wav.write('data', 36, 'latin1')
  wav.writeUInt32LE(length, 40)
  for (let sample = 0; sample < length; sample++) {
    const time = sample / RATE
    const pitch = Math.floor(time / 3) % 2 ? 165 : 220
    const syllable = time % 3 < 2.4 ? Math.sin(Math.PI * time * 3.75) ** 2 : 0
    wav[HEADER + sample] = 128 + Math.round(24 * syllable * Math.sin(2 * Math.PI * pitch * time))
  }
  return wav
}
