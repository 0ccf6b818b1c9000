/*
 * Shows one warning about where new prices apply and where the old ones stay, in the tense that
 * isAhead sets. Without a connected marketplace it draws nothing.
 */
import { useMarketWords } from '@/core/marketWords'
import { useConnectedChannels } from '@/core/shop'
import { isMarketplace } from '@/core/vocab/channels'
import { Note } from '@/ui_kit/Note'

/** A file's prices reach no marketplace. `isAhead`: it isn't imported yet. */
export function KeptPricesNote({ isAhead = false }: { isAhead?: boolean }) {
  const markets = useMarketWords()
  if (!useConnectedChannels().some(isMarketplace)) return null
  return (
    <Note tone="warning">
      {isAhead ? 'Ціни зміняться' : 'Ціни змінено'} в Каталозі, касі й вітрині. На {markets('Prom/Розетці')} вони{' '}
      {isAhead ? 'лишаться' : 'лишились'}: Склад → ціна → «Змінити на всіх».
    </Note>
  )
}
