import { createHash } from 'node:crypto'
import { DAY } from '../core/days'

/** A number from 0 up to 1 that is always the same for the same things. */
export const chance = (...things: (string | number)[]): number =>
  createHash('md5').update(things.join('|')).digest().readUInt32BE() / 2 ** 32

export const oneOf = <T>(list: readonly [T, ...T[]], ...things: (string | number)[]): T =>
  list[Math.floor(chance(...things) * list.length)] ?? list[0]

/** Like `chance`, but it changes every so many days, for each thing on days of its own. */
export function drift(day: string, everyDays: number, ...things: (string | number)[]): number {
  const spell = Math.floor(Date.parse(day) / DAY / everyDays + chance('phase', ...things))
  return chance(spell, ...things)
}
