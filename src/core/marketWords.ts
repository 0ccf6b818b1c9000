/*
 * Chooses how to name the marketplaces from the flags on the account's shops. The hook takes the
 * shops from `useShops` and returns a function that hands them on with the caller's phrase, which
 * is both the key into the table and the answer while the shops are undefined.
 */
import { useShops } from './shop'
import { hasMarketplace } from './vocab/channels'

/** How the marketplaces that most accounts sell at are named together, one alone, and others. */
const WORDS = {
  'Prom/Розетці': { prom: 'Prom', rozetka: 'Розетці', others: 'маркетплейсах' },
  'Prom/Розетку': { prom: 'Prom', rozetka: 'Розетку', others: 'маркетплейси' },
  'Prom/Розетки': { prom: 'Prom', rozetka: 'Розетки', others: 'маркетплейсів' },
  'Складі, Prom і Розетці': { prom: 'Складі й Prom', rozetka: 'Складі й Розетці', others: 'Складі й маркетплейсах' },
} as const

type Shops = readonly Parameters<typeof hasMarketplace>[0][]
export function marketWords(shops: Shops | undefined, usual: keyof typeof WORDS): string {
  const isAt = (key: 'prom' | 'rozetka') => shops?.some((shop) => shop[`has_${key}`])
  if (!shops || (isAt('prom') && isAt('rozetka'))) return usual
  // Both main flags are cleared on a copy, so prom with kasta still counts as elsewhere and gives
  // `others`.
  const isElsewhere = shops.some((shop) => hasMarketplace({ ...shop, has_prom: false, has_rozetka: false }))
  // An empty list finds neither key, and falls to `others` as well.
  const only = !isElsewhere && (['prom', 'rozetka'] as const).find(isAt)
  return WORDS[usual][only || 'others']
}

/** Names the marketplaces that the account sells at. */
export function useMarketWords() {
  const { shops } = useShops()
  return (usual: keyof typeof WORDS) => marketWords(shops, usual)
}
