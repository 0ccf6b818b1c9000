import { isUnanswered } from '@/core/api/failures'
import { setRead } from '@/core/api/reads'
import type { ShopRecord } from '@/core/shop'
import type { ShopFields } from './shopsContract'
import { createShop, readShops, refreshShops, saveShopFields } from './shopsData'

/**
 * A shop that is being made: one, however often that is tried. A request whose answer was lost may have made it, so the
 * next try looks first.
 */
export class NewShop {
  /** The account's first: another device may have made it since, and a second one would count every order twice. */
  readonly #isFirst: boolean
  #record: ShopRecord | undefined
  /** What was asked for without an answer, or may have been asked for elsewhere, and the shops that were there before. */
  #lost: { name: string | undefined; others: readonly ShopRecord[] } | undefined

  constructor({ isFirst = false } = {}) {
    this.#isFirst = isFirst
  }

  /** Whether it is there, or may be. */
  get isBegun() {
    return Boolean(this.#record ?? this.#lost)
  }

  get id() {
    return this.#record?.id
  }

  /** Takes the shops as they are now: one that was deleted since is made anew. */
  lookInto(shops: readonly ShopRecord[]) {
    if (!shops.some(({ id }) => id === this.#record?.id)) this.#record = undefined
  }

  async #find() {
    if (!this.#lost) return this.#record
    const { name, others } = this.#lost
    this.#record = (await readShops()).find((shop) => shop.name === name && !others.some(({ id }) => id === shop.id))
    this.#lost = undefined
    return this.#record
  }

  /** Gives these fields to the shop, which is made for that if need be: then with those of `start` as well. */
  async save(
    fields: ShopFields,
    start: Parameters<typeof createShop>[0],
    others: readonly ShopRecord[] = [],
  ): Promise<ShopRecord | undefined> {
    const all = { ...start, ...fields }
    if (this.#isFirst && !this.#record) this.#lost ??= { name: all.name, others }
    const known = await this.#find()
    if (known) {
      if (Object.keys(fields).length > 0) await saveShopFields(known.id, fields)
      return known
    }
    try {
      this.#record = (await createShop(all)).shop
      if (!this.#record) this.#lost = { name: all.name, others }
    } catch (problem) {
      if (isUnanswered(problem)) this.#lost = { name: all.name, others }
      throw problem
    }
    return this.#find()
  }

  /** The workspace sees it at once. The next answer tells what was connected, and one on its way is dropped by this. */
  show() {
    const shop = this.#record
    if (shop)
      void setRead('/api/shops', (known) => (known?.shops.length ? known : { shops: [shop] })).then(refreshShops)
  }
}
