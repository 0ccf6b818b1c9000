import { Check, Pencil, X } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { useStockMode } from '@/core/stockMode'
import { useKeptChanges } from '@/core/useKeptChanges'
import { IconButton } from '@/ui_kit/IconButton'
import { overLatest } from '@/ui_kit/ownChanges'
import { cardChannel, hasOwnQty } from '../cardRules'
import { Toned } from '../pieces'
import { type MarketplaceCardRecord, priceRowKey } from '../stock'
import { parseWhole } from '../typed'
import { setCardQty } from './cardData'

const LABEL = 'Залишок на картці'

/** What one card holds; without a shared stock it is changed here. */
export function CardQty({ card }: { card: MarketplaceCardRecord }) {
  const { me, enabled: isShared } = useStockMode()
  const stored = { qty: String(card.qty ?? '') }
  const { form, opened, isTyped, change, giveUp } = useKeptChanges(`card-qty:${priceRowKey(card)}`, stored)
  const [isEditing, setEditing] = useState(isTyped)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'помилка' })
  const mayEdit = Boolean(me) && !isShared && hasOwnQty(card) && canDo('stock_edit')

  function close() {
    giveUp()
    setEditing(false)
    setError(null)
  }
  async function save() {
    const typed = parseWhole(form.qty)
    if (typed === null || typed < 0) return setError('Вкажіть кількість від 0')
    const store = async () => {
      // What was typed may have waited while others sold or counted.
      const { whole } = await overLatest({ opened, typed: form, read: async () => stored, names: { qty: LABEL } })
      await setCardQty(card, parseWhole(whole.qty) ?? typed)
      giveUp()
    }
    if (typed === card.qty || (await write(store))) close()
  }

  if (!isEditing) {
    if (card.qty === null && !mayEdit) return null
    return (
      <span>
        · залишок <b>{card.qty ?? '—'}</b>
        {mayEdit && (
          <IconButton
            icon={Pencil}
            className="stk-quiet"
            title={`Змінити залишок лише на цій картці ${cardChannel(card.marketplace).label}`}
            onClick={() => setEditing(true)}
          />
        )}
      </span>
    )
  }
  return (
    <>
      <span>
        · залишок
        <input
          className="kx-input stk-inline"
          aria-label={LABEL}
          type="number"
          inputMode="numeric"
          data-inline
          min={0}
          // biome-ignore lint/a11y/noAutofocus: it has just taken the place of its pencil
          autoFocus
          readOnly={isBusy}
          value={form.qty}
          // What was typed before, and kept, is written on.
          data-replaced={!isTyped}
          onChange={({ target }) => change({ qty: target.value })}
          onKeyDown={({ key }) => {
            if (key === 'Enter') void save()
            if (key === 'Escape') close()
          }}
        />
        <IconButton icon={Check} title="Зберегти на майданчику" disabled={isBusy} onClick={save} />
        <IconButton icon={X} title="Скасувати" disabled={isBusy} onClick={close} />
      </span>
      {error && (
        <Toned role="alert" tone="negative">
          {error}
        </Toned>
      )}
    </>
  )
}
