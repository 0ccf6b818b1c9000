// Makes the films that stand in for generated ads: `node scripts/media/adClips.mjs`. Needs ffmpeg and espeak-ng.
import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { createCanvas, GlobalFonts } from '@napi-rs/canvas'

const [WIDTH, HEIGHT, FPS] = [360, 640, 20]
const FOLDER = 'public/ad-clips'
const LINES = ['Те, що ви шукали', 'Оплата при отриманні', 'Замовляйте сьогодні']
/** The colours of the ground, the text and the parcel. */
const CLIPS = {
  neon: ['#0A0C18', '#FFFFFF', '#C6F432'],
  pop: ['#FFE03A', '#111111', '#FF4D8D'],
  soft: ['#F6E7DE', '#3B2A24', '#E39A7B'],
  studio: ['#1E2330', '#FFFFFF', '#7EA6FF'],
  eco: ['#DDEBD5', '#1F3A24', '#5C9A5F'],
  plain: ['#F3F2EE', '#141414', '#B9B4A6'],
}

for (const subset of ['latin', 'cyrillic'])
  GlobalFonts.registerFromPath(`node_modules/@fontsource/manrope/files/manrope-${subset}-800-normal.woff2`, subset)
const canvas = createCanvas(WIDTH, HEIGHT)
const pen = canvas.getContext('2d')

function drawParcel(time, ground, accent) {
  pen.save()
  pen.translate(WIDTH / 2, 260 + Math.sin(time * 3) * 10)
  pen.fillStyle = `${accent}33`
  pen.beginPath()
  pen.arc(0, 0, 140 + Math.sin(time * 2) * 10, 0, 2 * Math.PI)
  pen.fill()
  pen.rotate(Math.sin(time * 2) * 0.15)
  pen.fillStyle = accent
  pen.beginPath()
  pen.roundRect(-75, -70, 150, 140, 18)
  pen.fill()
  pen.fillStyle = ground
  pen.fillRect(-14, -71, 28, 58)
  pen.fillRect(-55, 36, 44, 10)
  pen.restore()
}

function drawFrame(time, seconds, [ground, ink, accent]) {
  pen.fillStyle = ground
  pen.fillRect(0, 0, WIDTH, HEIGHT)
  drawParcel(time, ground, accent)
  const scene = (time / seconds) * LINES.length
  const rise = Math.max(0, 1 - (scene % 1) * 6) * 24
  const [first, ...rest] = LINES[Math.floor(scene)].split(' ')
  pen.fillStyle = ink
  pen.font = '36px latin, cyrillic'
  pen.textAlign = 'center'
  pen.fillText(first, WIDTH / 2, 480 + rise)
  pen.fillText(rest.join(' '), WIDTH / 2, 524 + rise)
}

mkdirSync(FOLDER, { recursive: true })
const scratch = mkdtempSync(path.join(tmpdir(), 'ad-clips-'))
const speech = path.join(scratch, 'speech.wav')
execFileSync('espeak-ng', ['-v', 'uk', '-s', '150', '-w', speech, LINES.join('. ')])

for (const [key, colors] of Object.entries(CLIPS)) {
  const isVoiced = key !== 'plain'
  const seconds = isVoiced ? 6 : 15
  const frames = Array.from({ length: seconds * FPS }, (_, frame) => {
    drawFrame(frame / FPS, seconds, colors)
    return canvas.toBuffer('image/jpeg', 92)
  })
  writeFileSync(`${FOLDER}/${key}.jpg`, frames[FPS])
  const sound = isVoiced
    ? ['-i', speech]
    : ['-f', 'lavfi', '-i', 'aevalsrc=0.1*sin(2*PI*330*t)*exp(-6*mod(t\\,0.5)):s=22050']
  const pictures = `-v error -y -f image2pipe -c:v mjpeg -r ${FPS} -i -`.split(' ')
  const encoding = `-af apad -t ${seconds} -c:v libx264 -crf 33 -pix_fmt yuv420p -c:a aac -b:a 20k -movflags +faststart`
  execFileSync('ffmpeg', [...pictures, ...sound, ...encoding.split(' '), `${FOLDER}/${key}.mp4`], {
    input: Buffer.concat(frames),
  })
}
rmSync(scratch, { recursive: true })
