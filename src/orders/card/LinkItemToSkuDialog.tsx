import { Link2 } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { dotted } from '@/core/format'
import { selectAtOnce } from '@/core/selectAtOnce'
import { useDebounced } from '@/core/useDebounced'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { channelLabel } from '@/core/vocab/channels'
import { MOST_CARDS_FOUND, type SkuLinkCard } from '@/stock/stock'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FirstOnly } from '@/ui_kit/FirstOnly'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { Thumb } from '@/ui_kit/Thumb'
import type { OrderLineRecord } from '../order'
import { useSkuCards } from '../orderData'
import { linkOrderItem } from '../orderWrites'
import './LinkItemToSkuDialog.css'

interface Props {
  open: boolean
  orderPk: number
  item: OrderLineRecord
  onClose: () => void
}

/** Ties a line of an order to an article of the stock, chosen by a marketplace's card. */
export default function LinkItemToSkuDialog({ open, onClose, ...line }: Props) {
  return (
    <ThemedPortal>
      <LiquidGlassModal open={open} onClose={onClose} maxWidth={520}>
        <LGHeader
          icon={Link2}
          title="Привʼязати товар"
          subtitle={`${line.item.name}: виберіть той самий товар зі складу`}
          onClose={onClose}
        />
        <CardSearch key={line.item.id} {...line} onDone={onClose} />
      </LiquidGlassModal>
    </ThemedPortal>
  )
}

const firstWords = (name: string) => name.split(/\s+/).filter(Boolean).slice(0, 3).join(' ')

function CardSearch({ orderPk, item, onDone }: Omit<Props, 'open' | 'onClose'> & { onDone: () => void }) {
  const [text, setText] = useState(() => firstWords(item.name))
  const search = useDebounced(text, 300).trim()
  const { data, error, isLoading, mutate } = useSkuCards(search)
  const { isBusy, failure, write } = useWrite({ staysBusy: true })
  const cards = data?.items.filter(({ sku }) => sku.trim()) ?? []

  async function handleChoose({ sku }: SkuLinkCard) {
    if (await write(() => linkOrderItem(orderPk, item.id, sku))) onDone()
  }

  return (
    <div className="olink">
      <p>
        Це замовлення й нові замовлення цього товару з Епіцентру йтимуть за артикулом вибраного товару. Старі замовлення
        не змінюються. Зі складу товар списується, якщо увімкнено спільний склад.
      </p>
      <input
        className="lg-input"
        inputMode="search"
        placeholder="Назва або артикул…"
        aria-label="Назва або артикул"
        // An article typed at once takes the place of the name's words.
        ref={NO_AUTO_KEYBOARD ? undefined : selectAtOnce}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <div className="olink-list" aria-busy={isLoading}>
        {isLoading && <p>Шукаю…</p>}
        {data && cards.length === 0 && <p>Нічого не знайдено. Спробуйте іншу назву чи артикул.</p>}
        {error && !data && !isLoading && <ReadProblem onRetry={mutate}>{errorText(error)}</ReadProblem>}
        {cards.map((card) => (
          <button
            key={`${card.shop_id} ${card.marketplace} ${card.product_id}`}
            type="button"
            disabled={isBusy}
            onClick={() => handleChoose(card)}
          >
            <Thumb url={card.image_url} size={34} />
            <span>
              <b>{card.name}</b>
              <small>{placeOf(card)}</small>
            </span>
          </button>
        ))}
        <FirstOnly count={data?.items.length ?? 0} most={MOST_CARDS_FOUND} />
      </div>
      <ErrorNote error={failure} />
    </div>
  )
}

const placeOf = ({ marketplace, shop_name, sku, qty }: SkuLinkCard) =>
  dotted(channelLabel(marketplace), shop_name, `арт. ${sku}`, typeof qty === 'number' && `${qty} шт`)
