/*
 * Fills the store with one product draft for each known product, each at a different stage:
 * priced, failed on import, or still bare. The generated listing and three photo addresses form
 * the card, and the state in the same position adds the rest.
 */
import type { Seed } from '../core/seed'
import { addDraft, type DraftFacts } from './draftFacts'
import { KNOWN_PRODUCTS, shapeAddress } from './playedProducts'
import { writeListing } from './playedWriter'

/** For each known product, how far its draft has got. */
const STATES: Partial<DraftFacts>[] = [
  { price: 1190, sku: 'AI-HUD-01', quantity: 12, rozetka: { price_old: 1490 } },
  { price: 1590, sku: 'AI-AIR-5', quantity: 8 },
  {
    price: 749,
    sku: 'AI-TRM-750',
    quantity: 20,
    status: 'failed',
    prom_import_error: 'Prom не завершив імпорт. Спробуйте ще раз',
  },
  {},
]

export const draftsSeed: Seed = {
  name: 'ai_cards',
  version: 3,
  accounts: ['owner'],
  run: ({ store, ago }) => {
    for (const [place, product] of KNOWN_PRODUCTS.entries()) {
      const { title_variants: titles, description, specs, keywords } = writeListing(product)
      const photos = [0, 1, 2].map((view) => shapeAddress(product.shape, 215, view))
      const card = { title: titles[0] ?? '', titles, description, characteristics: specs, keywords, photos }
      // The state is spread last, so its fields win over the card's. Place 0 is dated ago(4) and
      // place 3 ago(1).
      addDraft(store, { ...card, ...STATES[place] }, ago(4 - place))
    }
  },
}
