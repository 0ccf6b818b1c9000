/*
 * Shows the goods whose competitors are watched, with the user's price, the lowest rival price and
 * recent events for each, and lets the user stop watching one. A single read of the watch list
 * feeds both the Telegram warning and the rows. Opening a product or the notification settings is
 * not done here but announced with sendEvent, while stopping a watch is written through saveWatch.
 */
import { Bell } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { sendEvent } from '@/core/events'
import { formatUah } from '@/core/format'
import { useConnectedChannels } from '@/core/shop'
import { formatUtcDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { Thumb } from '@/ui_kit/Thumb'
import type { WatchListItemRecord } from '../competitor'
import { Figure } from '../pieces'
import { saveWatch, useWatchList } from './competitorData'

export function CompetitorWatchList() {
  // The Telegram warning compares with false on purpose: while there is no data the flag is
  // undefined, and a plain negation would show the warning before the answer is known. It stands
  // outside Loaded, so it also appears above an empty list.
  const read = useWatchList()
  // Needed only for the empty state: with Prom or Rozetka connected it tells how to start
  // watching, otherwise it says that neither is connected.
  const channels = useConnectedChannels()
  return (
    <>
      <small>
        Щоночі перевіряємо конкурентів цих товарів, а вранці надсилаємо в Telegram, хто знизив чи підняв ціну, хто
        зʼявився новий і в кого товар закінчився. Додати товар — відкрийте його картку → «Конкуренти» → «Стежити».
      </small>
      {read.data?.telegram_connected === false && (
        <Note tone="warning">
          Telegram не підключено — сповіщення про конкурентів нікуди не прийдуть.{' '}
          <button type="button" className="kx-op-link" onClick={() => sendEvent('open-notify')}>
            Підключити Telegram
          </button>
        </Note>
      )}
      <Loaded
        read={read}
        isEmpty={({ items }) => items.length === 0}
        empty={
          <EmptyState
            icon={Bell}
            title="Ви ще ні за чим не стежите."
            text={
              channels.includes('prom') || channels.includes('rozetka')
                ? 'Відкрийте товар → блок «Конкуренти» → «Стежити».'
                : 'Стежити можна за товарами на Prom і Розетці, а їх не підключено.'
            }
          />
        }
      >
        {({ items }) => items.map((item) => <Watched key={`${item.marketplace} ${item.product_id}`} item={item} />)}
      </Loaded>
    </>
  )
}

/**
 * Each row has its own useWrite, so stopping one product disables that row's button and leaves the
 * others usable. The `false` given to saveWatch is the new watch state.
 */
function Watched({ item }: { item: WatchListItemRecord }) {
  const { product_id, marketplace, sku, price, min_price, competitors } = item
  const { write, isBusy } = useWrite({ notice: 'Не збережено' })
  // Both prices must be known, and an equal price is no undercut: a rival at 95 against 100 tints
  // the figure, one at 100 does not.
  const isUndercut = price !== null && min_price !== null && min_price < price
  // The lowest price is formatted only when there is at least one competitor; a count of 0 gives
  // the word for none instead. An empty sku drops the article part of the line.
  return (
    <article className="kx-card prd-row prd-watched">
      <Thumb url={item.image} size={42} />
      <button
        type="button"
        className="prd-bare prd-main"
        onClick={() => sendEvent('open-product', { id: product_id, marketplace })}
      >
        <b className="prd-clip">{item.name}</b>
        <small>
          {marketplace === 'rozetka' ? 'Розетка' : 'Prom'}
          {sku && ` · арт. ${sku}`} · перевірено {formatUtcDateTime(item.checked_at) || '—'}
        </small>
      </button>
      <div className="prd-figures">
        <Figure label="Ваша ціна">{price === null ? '—' : formatUah(price)}</Figure>
        <Figure label="Конкуренти" ink={isUndercut ? 'warning' : undefined}>
          {competitors ? `${competitors} · від ${formatUah(min_price)}` : 'немає'}
        </Figure>
        <Figure label="Подій за 7 днів">{item.events_7d}</Figure>
      </div>
      <Button disabled={isBusy} onClick={() => write(() => saveWatch({ productId: product_id, marketplace }, false))}>
        Не стежити
      </Button>
    </article>
  )
}
