// npm run build && node scripts/media/films.mjs [clip…]: records the tour's clips from the running application,
// then cuts the long films from them. Needs ffmpeg.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { signIn, startService } from '../service.mjs'
import { launchBrowser } from './drawing.mjs'
import { CLIPS } from './films/clips.mjs'
import { cutLongFilms, saveClip, saveFreeCopies } from './films/cutting.mjs'
import { record } from './films/recording.mjs'

const asked = process.argv.slice(2)
const names = asked.length ? asked : Object.keys(CLIPS)
const unknown = names.filter((name) => !CLIPS[name])
if (unknown.length) throw new Error(`No such clip: ${unknown.join(', ')}. There are ${Object.keys(CLIPS).join(', ')}.`)

const folder = mkdtempSync(path.join(tmpdir(), 'kordyx-films-'))
const { address, service } = await startService(folder)
const browser = await launchBrowser()
try {
  const session = await signIn(address, 'owner@demo.test')
  // The clips promise news in Telegram, and the screens would say that nothing is connected.
  await fetch(`${address}/api/me/telegram`, {
    method: 'PATCH',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${session.token}` },
    body: JSON.stringify({ telegram_chat_id: '51234567' }),
  })
  for (const name of names) {
    await saveClip(name, await record(browser, address, session, CLIPS[name]), CLIPS[name])
    console.log(name)
  }
  await cutLongFilms(folder)
  saveFreeCopies(names)
} finally {
  await browser.close()
  service.once('exit', () => rmSync(folder, { recursive: true, force: true })).kill()
}
