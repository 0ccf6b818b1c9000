import { Minus, Plane, Plus, Trash2, X } from 'lucide-react'
import { type FormEvent, useEffect, useState } from 'react'
import { useWrite, type Write } from '@/core/api/useWrite'
import { dotted, formatUah, parseAmount } from '@/core/format'
import { canDo } from '@/core/rights'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { enterGoesOn } from '@/ui_kit/enterGoesOn'
import { Field, FieldRow, TextField } from '@/ui_kit/Field'
import { IconButton } from '@/ui_kit/IconButton'
import { Loaded } from '@/ui_kit/Loaded'
import { Thumb } from '@/ui_kit/Thumb'
import { dayWithYear } from '../expiry'
import {
  addIncoming,
  changeOrderedBy,
  dropIncoming,
  priceText,
  receiveIncoming,
  refreshIncoming,
  rereadIncoming,
} from '../incomingData'
import { CurrencyChoice, FigureInput, LineText } from '../pieces'
import { articleOf } from '../scanData'
import { type IncomingGoodsRecord, type PurchaseCurrency, shownSku, stillOnTheWay } from '../stock'
import { useDollarRate, useIncoming } from '../stockData'
import { outcomeOf } from '../stockList'
import { onlyDigits, parseWhole } from '../typed'
import './incoming.css'

interface Props {
  /** The row that it was opened from. */
  prefill?: { sku: string; name: string }
  onClose: () => void
}

/** What is ordered from suppliers and has not arrived yet. */
export default function IncomingGoodsDialog({ prefill, onClose }: Props) {
  const incoming = useIncoming()
  const [texts, setTexts] = useState(() => blankTexts(prefill))
  const writing = useWrite({ otherwise: 'помилка', reread: rereadIncoming })
  useEffect(() => () => void refreshIncoming(), [])
  const mayChange = canDo('stock_edit')
  const howToAdd = mayChange ? ' Додай товар формою вище або самольотиком у рядку товару.' : ''
  return (
    <Dialog
      icon={Plane}
      title="Товар в дорозі"
      subtitle="Замовив і чекаєш · оприбуткуй коли прийде"
      maxWidth={640}
      isBusy={writing.isBusy}
      onClose={onClose}
    >
      <div className="lg-body stk-body">
        {mayChange && <IncomingForm prefill={prefill} texts={texts} onTexts={setTexts} writing={writing} />}
        {mayChange && (
          <p className="kx-hint">
            «Оприбуткувати» не записує боргу постачальнику. Для цього є «Прихід від постачальника»; тоді приберіть товар
            звідси.
          </p>
        )}
        <Loaded read={incoming} empty={`Поки нічого не їде.${howToAdd}`}>
          {(records) => (
            <ul className="stk-lines">
              {records.map((record) => (
                <IncomingLine key={record.id} record={record} writing={writing} />
              ))}
            </ul>
          )}
        </Loaded>
      </div>
    </Dialog>
  )
}

const blankTexts = (prefill: Props['prefill']) => ({ sku: prefill?.sku ?? '', qty: '', price: '', supplier: '' })
type Texts = ReturnType<typeof blankTexts>

interface FormProps extends Pick<Props, 'prefill'> {
  texts: Texts
  onTexts: (change: (texts: Texts) => Texts) => void
  writing: Write
}
function IncomingForm({ prefill, texts, onTexts, writing }: FormProps) {
  const [currency, setCurrency] = useState<PurchaseCurrency>('UAH')
  const rate = useDollarRate()
  const isAdding = writing.isRunning('add')
  const fieldOf = (name: keyof typeof texts) => ({
    value: texts[name],
    onChange: (text: string) => onTexts((now) => ({ ...now, [name]: text })),
  })

  const qtyField = fieldOf('qty')

  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    const [sku, qty] = [texts.sku.trim(), parseWhole(texts.qty)]
    if (!sku) return writing.setError('Вкажи артикул')
    if (!qty) return writing.setError('Кількість має бути > 0')
    const terms = { unit_cost: parseAmount(texts.price) ?? 0, currency, supplier_name: texts.supplier || undefined }
    const add = async () =>
      addIncoming({ sku: prefill ? sku : await articleOf(sku), name: prefill?.name || undefined, qty, ...terms })
    if (await writing.write(add, { key: 'add' })) onTexts((now) => (now === texts ? blankTexts(prefill) : now))
  }

  return (
    <form className="stk-stack" onSubmit={handleSubmit} onKeyDown={enterGoesOn}>
      <FieldRow>
        <TextField
          {...fieldOf('sku')}
          isMono
          label="Артикул"
          placeholder="напр. il0147"
          disabled={Boolean(prefill)}
          value={prefill ? shownSku(prefill.sku) : texts.sku}
        />
        <TextField
          {...qtyField}
          label="Кількість"
          placeholder="10"
          inputMode="numeric"
          onChange={(text) => qtyField.onChange(onlyDigits(text))}
        />
      </FieldRow>
      {prefill && <p className="kx-hint">{prefill.name}</p>}
      <div className="stk-halves">
        <Field label="Ціна за шт">
          {({ id }) => (
            <div className="stk-row">
              <FigureInput {...fieldOf('price')} id={id} label="Ціна за шт" placeholder="0" />
              <CurrencyChoice value={currency} onChange={setCurrency} />
            </div>
          )}
        </Field>
        <TextField
          {...fieldOf('supplier')}
          label="Постачальник (необовʼязково)"
          placeholder="напр. 1688 / постачальник"
        />
      </div>
      {currency === 'USD' && (
        <p className="kx-hint">
          При оприбуткуванні $ перерахується у грн по курсу НБУ{rate && ` (${formatUah(rate, { digits: 'cents' })})`} на
          момент приходу.
        </p>
      )}
      <ErrorNote error={writing.error} />
      <Button type="submit" size="lg" kind="primary" isBusy={isAdding} busyLabel="Додаю…">
        Додати в дорогу
      </Button>
    </form>
  )
}

function IncomingLine({ record, writing }: { record: IncomingGoodsRecord; writing: Write }) {
  const { id, sku, image_url, supplier_name, ordered_at } = record
  const name = record.name || shownSku(sku)
  const [hasCome, setCome] = useState(false)
  /** How many have come, as typed; null until somebody begins to take them in. */
  const [counted, setCounted] = useState<string | null>(null)
  const isIn = hasCome && stillOnTheWay(record) <= 0
  const disabled = isIn || writing.isRunning(id) || !canDo('stock_edit')
  const run = (work: () => Promise<unknown>) => writing.write(work, { key: id })

  async function receive() {
    const left = stillOnTheWay(record)
    const qty = parseWhole(counted ?? '') ?? left
    if (qty < 1 || qty > Math.max(1, left)) throw new Error(`У дорозі ${left} шт: вкажіть, скільки з них прийшло`)
    const { ok, msg } = outcomeOf('Товар оприбутковано', await receiveIncoming(record, qty))
    setCounted(null)
    setCome(true)
    if (!ok) throw new Error(msg)
  }
  return (
    <li className="stk-line incoming-line" data-wraps>
      <Thumb url={image_url} size={38} />
      <LineText name={name}>
        {dotted(shownSku(sku), priceText(record), supplier_name, dayWithYear(ordered_at))}
      </LineText>
      <IconButton
        icon={Minus}
        title="Прибрати 1 шт з дороги"
        disabled={disabled}
        onClick={() => run(() => changeOrderedBy(id, -1))}
      />
      <b className="stk-count">{stillOnTheWay(record)}</b>
      <IconButton
        icon={Plus}
        title="Додати 1 шт у дорогу"
        disabled={disabled}
        onClick={() => run(() => changeOrderedBy(id, 1))}
      />
      {counted === null && (
        <Button
          title="Оприбуткувати на склад (створює партію із собівартістю)"
          disabled={disabled}
          onClick={() => setCounted(String(stillOnTheWay(record)))}
        >
          {isIn ? 'Оприбутковано' : 'Оприбуткувати'}
        </Button>
      )}
      <IconButton
        icon={Trash2}
        isDanger
        title="Прибрати повністю з дороги"
        disabled={disabled}
        onClick={() => confirm(`Прибрати «${name}» з дороги? На склад не додасться.`) && run(() => dropIncoming(id))}
      />
      {counted !== null && (
        <form
          className="stk-row incoming-count"
          onSubmit={(event) => {
            event.preventDefault()
            void run(receive)
          }}
        >
          <span className="stk-grow">Скільки прийшло?</span>
          <FigureInput
            isWhole
            autoFocus={!NO_AUTO_KEYBOARD}
            label="Скільки прийшло, шт"
            placeholder={String(stillOnTheWay(record))}
            value={counted}
            onChange={setCounted}
          />
          <Button type="submit" kind="primary" disabled={disabled}>
            На склад
          </Button>
          <IconButton icon={X} title="Не оприбутковувати" onClick={() => setCounted(null)} />
        </form>
      )}
    </li>
  )
}
