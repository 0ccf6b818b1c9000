import { Check, Pencil, X } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { useStockMode } from '@/core/stockMode'
import { useKept } from '@/core/unsaved'
import { IconButton } from '@/ui_kit/IconButton'
import { cardChannel, hasOwnQty } from '../cardRules'
import { Toned } from '../pieces'
import { type MarketplaceCardRecord, priceRowKey } from '../stock'
import { parseWhole } from '../typed'
import { setCardQty } from './cardData'

/** What one card holds; without a shared stock it is changed here. */
export function CardQty({ card }: { card: MarketplaceCardRecord }) {
  const { me, enabled: isShared } = useStockMode()
  const shown = String(card.qty ?? '')
  const [text, setText, dropText] = useKept(`card-qty:${priceRowKey(card)}`, shown)
  const [isEditing, setEditing] = useState(text !== shown)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'помилка' })
  const mayEdit = Boolean(me) && !isShared && hasOwnQty(card)

  function close() {
    dropText()
    setEditing(false)
    setError(null)
  }
  async function save() {
    const qty = parseWhole(text)
    if (qty === null || qty < 0) return setError('Вкажіть кількість від 0')
    if (qty === card.qty || (await write(() => setCardQty(card, qty).then(() => dropText())))) close()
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
          aria-label="Залишок на картці"
          type="number"
          min={0}
          // biome-ignore lint/a11y/noAutofocus: it has just taken the place of its pencil
          autoFocus
          readOnly={isBusy}
          value={text}
          onChange={({ target }) => setText(target.value)}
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
