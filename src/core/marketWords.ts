import { useShops } from './shop'

const ANY = {
  'Prom/Розетці': 'маркетплейсах',
  'Prom/Розетку': 'маркетплейси',
  'Prom/Розетки': 'маркетплейсів',
  'Складі, Prom і Розетці': 'Складі й маркетплейсах',
} as const

/** The marketplaces that most accounts sell at, by name; who sells elsewhere alone reads of marketplaces. */
export function useMarketWords() {
  const { shops } = useShops()
  const isElsewhere = shops?.every(({ has_prom, has_rozetka }) => !(has_prom || has_rozetka))
  return (usual: keyof typeof ANY): string => (isElsewhere ? ANY[usual] : usual)
}
