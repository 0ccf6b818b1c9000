import { Box } from 'lucide-react'
import { useId, useState } from 'react'
import { useRead } from '@/core/api/reads'
import { useWrite } from '@/core/api/useWrite'
import '@/catalogue/catalogueContract'
import { dotted, pluralUk } from '@/core/format'
import { useStockMode } from '@/core/stockMode'
import { Button } from '@/ui_kit/Button'
import { DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { KXCheck } from '@/ui_kit/KXCheck'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { Note } from '@/ui_kit/Note'
import { RadioCard } from '@/ui_kit/RadioCard'
import { cardChannel } from './cardRules'
import { LineText, ScrollList } from './pieces'
import { articleText, type MarketplaceCardRecord } from './stock'
import { saveStockMode, useStockRows } from './stockModeData'
import './StockModeDialog.css'

type Mode = 'market' | 'shared'

const MODES: { key: Mode; title: string; text: string }[] = [
  {
    key: 'market',
    title: 'Залишки веду на маркетплейсах',
    text: 'Головний — маркетплейс. Склад показує кількість з карток Prom, Розетки та інших; сам Kordyx нічого не розсилає. Змінили кількість у Складі чи продали в Касі — зміниться лише відповідна картка. Підходить, якщо кількість умовна («1» = є в наявності) або одна позиція викладена кількома картками.',
  },
  {
    key: 'shared',
    title: 'Спільний склад Kordyx',
    text: 'Kordyx веде одну кількість на артикул і сам виставляє її на всіх картках з цим артикулом на всіх маркетплейсах. Продаж в одному місці зменшує залишок усюди; товар закінчився — картки знімаються з наявності.',
  },
]
const CONDITIONS = [
  'Кількість на маркетплейсах — реальна (не «1» як позначка «є в наявності»)',
  'Один артикул — це один товар: усі картки з однаковим артикулом продають ту саму річ',
]

interface StockModeDialogProps {
  open: boolean
  onClose: () => void
  onDone: (isShared: boolean) => void
  /** No way out but a choice. */
  required?: boolean
  nextLabel?: string
}

export default function StockModeDialog({ open, onClose, onDone, required = false, nextLabel }: StockModeDialogProps) {
  return (
    <LiquidGlassModal open={open} onClose={required ? undefined : onClose} maxWidth={540} zIndex={1340}>
      <LGHeader
        icon={Box}
        title="Як вести залишки?"
        subtitle="Можна змінити будь-коли: Склад → «Спільний склад»"
        onClose={required ? undefined : onClose}
      />
      <ModeForm onClose={required ? undefined : onClose} onDone={onDone} saveLabel={nextLabel || 'Зберегти вибір'} />
    </LiquidGlassModal>
  )
}

const qtyAtCard = ({ marketplace, qty }: MarketplaceCardRecord) =>
  qty === null ? '' : `${cardChannel(marketplace).label} ${qty}`

/** All cards of these goods will sell as many pieces as the emptiest one holds. */
function DifferingNote() {
  const { data } = useStockRows()
  if (!data) return null
  const differing = data.items.filter(({ variations }) => new Set(variations.flatMap(({ qty }) => qty ?? [])).size > 1)
  const count = differing.length
  if (count === 0) return null
  return (
    <Note tone="warning">
      {data.total > data.items.length && `Серед перших ${data.items.length} товарів: `}
      <b>
        {count} {pluralUk(count, 'товар має', 'товари мають', 'товарів мають')} різні кількості на картках.
      </b>{' '}
      Усі картки продаватимуть найменшу з них: перевірте, чи стільки є насправді.
      <details>
        <summary>Показати товари</summary>
        <ScrollList label="Товари з різними кількостями">
          {differing.map(({ sku, name, variations }) => (
            <li key={sku} className="stk-line">
              <LineText name={name}>{dotted(articleText(sku), ...variations.map(qtyAtCard))}</LineText>
            </li>
          ))}
        </ScrollList>
      </details>
    </Note>
  )
}

interface FormProps {
  onClose?: () => void
  onDone: (isShared: boolean) => void
  saveLabel: string
}
/** Mounted anew each time the dialog opens, with the mode as it is then. */
function ModeForm({ onClose, onDone, saveLabel }: FormProps) {
  const { enabled, chosen: isChosen } = useStockMode()
  // Sold sets take their pieces from a shared stock alone.
  const hasSets = (useRead('/api/product-kits').data?.items.length ?? 0) > 0
  const [chosen, setMode] = useState<Mode>()
  const mode = chosen ?? (enabled || (hasSets && !isChosen) ? 'shared' : 'market')
  const [confirmed, setConfirmed] = useState([enabled, enabled])
  const { isBusy, failure, write } = useWrite()
  const name = useId()
  const isReady = !isBusy && (mode === 'market' || confirmed.every(Boolean))

  async function save() {
    const isShared = mode === 'shared'
    if (await write(() => saveStockMode(isShared))) onDone(isShared)
  }

  return (
    <form
      className="kx-dialog-form"
      onSubmit={(event) => {
        event.preventDefault()
        if (isReady) void save()
      }}
    >
      <div className="lg-body stock-mode">
        {MODES.map(({ key, title, text }) => (
          <RadioCard key={key} name={name} title={title} checked={mode === key} onChoose={() => setMode(key)}>
            {text}
          </RadioCard>
        ))}
        {hasSets && !enabled && (
          <Note>У вас є комплекти: їхні складові списуються з кожним продажем лише у спільному складі.</Note>
        )}
        {mode === 'shared' && (
          <div className="stock-mode-conditions">
            {CONDITIONS.map((condition, index) => {
              const isOn = confirmed[index] ?? false
              const confirm = (next: boolean) => setConfirmed(confirmed.map((was, at) => (at === index ? next : was)))
              return (
                <div key={condition}>
                  <KXCheck checked={isOn} onChange={confirm} ariaLabel={condition} />
                  <button type="button" tabIndex={-1} onClick={() => confirm(!isOn)}>
                    {condition}
                  </button>
                </div>
              )
            })}
            {!enabled && <DifferingNote />}
            <small>
              Почнемо з кількостей, що зараз стоять на маркетплейсах; минулі замовлення повторно не списуємо.
            </small>
          </div>
        )}
        <ErrorNote error={failure} otherwise="Не вдалося зберегти" />
      </div>
      <DialogFooter>
        {onClose && (
          <Button size="lg" onClick={onClose}>
            Скасувати
          </Button>
        )}
        <Button type="submit" size="lg" kind="primary" disabled={!isReady}>
          {isBusy ? 'Зберігаю…' : saveLabel}
        </Button>
      </DialogFooter>
    </form>
  )
}
