// Makes the samples of the ad films' voices: `node scripts/media/adVoices.mjs`. Needs ffmpeg and espeak-ng.
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'

const FOLDER = 'public/voices'
const SAMPLE = 'Вітаю! Так звучатиме ваша реклама. Замовляйте сьогодні, оплата при отриманні.'
/** The synthesiser's variant, pitch and words a minute. */
const VOICES = {
  brand: ['m3', 42, 150],
  andriy: ['m1', 35, 145],
  anton: ['m2', 50, 160],
  danylo: ['m4', 28, 140],
  alex: ['m7', 55, 165],
  anna: ['f1', 55, 150],
  mariya: ['f2', 62, 155],
  vira: ['f4', 48, 140],
  yaroslava: ['f3', 68, 162],
}

mkdirSync(FOLDER, { recursive: true })
for (const [key, [variant, pitch, speed]] of Object.entries(VOICES)) {
  const input = execFileSync('espeak-ng', [...`-v uk+${variant} -p ${pitch} -s ${speed} --stdout`.split(' '), SAMPLE])
  execFileSync('ffmpeg', `-v error -y -i - -b:a 32k ${FOLDER}/${key}.mp3`.split(' '), { input })
}
