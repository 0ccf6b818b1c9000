/** How many lives such a test plays, and which is the first. */
export const LIVES = Number(process.env.LIVES ?? 30)
export const FIRST_LIFE = Number(process.env.LIFE ?? 1)

/** For tests that try what may happen in any order. */
export type Pick = <Item>(items: readonly Item[]) => Item

/** The same choices for the same life. */
export function choices(life: number): Pick {
  let state = life * 0x9e3779b1
  return <Item>(items: readonly Item[]) => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return items[((mixed ^ (mixed >>> 14)) >>> 0) % items.length] as Item
  }
}

/** What went wrong in any of them: "" where all went well. */
export async function faultsOfLives(live: (life: number, pick: Pick) => Promise<string | null>): Promise<string> {
  const faults: string[] = []
  for (let life = FIRST_LIFE; life < FIRST_LIFE + LIVES; life++) faults.push((await live(life, choices(life))) ?? '')
  return faults.filter(Boolean).join('\n')
}
