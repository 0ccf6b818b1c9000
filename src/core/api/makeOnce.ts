import { type Written, writeRecord } from './ownWrites'

interface Making<Item, Body> {
  body: Body
  send: () => Promise<Item>
  /** Whether a record that is new in the list is the one that this body asked for. */
  isMade: (item: Item, body: Body) => boolean
}
interface Doubt<Item> {
  body: unknown
  before: readonly Item[]
}
/** By list, what was sent and nobody has seen answered. */
const doubts = new Map<string, Doubt<unknown>>()

/**
 * For what must not be made twice: after a lost answer its list tells whether it was made, and so it does before the next
 * attempt. `list` reads the newest records.
 */
export async function makeOnce<Item extends { id: number }, Body>(
  list: Written<readonly Item[]>,
  { body, send, isMade }: Making<Item, Body>,
): Promise<Item> {
  let made: Item | undefined
  const findIn = (now: readonly Item[], { before, body }: Doubt<Item>) =>
    now.find((item) => !before.some(({ id }) => id === item.id) && isMade(item, body as Body))
  const answer = await writeRecord(list, {
    async send(_, before) {
      const doubt = doubts.get(list.key) as Doubt<Item> | undefined
      const earlier = doubt && findIn(before, doubt)
      if (!earlier) doubts.set(list.key, { body, before })
      made = earlier ?? (await send())
      return made
    },
    isDone(now, before) {
      made = findIn(now, { body, before })
      return made !== undefined
    },
  })
  doubts.delete(list.key)
  return (answer ?? made) as Item
}
