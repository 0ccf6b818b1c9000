import { mutate } from 'swr'
import { refreshKeys } from '@/core/api/reads'

/** The writes to one address that overlap: the answer from before the first, and the changes that have not failed. */
interface Overlap<Known> {
  before?: Known
  changes: Set<(known: Known) => Known>
  unanswered: number
}
const overlaps = new Map<string, unknown>()

/**
 * Shows a change before the server has answered, and reads the address anew afterwards. A failure takes it back at
 * once, and it alone: without a connection the new read would not come either.
 */
export async function writeAtOnce<Known, Answer>(
  address: string,
  change: (known: Known) => Known,
  send: () => Promise<Answer>,
): Promise<Answer> {
  const overlap = (overlaps.get(address) as Overlap<Known> | undefined) ?? { changes: new Set(), unanswered: 0 }
  overlaps.set(address, overlap)
  overlap.changes.add(change)
  overlap.unanswered++
  const show = (next: (known?: Known) => Known | undefined) => mutate<Known>(address, next, { revalidate: false })
  await show((known) => {
    overlap.before ??= known
    return known && change(known)
  })
  try {
    return await send()
  } catch (problem) {
    const { before, changes } = overlap
    changes.delete(change)
    if (before) await show(() => [...changes].reduce<Known>((known, kept) => kept(known), before))
    throw problem
  } finally {
    // Read between two answers, the address would show the second change taken back for a moment.
    if (--overlap.unanswered === 0) {
      overlaps.delete(address)
      void refreshKeys(address)
    }
  }
}
