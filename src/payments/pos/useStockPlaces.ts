import { useMarketWords } from '@/core/marketWords'
import { useStockMode } from '@/core/stockMode'

/** Where a sale at the till lowers the stock: with a stock of their own, the marketplaces hear nothing of it. */
export function useStockPlaces(): string {
  const { isShared } = useStockMode()
  const markets = useMarketWords()
  return isShared ? markets('Складі, Prom і Розетці') : 'Складі'
}
