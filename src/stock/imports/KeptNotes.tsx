/*
 * Warns which values of an imported file stay off the marketplaces: prices, and quantities while
 * shared stock is off. The same notes serve before and after the import, and the presence of
 * result switches them from future to past tense.
 */
import { useMarketWords } from '@/core/marketWords'
import { useConnectedChannels } from '@/core/shop'
import { useStockMode } from '@/core/stockMode'
import { isMarketplace } from '@/core/vocab/channels'
import { Note } from '@/ui_kit/Note'
import { keepsPrices, keepsQty, type ProductImportPreview, type ProductImportResult } from '../stock'

interface Props {
  preview: ProductImportPreview
  /** None yet: the file isn't imported. */
  result?: ProductImportResult
}

/** What of a file reaches no marketplace. */
export function KeptNotes({ preview, result }: Props) {
  const markets = useMarketWords()
  const { me, enabled } = useStockMode()
  // Returns after the last hook, so their order stays the same when a channel is connected or
  // removed.
  if (!useConnectedChannels().some(isMarketplace)) return null
  const there = markets('Prom/Розетці')
  // The quantity note also needs me: while that is empty, a falsy enabled alone raises no warning.
  return (
    <>
      {keepsPrices(preview) && (
        <Note tone="warning">
          {result ? 'Ціни змінено' : 'Ціни зміняться'} в Каталозі, касі й вітрині. На {there} вони{' '}
          {result ? 'лишились' : 'лишаться'}: Склад → ціна → «Змінити на всіх».
        </Note>
      )}
      {me && !enabled && keepsQty(preview, result?.pushed) && (
        <Note tone="warning">
          Залишки на {there} {result ? 'не змінились' : 'не зміняться'}: «Спільний склад» вимкнено.
        </Note>
      )}
    </>
  )
}
