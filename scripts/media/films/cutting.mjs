import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { savePicture } from '../drawing.mjs'
import { canvas, cardPainter, clipPainter, FRAME } from './frames.mjs'
import { LONG_FILMS, PRESENTATION } from './longFilms.mjs'

const CLIP_SECONDS = 12
const FRAMES_A_SECOND = 25
const words = (line) => line.split(' ')
const QUIET = words('-v error -y')
/** The same for every piece, or the pieces can't be joined without encoding them again. */
const VIDEO = words(
  '-c:v libx264 -preset veryfast -threads 2 -crf 31 -pix_fmt yuv420p -video_track_timescale 12800 -movflags +faststart',
)
const clipFile = (name) => `public/promo/tour/${name}.mp4`

/** Soft plucked notes over four chords of three seconds each, as ffmpeg's second input and its sound options. */
function music(seconds) {
  const root = '220*pow(2,if(lt(mod(t,12),3),3,if(lt(mod(t,12),6),8,if(lt(mod(t,12),9),3,10)))/12)'
  const overRoot = 'if(eq(mod(floor(t*2),3),0),1,if(eq(mod(floor(t*2),3),1),1.26,1.5))'
  const pluck = `sin(2*PI*${root}*${overRoot}*t)*min(mod(t,0.5)*60,1)*pow(1-2*mod(t,0.5),3)`
  const bass = `sin(PI*${root}*t)*sin(PI*mod(t,3)/3)`
  const fades = `aecho=0.8:0.9:375:0.3,afade=d=0.4,afade=t=out:st=${seconds - 1}:d=1`
  return [
    ...['-f', 'lavfi', '-i', `aevalsrc='0.14*${pluck}+0.05*${bass}':s=24000:d=${seconds}`],
    ...words(`-af ${fades} -map 1:a -c:a aac -b:a 24k -t ${seconds}`),
  ]
}

async function encode(file, seconds, paint) {
  const frames = words(`-f rawvideo -pix_fmt rgba -s ${FRAME.width}x${FRAME.height} -r ${FRAMES_A_SECOND} -i -`)
  const ffmpeg = spawn('ffmpeg', [...QUIET, ...frames, ...music(seconds), '-map', '0:v', ...VIDEO, file], {
    stdio: ['pipe', 'inherit', 'inherit'],
  })
  const ended = once(ffmpeg, 'exit')
  for (let frame = 0; frame < seconds * FRAMES_A_SECOND; frame++) {
    paint(frame / FRAMES_A_SECOND)
    if (!ffmpeg.stdin.write(Buffer.from(canvas.data()))) await once(ffmpeg.stdin, 'drain')
  }
  ffmpeg.stdin.end()
  const [code] = await ended
  if (code) throw new Error(`ffmpeg could not write ${file}`)
}

const saveLastFrame = async (film) => savePicture(film.replace(/mp4$/, 'jpg'), await canvas.encode('png'), 960)

/** The posters of the clips that the landing shows are made by sitePosters.mjs. */
export async function saveClip(name, shots, { needsPoster }) {
  await encode(clipFile(name), CLIP_SECONDS, await clipPainter(shots, CLIP_SECONDS))
  if (needsPoster) await saveLastFrame(clipFile(name))
}

/** Joins pieces, of which each is a clip's name or a title card. */
async function join({ file, pieces, needsPoster }, folder) {
  const list = []
  let total = 0
  for (const [at, piece] of pieces.entries()) {
    const isCard = typeof piece !== 'string'
    const seconds = isCard ? piece.seconds : CLIP_SECONDS
    const source = isCard ? path.join(folder, `card-${at}.mp4`) : path.resolve(clipFile(piece))
    if (isCard) await encode(source, seconds, await cardPainter(piece))
    if (at === 0 && needsPoster) await saveLastFrame(file)
    list.push(`file '${source}'\nduration ${seconds}\n`)
    total += seconds
  }
  const listFile = path.join(folder, 'pieces.txt')
  writeFileSync(listFile, list.join(''))
  const copied = words('-map 0:v -c:v copy -movflags +faststart')
  execFileSync('ffmpeg', [...QUIET, ...words('-f concat -safe 0 -i'), listFile, ...music(total), ...copied, file])
}

/** The end of each clip, where its result is seen. A spare second follows, so that the player turns back before the end. */
function cutPresentation({ file, clips }) {
  const share = CLIP_SECONDS / clips.length
  const ends = clips.map(
    (name, at) => `movie=${clipFile(name)},trim=${CLIP_SECONDS - share},setpts=PTS-STARTPTS,fade=d=0.2[end${at}];`,
  )
  const held = 'tpad=stop_mode=clone:stop_duration=1'
  const joined = `${ends.join('')}${clips.map((_, at) => `[end${at}]`).join('')}concat=n=${clips.length},fps=${FRAMES_A_SECOND},${held}`
  execFileSync('ffmpeg', [
    ...QUIET,
    '-f',
    'lavfi',
    '-i',
    joined,
    ...music(CLIP_SECONDS + 1),
    '-map',
    '0:v',
    ...VIDEO,
    file,
  ])
}

export async function cutLongFilms(folder) {
  cutPresentation(PRESENTATION)
  for (const film of LONG_FILMS) await join(film, folder)
}

/** Beside each film, the same in free codecs, for browsers that may not play H.264. */
export function saveFreeCopies(clips) {
  const files = [...clips.map(clipFile), ...[PRESENTATION, ...LONG_FILMS].map(({ file }) => file)]
  const codecs = words('-c:v libsvtav1 -preset 6 -crf 62 -g 300 -svtav1-params lp=2 -c:a libopus -b:a 24k')
  for (const file of files)
    execFileSync('ffmpeg', [...QUIET, '-i', file, ...codecs, file.replace(/mp4$/, 'webm')], { stdio: 'ignore' })
}
