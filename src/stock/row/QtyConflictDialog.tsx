import { Package } from 'lucide-react'
import { useId, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FormDialog } from '@/ui_kit/FormDialog'
import { AmountField } from '@/ui_kit/NumberFields'
import { RadioCard } from '@/ui_kit/RadioCard'
import { articleText, type ConflictCard, priceRowKey, type QtyChange, type QtyConflict, shownSku } from '../stock'
import { sendStockQty } from '../stockData'
import type { Outcome } from '../stockList'
import { parseWhole } from '../typed'
import type { RowActions } from './useRowActions'

interface Props {
  conflict: QtyConflict
  onSet: RowActions['setStockQty']
  onDone: (outcome: Outcome) => void
  onClose: () => void
}

export default function QtyConflictDialog({ conflict, onSet, ...props }: Props) {
  if ('cards' in conflict) return <DifferingCards {...conflict} {...props} />
  const handleChosen = (qty: number) => onSet(conflict.sku, qty, conflict.now)
  return <ChangedQty {...conflict} onChosen={handleChosen} onClose={props.onClose} />
}

interface ChangedProps extends QtyChange {
  sku: string
  qty: number
  onChosen: (qty: number) => void
  onClose: () => void
}
/** What was typed may be a count of all that is there, or of what was there with what has come. */
function ChangedQty({ sku, qty, seen, now, toSend, onChosen, onClose }: ChangedProps) {
  const [chosen, setChosen] = useState<number>()
  const name = useId()
  const added = qty - (seen ?? qty)
  const known = now ?? 0
  const rest = added === 0 ? 'Стільки, як зараз' : `Теперішні ${known} ${added > 0 ? `і ще ${added}` : `без ${-added}`}`
  const free = Math.max(0, qty - (toSend ?? 0))
  // Two may come to the same.
  const choices = new Map([
    [Math.max(0, known + added), rest],
    [qty, toSend === 0 ? 'Стільки є насправді' : 'Стільки є без проданих, що чекають відправки'],
    ...(toSend ? [[free, `На всій полиці ${qty}: у продажу ${free}`] as const] : []),
  ])

  function handleSubmit() {
    if (chosen !== undefined) onChosen(chosen)
    return true
  }
  return (
    <FormDialog
      icon={Package}
      title="Залишок тим часом змінився"
      subtitle={`${articleText(sku)} · було ${seen ?? '—'} шт, зараз ${now ?? '—'}`}
      maxWidth={480}
      canSubmit={chosen !== undefined}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      {[...choices].reverse().map(([one, meaning]) => (
        <RadioCard
          key={meaning}
          name={name}
          title={`${one} шт`}
          checked={chosen === one}
          onChoose={() => setChosen(one)}
        >
          {meaning}
        </RadioCard>
      ))}
    </FormDialog>
  )
}

interface CardsProps extends Pick<Props, 'onDone' | 'onClose'> {
  sku: string
  qty: number
  cards: ConflictCard[]
}
/** The cards of an article hold different quantities: one number for all of them overwrites that. */
function DifferingCards({ sku, cards, qty: asked, onDone, onClose }: CardsProps) {
  const [text, setText] = useState(String(asked))
  const { write, error } = useWrite({ otherwise: 'помилка' })
  const qty = parseWhole(text) ?? -1

  async function send() {
    const { errors = [] } = await sendStockQty(sku, qty, true)
    if (errors.length > 0) throw new Error(errors.join('\n'))
  }
  const handleSubmit = () =>
    write(send, { onDone: () => onDone({ ok: true, msg: `${shownSku(sku)}: ${qty} шт на всіх картках` }) })

  return (
    <FormDialog
      icon={Package}
      title="На картках різна кількість"
      subtitle={articleText(sku)}
      maxWidth={480}
      submitLabel={qty < 0 ? 'Поставити на всіх' : `Поставити ${qty} на всіх`}
      busyLabel="Записуємо…"
      cancelLabel={error ? 'Закрити' : 'Скасувати'}
      canSubmit={qty >= 0}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <ul className="stk-lines">
        {cards.map((card) => (
          <li key={priceRowKey(card)} className="stk-line">
            <span className="stk-text">
              <span>
                <b>{card.label}</b>
                {card.shop_name && ` · ${card.shop_name}`}
              </span>
            </span>
            <b>{card.qty ?? '—'} шт</b>
          </li>
        ))}
      </ul>
      <AmountField
        label="Поставити на всіх"
        unit="шт"
        inputMode="numeric"
        hint="Кількість запишемо на кожну картку на майданчику. Одну картку можна змінити окремо — олівець біля залишку в розгорнутому товарі."
        value={text}
        onChange={setText}
      />
      <ErrorNote className="stock-errors" error={error} />
    </FormDialog>
  )
}
