import { existsSync } from 'node:fs'
import path from 'node:path'

export const onPath = (name) =>
  (process.env.PATH ?? '')
    .split(path.delimiter)
    .map((folder) => path.join(folder, name))
    .find(existsSync)

const NAMES = [
  // Without a window it needs a third less of the processor.
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]

/** The browser of this machine: a setting, or one on the PATH. */
export const knownChromium = () => process.env.CHROMIUM || NAMES.map(onPath).find(Boolean)
