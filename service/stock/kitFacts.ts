import type { KitComponent } from '@/catalogue/productKit'
import type { Store } from '../core/facts'
import { articleNow, withListed } from './cardFacts'

/** An article that is sold as a set of others. It and its components are spelled as their rows are. */
export interface KitFacts {
  id: string
  components: readonly KitComponent[]
}

declare module '../core/facts' {
  interface Facts {
    kit: KitFacts
    /** What a kit held when somebody took it, by "<holder> <kit>", and how many he still has. */
    takenKit: KitFacts & { taken: number }
  }
}

/** What a kit is made of today: two articles that were joined since are one component. */
export function partsNow(store: Store, components: readonly KitComponent[]): KitComponent[] {
  const needed = new Map<string, number>()
  for (const { sku, qty } of components) {
    const now = articleNow(store, sku)
    needed.set(now, (needed.get(now) ?? 0) + qty)
  }
  return [...needed].map(([sku, qty]) => ({ sku, qty }))
}

export const kitsWith = (store: Store, sku: string) =>
  store.kit.all().filter(({ components }) => components.some((part) => articleNow(store, part.sku) === sku))

export function kitsAvailable(store: Store, { components }: KitFacts): number {
  const counts = partsNow(store, components).map(({ sku, qty }) => {
    const part = store.stock.get(sku)
    return Math.floor(((part && withListed(part, part.qty)) ?? 0) / qty)
  })
  return Math.max(0, Math.min(...counts))
}

const takenId = (holder: string, sku: string) => `${holder} ${sku}`
export const takenKit = (store: Store, holder: string, sku: string) => store.takenKit.get(takenId(holder, sku))

/**
 * What moves in place of one piece of this row; nothing where that is the row itself. What a holder takes is kept until
 * all of it is back, so that the same comes back after the kit was changed or deleted.
 */
export function kitParts(
  store: Store,
  row: { id: string },
  delta: number,
  holder: string | undefined,
  isShared: boolean,
) {
  const held = holder ? takenKit(store, holder, row.id) : undefined
  const kit = isShared ? store.kit.get(row.id) : undefined
  // By their articles of today: what goods that are parted later have given comes back to them.
  const components = held?.components ?? (kit && partsNow(store, kit.components))
  if (!components || !holder) return components
  const taken = (held?.taken ?? 0) - delta
  if (taken > 0) store.takenKit.put({ id: takenId(holder, row.id), components, taken })
  else store.takenKit.remove(takenId(holder, row.id))
  return components
}
