import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { formatRate, formatUah, parseAmount } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { AnnouncedNote } from '@/stock/AnnouncedNote'
import { useAnnounced } from '@/stock/announced'
import { deleteBatch, saveBatchExpiry, useBatches, useExpirySettings } from '@/stock/batchData'
import { isActiveBatch } from '@/stock/batches'
import { dayWithYear, fullDay } from '@/stock/expiry'
import { type BatchRecord, type PurchaseCurrency, shownSku } from '@/stock/stock'
import { tellKeptCards } from '@/stock/tellKeptCards'
import { parseWhole } from '@/stock/typed'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { BottomSheet } from '../BottomSheet'
import { MobileDateField, PrimaryButton, StateNote, Waiting } from '../controls'
import { haptic } from '../native'
import { currentPermissions } from '../permissions'
import { Caption, CurrencySwitch, RemoveButton, SmallButton, TextField, TextInput, tap } from '../screen_kit/pieces'
import { rereadGoods } from '../screen_kit/workData'
import { postBatch } from './goodsData'

interface Props {
  sku: string
  name: string
  onClose: () => void
}
const EMPTY = { qty: '', cost: '', notes: '', expires_at: '' }

export function BatchesSheet({ sku, name, onClose }: Props) {
  const batches = useBatches(sku)
  const expiry = useExpirySettings(sku)
  const isDated = expiry.data?.track_expiry
  const [isAdding, setAdding] = useState(false)
  const [form, setForm] = useState(EMPTY)
  const [currency, setCurrency] = useState<PurchaseCurrency>('UAH')
  const { write, isBusy, error } = useWrite({ reread: rereadGoods })
  const isOnlyCounted = !form.cost.trim() && !form.notes.trim() && !isDated
  const announced = useAnnounced([{ sku, qty: parseWhole(form.qty) ?? 0, isOnlyCounted }])

  async function add() {
    const [qty, unit_cost] = [parseWhole(form.qty) ?? 0, parseAmount(form.cost)]
    // Whoever sees no costs may not know this one.
    const isUnknown = !form.cost.trim() && !canSeeCosts()
    if (qty <= 0) throw new Error('Вкажіть кількість')
    if (!isUnknown && (unit_cost === null || unit_cost < 0)) throw new Error('Вкажіть собівартість')
    if (isDated === undefined) throw new Error('Ще не відомо, чи потрібен термін придатності — зачекайте')
    if (isDated && !form.expires_at) throw new Error('Вкажіть, до якої дати придатний товар')
    const { incoming } = announced
    const purchase = { sku, qty, unit_cost, currency, notes: form.notes.trim() || null, incoming }
    for (const one of announced.besides([purchase])) await postBatch(one, isDated ? form.expires_at : undefined)
    await announced.takeOff()
    haptic()
    setForm(EMPTY)
    setAdding(false)
  }

  const formButton = currentPermissions.act('stock_edit') && (
    <SmallButton data-no-drag disabled={isBusy} onClick={tap(() => setAdding(!isAdding))}>
      {isAdding ? 'Скасувати' : '+ Нова'}
    </SmallButton>
  )
  return (
    <BottomSheet
      title="Партії"
      subtitle={`${name} · ${shownSku(sku)}`}
      actions={formButton}
      isTall
      onClose={onClose}
      isBusy={isBusy}
      isDirty={isAdding && form !== EMPTY}
    >
      <div className="ph-stack">
        {isAdding && (
          <div className="ph-card ph-stack" ref={bringIntoView}>
            <TextField
              label="Кількість"
              inputMode="numeric"
              value={form.qty}
              onChange={(qty) => setForm({ ...form, qty })}
            />
            <TextField
              label="Собівартість за од."
              inputMode="decimal"
              value={form.cost}
              onChange={(cost) => setForm({ ...form, cost })}
            >
              <CurrencySwitch value={currency} onChange={setCurrency} />
            </TextField>
            {isDated && (
              <div className="pw-field">
                <span>Придатний до</span>
                <MobileDateField
                  label="Придатний до"
                  value={form.expires_at}
                  onChange={(expires_at) => setForm({ ...form, expires_at })}
                />
              </div>
            )}
            {isDated === undefined && expiry.error && (
              <ReadProblem tone="negative" onRetry={expiry.mutate}>
                Не вдалось дізнатися, чи потрібен термін придатності
              </ReadProblem>
            )}
            <TextInput
              placeholder="Нотатки (опц.)"
              value={form.notes}
              onChange={(notes) => setForm({ ...form, notes })}
            />
            {form.qty && <AnnouncedNote announced={announced} />}
            <ErrorNote error={error} />
            <PrimaryButton isBusy={isBusy} busyLabel="Додаю…" onClick={() => write(add)}>
              Додати партію
            </PrimaryButton>
          </div>
        )}
        {!batches.data && <Waiting error={batches.error} onRetry={batches.mutate} />}
        {batches.data?.length === 0 && <StateNote>Партій нема</StateNote>}
        {batches.data?.map((batch) => (
          <Batch key={batch.id} batch={batch} isDated={isDated} />
        ))}
      </div>
    </BottomSheet>
  )
}

/** The server keeps every cost in hryvnias, beside the rate of the purchase. */
function pieceCost({ unit_cost, currency, exchange_rate }: BatchRecord): string | null {
  if (typeof unit_cost !== 'number') return null
  return currency === 'USD'
    ? `${formatRate(unit_cost / (exchange_rate || 1))}\u00a0$/шт`
    : `${formatUah(unit_cost, { digits: 'rate' })}/шт`
}

function Batch({ batch, isDated }: { batch: BatchRecord; isDated: boolean | undefined }) {
  const { write, isBusy, error } = useWrite()
  const [until, setUntil] = useState('')
  const mayChange = currentPermissions.act('stock_edit')
  const cost = pieceCost(batch)
  const day = fullDay(batch.purchased_at) || '—'
  async function remove() {
    if (!confirm(`Видалити цю партію? Собівартість перерахується.\n${batch.qty_total} шт · ${day}`)) return
    await deleteBatch(batch.id).then(
      (result) => {
        haptic()
        tellKeptCards(result)
      },
      (problem) => alert(errorText(problem, 'Не вдалось видалити')),
    )
  }
  const lacksDate = isDated && isActiveBatch(batch) && !batch.expires_at
  const line = (
    <div className={`${lacksDate ? 'pw-line' : 'ph-row'} pw-wrapping`}>
      <Caption
        title={
          cost ? (
            <>
              {cost}
              <span data-ink="muted"> · {day}</span>
            </>
          ) : (
            day
          )
        }
      >
        Залишок {batch.qty_remaining}/{batch.qty_total}
        {batch.expires_at && ` · до ${dayWithYear(batch.expires_at)}`}
        {batch.notes && ` · ${batch.notes}`}
      </Caption>
      {batch.qty_consumed === 0 && mayChange && (
        <RemoveButton label="Видалити партію" disabled={isBusy} onClick={() => write(remove)} />
      )}
    </div>
  )
  if (!lacksDate || !mayChange) return line
  return (
    <div className="ph-card ph-stack">
      {line}
      <MobileDateField
        label="Придатний до"
        placeholder="Придатний до: вкажіть дату"
        value={until}
        onChange={setUntil}
      />
      {until && (
        <SmallButton disabled={isBusy} onClick={() => write(() => saveBatchExpiry(batch.id, until))}>
          Зберегти дату
        </SmallButton>
      )}
      <ErrorNote error={error} />
    </div>
  )
}
