import { Store } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { dotted, formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { shortFop } from '@/core/shopNames'
import { formatMessageTime } from '@/core/time'
import { channelColor, orderChannelLabel } from '@/core/vocab/channels'
import { ASKS_TO_CANCEL } from '@/orders/order'
import { AnimatedCheck } from '@/ui_kit/AnimatedCheck'
import { Button } from '@/ui_kit/Button'
import { Pill } from '@/ui_kit/Pill'
import { Thumb } from '@/ui_kit/Thumb'
import { deleteNpDraft } from '../waybillData'
import type { NpDraft, TodayWaybill } from '../waybillsContract'

interface RowProps {
  isSelected: boolean
  onToggle: (number: string) => void
}

const Channel = ({ of }: { of: string }) => (
  <span className="today-channel" style={{ '--channel': channelColor(of) } as CSSProperties}>
    {orderChannelLabel(of)}
  </span>
)

export function TodayWaybillRow({ waybill, isSelected, onToggle }: RowProps & { waybill: TodayWaybill }) {
  const {
    ttn,
    marketplace,
    order_id,
    date,
    product_image,
    product_name,
    items_count,
    client_name,
    price,
    print,
    carrier,
    asks_to_cancel,
  } = waybill
  const name = product_name ? `${product_name}${items_count > 1 ? ` +${items_count - 1}` : ''}` : '—'
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the tick inside is a button, and its press comes up to here
    <li className="today-row" onClick={() => onToggle(ttn)}>
      <AnimatedCheck checked={isSelected} title={`ТТН ${ttn}`} />
      <Thumb url={product_image} size={52} />
      <div className="today-text">
        <p>
          <Channel of={marketplace} /> {dotted(order_id && `#${order_id}`, formatMessageTime(date))}
        </p>
        <b>{name}</b>
        <p>
          {client_name} · {formatUah(price, { unit: 'грн' })}
        </p>
        {asks_to_cancel && <Pill tone="warning">{ASKS_TO_CANCEL}</Pill>}
      </div>
      <div className="today-ttn">
        <small>{print && print !== 'np' ? carrier : 'ТТН'}</small>
        <span className="kx-mono">{ttn}</span>
      </div>
    </li>
  )
}

export function NpDraftRow({ draft, isSelected, onToggle }: RowProps & { draft: NpDraft }) {
  const { ref, number, date, linked_client_name, recipient, linked_marketplace, linked_shop_name } = draft
  const { linked_order_id, linked_city, cost } = draft
  const [isDeleting, setDeleting] = useState(false)
  const name = linked_client_name || recipient

  async function handleDelete() {
    if (isDeleting || !window.confirm(`Видалити чернетку з НП?\n№ ${number} · ${name}`)) return
    setDeleting(true)
    try {
      await deleteNpDraft(ref)
    } catch (problem) {
      window.alert(`Помилка: ${errorText(problem, 'NP API')}`)
    } finally {
      setDeleting(false)
    }
  }

  const facts = [
    `№\u00a0${number}`,
    linked_order_id && `замовл.\u00a0#${linked_order_id}`,
    date.replace(/:\d+$/, '').replace(' ', '\u00a0'),
    linked_city,
  ].filter(Boolean)
  return (
    <li className="today-row" data-draft>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the tick inside is a button, and its press comes up to here */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the same */}
      <div className="today-pick" onClick={() => onToggle(number)}>
        <AnimatedCheck checked={isSelected} title={`Чернетка ${number}`} />
        <div className="today-text">
          <p>
            <b>{name || <i>(без імені клієнта)</i>}</b>
            {(linked_marketplace === 'prom' || linked_marketplace === 'rozetka') && <Channel of={linked_marketplace} />}
            {linked_shop_name && (
              <span className="today-shop">
                <Store size={12} aria-hidden="true" />
                {shortFop(linked_shop_name)}
              </span>
            )}
          </p>
          <p>
            <span className="glass-pill warn">Чернетка</span> {facts.join('\u00a0· ')}
          </p>
        </div>
      </div>
      {Boolean(cost) && <span className="today-cost">{formatUah(cost, { unit: 'грн' })}</span>}
      {canDo('ttn') && (
        <Button className="today-delete" isBusy={isDeleting} busyLabel="…" onClick={handleDelete}>
          Видалити
        </Button>
      )}
    </li>
  )
}
