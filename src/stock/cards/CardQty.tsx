import { Check, Pencil, X } from 'lucide-react'
import { useState } from 'react'
import { canDo } from '@/core/rights'
import { useStockMode } from '@/core/stockMode'
import { IconButton } from '@/ui_kit/IconButton'
import { useRecordForm } from '@/ui_kit/useRecordForm'
import { cardChannel, hasOwnQty } from '../cardRules'
import { Toned } from '../pieces'
import type { MarketplaceCardRecord } from '../stock'
import { cardIn } from '../stockData'
import { parseWhole, signedDigits } from '../typed'
import { setCardQty } from './cardData'

const LABEL = 'Залишок на картці'

const textOf = ({ qty }: MarketplaceCardRecord) => ({ qty: String(qty ?? '') })

/** What one card holds; without a shared stock it is changed here. */
export function CardQty({ sku, card }: { sku: string; card: MarketplaceCardRecord }) {
  const { me, enabled: isShared } = useStockMode()
  const { form, isTyped, change, save, giveUp, isBusy, error, setError } = useRecordForm(
    cardIn(sku, card, 'card-qty', textOf),
    textOf(card),
    { names: { qty: LABEL }, send: ({ qty }) => setCardQty(card, Number(qty)), otherwise: 'помилка' },
  )
  const [isEditing, setEditing] = useState(isTyped)
  const mayEdit = Boolean(me) && !isShared && hasOwnQty(card) && canDo('stock_edit')

  function close() {
    giveUp()
    setEditing(false)
    setError(null)
  }
  async function handleSave() {
    const typed = parseWhole(form.qty)
    if (typed === null || typed < 0) return setError('Вкажіть кількість від 0')
    if (!isTyped || (await save({ qty: String(typed) }))) close()
  }

  if (!isEditing) {
    if (!form.qty && !mayEdit) return null
    return (
      <span>
        · залишок <b>{form.qty || '—'}</b>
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
          inputMode="numeric"
          data-inline
          // biome-ignore lint/a11y/noAutofocus: it has just taken the place of its pencil
          autoFocus
          readOnly={isBusy}
          value={form.qty}
          // What was typed before, and kept, is written on.
          data-replaced={!isTyped}
          onChange={({ target }) => change({ qty: signedDigits(target.value) })}
          onKeyDown={({ key }) => {
            if (key === 'Enter') void handleSave()
            if (key === 'Escape') close()
          }}
        />
        <IconButton icon={Check} title="Зберегти на майданчику" disabled={isBusy} onClick={handleSave} />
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
