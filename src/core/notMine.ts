import type { MemberAction } from './access'
import { storedUser } from './session'
import { whoseWork } from './whoseWork'

/** Why this person isn't offered something, with whose work it is; nothing where he may do it. */
export const notMine = (action: MemberAction, work?: string) => whoseWork(storedUser() ?? {}, action, work)
