import { accessSync, constants, existsSync, mkdirSync } from 'node:fs'
import path from 'node:path'
import { KeyMissing } from './core/secrets'
import { DATA_DIR, ORIGIN, PORT } from './core/settings'
import { isDiskFull } from './core/store'
import { openDataFolder } from './dataFolder'

/** What the person who starts it can mend gets one line, not a stack. */
export function giveUp(reason: string): never {
  console.error(reason)
  process.exit(1)
}

if (!Number.isInteger(PORT) || PORT < 0 || PORT > 65_535)
  giveUp(`PORT must be a number up to 65535, not "${process.env.PORT}".`)
if (ORIGIN && !/^https?:\/\/[^/]+$/.test(ORIGIN))
  giveUp(`ORIGIN must be an address like https://crm.example.com, not "${process.env.ORIGIN}".`)

/** Not `recursive`: where a folder can't be made (/proc), that never ends. */
function makeFolder(folder: string) {
  if (existsSync(folder)) return
  makeFolder(path.dirname(folder))
  mkdirSync(folder)
}

/** On a full disk this says so. */
export function withRoom<Result>(write: () => Result): Result {
  try {
    return write()
  } catch (problem) {
    if (isDiskFull(problem)) giveUp(`The disk is full: ${DATA_DIR}. Make room, or set DATA_DIR to another one.`)
    throw problem
  }
}

function openRecords() {
  try {
    makeFolder(DATA_DIR)
    accessSync(DATA_DIR, constants.W_OK)
    return withRoom(() => openDataFolder(DATA_DIR))
  } catch (problem) {
    if (problem instanceof KeyMissing)
      return giveUp(
        `${problem.message} is missing, and without it the keys and codes in this folder can't be read. Put it back from your backup, or set DATA_DIR to a new folder.`,
      )
    const { code = '', message } = problem as { code?: string; message: string }
    if (/BUSY|LOCKED/.test(code) || /locked/.test(message))
      return giveUp(
        `The data folder is in use by another service: ${DATA_DIR}. Stop it, or set DATA_DIR to another one.`,
      )
    return giveUp(`The data folder cannot be written: ${DATA_DIR} (${code || message}). Set DATA_DIR to another one.`)
  }
}

/** Nobody else can open this folder until the process ends. */
export const records = openRecords()
