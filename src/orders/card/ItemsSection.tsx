import { Check, Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api'
import { showToast } from '@/core/events'
import { formatNumber } from '@/core/format'
import { writeSession } from '@/core/storage'
import { formatShortDateTime } from '@/core/time'
import { Thumb } from '@/ui_kit/Thumb'
import { LazyDialog, part } from '../LazyPart'
import type { OrderDetail, OrderLineRecord } from '../order'
import { savePacked, saveRozetkaQuantities } from '../orderData'
import { type Card, itemsSummary } from './cardFacts'
import { OrderCardSection, type SectionFrame } from './OrderCardSection'
import { asQuantity, changedQuantities, type Quantities, quantityNote, startQuantities } from './quantities'
import './ItemsSection.css'

const linkDialog = part(() => import('./LinkItemToSkuDialog'))

export function ItemsSection({ card: { order }, frame }: { card: Card; frame: SectionFrame }) {
  const { items } = order
  const [hasNote, setNote] = useState(false)
  const [editing, setEditing] = useState<{ start: Quantities; now: Quantities }>()
  const [isSaving, setSaving] = useState(false)
  const [linked, setLinked] = useState<{ item: OrderLineRecord; open: boolean }>()

  function handleEdit() {
    const start = order.marketplace === 'rozetka' && startQuantities(items)
    if (!start) return setNote(!hasNote)
    setNote(false)
    setEditing({ start, now: start })
  }
  async function handleSave() {
    if (!editing) return
    const changes = changedQuantities(editing.start, editing.now)
    if (changes.length === 0) return setEditing(undefined)
    setSaving(true)
    try {
      await saveRozetkaQuantities(order.id, changes)
      setEditing(undefined)
      showToast({ ok: true, title: 'Кількість змінено на Розетці' })
    } catch (problem) {
      showToast({ ok: false, title: 'Не вдалося змінити кількість', text: errorText(problem, 'помилка') })
    } finally {
      setSaving(false)
    }
  }

  const mayAsk = ['rozetka', 'prom', 'kasta'].includes(order.marketplace) && !editing
  return (
    <OrderCardSection
      {...frame}
      title={`Товари · ${items.length}`}
      summary={itemsSummary(order)}
      right={
        <>
          {mayAsk && (
            <button type="button" className="ocard-link" onClick={handleEdit}>
              Змінити кількість
            </button>
          )}
          <PackedToggle order={order} />
        </>
      }
    >
      {hasNote && !editing && <p className="ocard-note">{quantityNote(order.marketplace)}</p>}
      <ul className="oitems">
        {items.map((item) => {
          const id = item.purchase_id
          return (
            <li key={item.id}>
              <Thumb url={item.image_url} size={48} />
              <div className="oitems-text">
                <span title={item.name}>{item.name}</span>
                <ItemFacts item={item} />
                {(item.unlinked || item.linkable) && (
                  <button
                    type="button"
                    className="ocard-link"
                    title="Вибрати той самий товар зі складу — артикул на Епіцентрі не зміниться"
                    onClick={() => setLinked({ item, open: true })}
                  >
                    {item.unlinked ? 'Привʼязати' : 'Привʼязати до іншого товару'}
                  </button>
                )}
              </div>
              {editing && id ? (
                <QuantityField
                  value={editing.now[id] ?? 1}
                  isBusy={isSaving}
                  onChange={(quantity) => setEditing({ ...editing, now: { ...editing.now, [id]: quantity } })}
                />
              ) : (
                <div className="oitems-sum">
                  <span title={`Кількість: ${item.quantity}`} data-many={item.quantity > 1 || undefined}>
                    ×{item.quantity}
                  </span>
                  <b>{formatNumber(item.total)}</b>
                </div>
              )}
            </li>
          )
        })}
      </ul>
      {editing && (
        <div className="oitems-save">
          <span>Зміниться в замовленні на Розетці</span>
          <button type="button" className="kx-btn ghost" disabled={isSaving} onClick={() => setEditing(undefined)}>
            Скасувати
          </button>
          <button type="button" className="kx-btn primary" disabled={isSaving} onClick={handleSave}>
            {isSaving ? 'Зберігаю…' : 'Зберегти'}
          </button>
        </div>
      )}
      {items.length > 1 && (
        <div className="oitems-total">
          <span>Разом</span>
          <b>{formatNumber(order.amount_total)} грн</b>
        </div>
      )}
      {linked && (
        <LazyDialog
          part={linkDialog}
          open={linked.open}
          orderPk={order.id}
          item={linked.item}
          onClose={() => setLinked({ ...linked, open: false })}
        />
      )}
    </OrderCardSection>
  )
}

function ItemFacts({ item }: { item: OrderLineRecord }) {
  const { price, sku, stock_qty, unlinked } = item
  return (
    <small>
      {formatNumber(price)} грн/шт
      {sku && (
        <>
          {' · '}
          {/* biome-ignore lint/a11y/useValidAnchor: it does lead to a page, with a search for it */}
          <a
            href="#stock"
            title="Перейти до товару на складі"
            onClick={() => writeSession('kx_pending_search_stock', sku)}
          >
            {sku}
          </a>
          {typeof stock_qty === 'number' && (
            <>
              {' · '}
              <span data-none={stock_qty <= 0 || undefined}>на складі {stock_qty}</span>
            </>
          )}
          {unlinked && <b> · не привʼязано</b>}
        </>
      )}
    </small>
  )
}

interface QuantityProps {
  value: number
  isBusy: boolean
  onChange: (quantity: number) => void
}
function QuantityField({ value, isBusy, onChange }: QuantityProps) {
  // An emptied field stays empty while the next figure is typed.
  const [isEmpty, setEmpty] = useState(false)
  return (
    <div className="oitems-edit">
      <button type="button" aria-label="Менше" disabled={isBusy || value <= 1} onClick={() => onChange(value - 1)}>
        <Minus size={13} aria-hidden="true" />
      </button>
      <input
        type="number"
        className="kx-no-spin"
        aria-label="Кількість"
        min={1}
        max={999}
        disabled={isBusy}
        value={isEmpty ? '' : value}
        onChange={({ target }) => {
          setEmpty(target.value === '')
          onChange(asQuantity(target.value))
        }}
        onBlur={() => setEmpty(false)}
      />
      <button type="button" aria-label="Більше" disabled={isBusy || value >= 999} onClick={() => onChange(value + 1)}>
        <Plus size={13} aria-hidden="true" />
      </button>
    </div>
  )
}

function PackedToggle({ order }: { order: OrderDetail }) {
  const [isBusy, setBusy] = useState(false)
  const { packed_at } = order

  async function handleToggle() {
    setBusy(true)
    try {
      await savePacked(order, !packed_at)
    } catch (problem) {
      showToast({ ok: false, title: 'Не вдалося змінити «Запаковано»', text: errorText(problem) })
    } finally {
      setBusy(false)
    }
  }
  return (
    <button
      type="button"
      className="ocard-packed"
      aria-pressed={Boolean(packed_at)}
      disabled={isBusy}
      title={
        packed_at
          ? `Запаковано ${formatShortDateTime(packed_at)}. Натисніть, щоб зняти позначку`
          : 'Позначити запакованим без сканера'
      }
      onClick={handleToggle}
    >
      <i>
        <Check size={11} strokeWidth={3} aria-hidden="true" />
      </i>
      Запаковано
    </button>
  )
}
