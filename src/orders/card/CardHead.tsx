import { RefreshCw, Trash2, X } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { atFirstClick } from '@/core/doublePress'
import { showToast } from '@/core/events'
import { orderNoLabel } from '@/core/format'
import { useStockPlaces } from '@/core/stockPlaces'
import { formatShortDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { isKeptByBuyer } from '../moneyBack'
import { MarketplaceLabel } from '../OrderCells'
import type { OrderDetail, OrderRecord } from '../order'
import { resyncOrder } from '../orderData'
import type { DeleteOrder } from './useDeleteOrder'

const SOURCES: Readonly<Record<string, string>> = { prom: 'Prom', rozetka: 'Розетки' }

interface Props {
  orderPk: number
  /** Until the order is there its row tells the most. */
  known: OrderDetail | OrderRecord | undefined
  /** None until the order is there, and for orders that can't be deleted. */
  deletion: DeleteOrder | null
  onClose: () => void
}
export function CardHead({ orderPk, known, deletion, onClose }: Props) {
  const { returnText } = useStockPlaces()
  const source = SOURCES[known?.marketplace ?? '']
  const goods = known && isKeptByBuyer(known) ? 'товар лишиться в покупця' : returnText
  return (
    <header className="kx-op-head ocard-head">
      <div className="ocard-id">
        <h2 className="kx-mono">#{known?.order_id || orderPk}</h2>
        {known?.local_no && (
          <b className="kx-tnum" title="Номер у вашій нумерації">
            {orderNoLabel(known)}
          </b>
        )}
        {known && <MarketplaceLabel marketplace={known.marketplace} />}
        {known?.date_created && <time>· {formatShortDateTime(known.date_created)}</time>}
      </div>
      {source && <ResyncButton orderPk={orderPk} source={source} />}
      {deletion && (
        <Button
          icon={Trash2}
          kind="ghost"
          data-armed={deletion.isArmed || undefined}
          disabled={deletion.isDeleting}
          title={`Видалити замовлення свого магазину — ${goods}`}
          onClick={atFirstClick(deletion.press)}
        >
          {deletion.isArmed ? 'Точно видалити?' : 'Видалити'}
        </Button>
      )}
      <button type="button" className="lg-close" title="Закрити (Esc)" aria-label="Закрити" onClick={onClose}>
        <X size={16} aria-hidden="true" />
      </button>
    </header>
  )
}

function ResyncButton({ orderPk, source }: { orderPk: number; source: string }) {
  const { isBusy, write } = useWrite({ notice: 'Не вдалося оновити', otherwise: 'помилка' })
  const handleResync = () =>
    write(async () => {
      await resyncOrder(orderPk)
      showToast({ ok: true, title: 'Замовлення оновлено з маркетплейсу' })
    })
  return (
    <Button
      kind="ghost"
      title="Підтягнути свіжі дані цього замовлення з маркетплейсу: статус, ТТН, оплату"
      disabled={isBusy}
      onClick={handleResync}
    >
      <RefreshCw size={13} className={isBusy ? 'kx-spin' : undefined} aria-hidden="true" />
      {isBusy ? 'Оновлюю…' : `Оновити з ${source}`}
    </Button>
  )
}
