import { storedUser } from './session'
import { type Work, whoseWork } from './whoseWork'

/** Why this person isn't offered something, with whose work it is; nothing where he may do it. */
export const notMine = (action: Work, work?: string) => whoseWork(storedUser() ?? {}, action, work)
