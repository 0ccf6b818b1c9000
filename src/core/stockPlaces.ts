import { useMarketWords } from './marketWords'
import { useStockMode } from './stockMode'

/** Where a sale of one's own lowers the stock: with a stock of their own, the marketplaces hear nothing of it. */
export function useStockPlaces() {
  const { isShared } = useStockMode()
  const markets = useMarketWords()
  return {
    places: isShared ? markets('Складі, Prom і Розетці') : 'Складі',
    /** "The stock falls …" */
    fallText: `залишок спишеться ${isShared ? `і на ${markets('Prom/Розетці')}` : 'на Складі'}`,
    returnText: `списаний залишок повернеться${isShared ? ` на склад (і на ${markets('Prom/Розетку')})` : ''}`,
  }
}
