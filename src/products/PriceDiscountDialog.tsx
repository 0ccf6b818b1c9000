import { Tag } from 'lucide-react'
import { useState } from 'react'
import { useOwnEdits } from '@/core/api/ownEdits'
import { useWrite } from '@/core/api/useWrite'
import { shiftDay } from '@/core/dayTexts'
import { decimalComma, formatRate, formatUah, parseAmount } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canSeeCosts } from '@/core/rights'
import { kyivToday } from '@/core/time'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { type MasterStockRecord, ownQty, withQty } from '@/stock/stock'
import { tellKeptCards } from '@/stock/tellKeptCards'
import { onlyAmount, signedAmount } from '@/stock/typed'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { Field, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Note } from '@/ui_kit/Note'
import { EndingDiscount } from './EndingDiscount'
import { type CardPrice, cardPrice, savePrice, useLatestPrice } from './latestPrice'
import {
  buyerPreview,
  type PriceForm,
  type PriceRequest,
  ROZETKA_OLD_PRICE,
  removalRequest,
  saveRequest,
} from './pricing'
import { BuyerView, ProfitView } from './pricing/PriceOutcome'
import { rereadPrices, usePricingContext } from './pricingData'
import './pricing/pricing.css'

interface PriceDiscountDialogProps {
  shopId: number
  productId: number
  marketplace: string
  currentPrice: number | null
  currentOriginalPrice: number | null
  hasDiscount: boolean
  sku: string
  productName: string
  /** Its batches are those of all its cards. Missing once a write has taken it out of its opener's list. */
  row: MasterStockRecord | undefined
  /** Its opener closes it then. */
  onSaved: () => void
  onClose: () => void
}

const exactSum = (sum: number) => formatUah(sum, { digits: 'exact' })

const batchPanel = loadable(() => import('@/stock/BatchPanel'))

const UNITS = [
  ['amount', '₴'],
  ['percent', '%'],
] as const

function firstForm({ marketplace, price: current, original_price }: CardPrice): PriceForm {
  const isProm = marketplace === 'prom'
  const oldPrice = (original_price ?? 0) > (current ?? 0) ? original_price : null
  const price = decimalComma((isProm && oldPrice) || current || '')
  return { isProm, price, oldPrice, discount: '', unit: 'amount', until: shiftDay(kyivToday(), 30) }
}

/** The live price of one listing, with its discount at Prom or its promotion at Rozetka. */
export default function PriceDiscountDialog(props: PriceDiscountDialogProps) {
  const { hasDiscount, sku, productName, row, onClose, onSaved } = props
  const listed: CardPrice = {
    shop_id: props.shopId,
    product_id: props.productId,
    marketplace: props.marketplace,
    price: props.currentPrice,
    original_price: hasDiscount ? props.currentOriginalPrice : null,
  }
  const card = useOwnEdits(cardPrice(listed, sku).key, listed)
  const [form, setForm] = useState(() => firstForm(card))
  const latest = useLatestPrice({ card, startOf: firstForm, setForm })
  const [showsBatches, setShowsBatches] = useState(false)
  const [left, setLeft] = useState(row)
  const stocked = row ?? left
  const context = usePricingContext(card)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'помилка', reread: rereadPrices })
  const change = (part: Partial<PriceForm>) => setForm({ ...form, ...part })
  const { isProm } = form
  const { cost_price: cost = null, commission_pct = null } = context.data ?? {}
  const unknownCost = context.data ? 'не задана' : context.error ? 'не вдалося завантажити' : '…'
  const preview = buyerPreview(form)
  const earlier = form.oldPrice ?? context.data?.price_before
  const isAwaited = !context.data && !context.error

  async function send(requestOf: (form: PriceForm) => PriceRequest | string) {
    const problem = requestOf(form)
    if (typeof problem === 'string') return setError(problem)
    async function latestRequest(now: CardPrice) {
      const request = requestOf(await latest(form, now))
      if (typeof request === 'string') throw new Error(request)
      return request
    }
    if (await write(() => savePrice(listed, sku, latestRequest))) onSaved()
  }

  return (
    <>
      <FormDialog
        icon={Tag}
        title={isProm ? 'Ціна і знижка' : 'Ціна і акція'}
        subtitle={isProm ? 'Prom.ua' : 'Розетка'}
        maxWidth={440}
        cancelLabel={null}
        isBusy={isBusy}
        isLeavable
        // At Prom a price that goes before its discount is typed ends the running one. Rozetka has the one field.
        isFinal={isProm}
        error={error}
        onSubmit={() => send((filled) => saveRequest(filled))}
        onClose={onClose}
        actions={
          hasDiscount && (
            <Button size="lg" disabled={isBusy} onClick={() => send(removalRequest)}>
              {isProm ? 'Зняти знижку' : `Зняти акцію${preview ? `: ціна буде ${exactSum(preview.price)}` : ''}`}
            </Button>
          )
        }
      >
        <TextField
          label={isProm ? 'Базова ціна (₴)' : 'Ціна продажу (₴)'}
          placeholder={isProm ? '1500' : '1000'}
          hint={
            <>
              {isProm ? 'Це поле «Ціна» на сторінці товару у Prom' : 'По цій ціні товар продається на Розетці'}
              {earlier && earlier !== parseAmount(form.price) && (
                <>
                  {' · '}
                  <button type="button" className="kx-op-link" onClick={() => change({ price: decimalComma(earlier) })}>
                    було {exactSum(earlier)}
                  </button>
                </>
              )}
            </>
          }
          inputMode="decimal"
          autoFocus={!NO_AUTO_KEYBOARD}
          value={form.price}
          onChange={(text) => change({ price: signedAmount(text) })}
        />
        {isProm ? <DiscountFields form={form} onChange={change} /> : <Note>{ROZETKA_OLD_PRICE}</Note>}
        {isProm && hasDiscount && !(parseAmount(form.discount) ?? 0) && <EndingDiscount price={card.price} />}
        {preview && <BuyerView {...preview} />}
        {canSeeCosts() && (
          <Field
            label="Собівартість (₴)"
            hint="Weighted-avg з активних партій складу (FIFO). Змінити — через «Партії»."
          >
            {(control) => (
              <div className="prd-price-row">
                <input
                  {...control}
                  className="lg-input"
                  readOnly
                  value={cost === null ? unknownCost : formatRate(cost)}
                />
                {sku && (
                  <Button size="lg" onClick={() => setShowsBatches(true)}>
                    Партії
                  </Button>
                )}
              </div>
            )}
          </Field>
        )}
        {preview && (isAwaited || (commission_pct !== null && commission_pct >= 0)) && (
          <ProfitView
            market={isProm ? 'Prom' : 'Rozetka'}
            price={preview.price}
            commissionPct={commission_pct}
            cost={cost}
          />
        )}
      </FormDialog>
      {showsBatches && (
        <LazyPart
          part={batchPanel}
          sku={sku}
          name={productName}
          qty={stocked ? ownQty(stocked) : null}
          onSaved={(result) => {
            if (stocked) setLeft(withQty(stocked, result.new_qty ?? stocked.qty))
            tellKeptCards(result)
            void context.mutate()
          }}
          onClose={() => setShowsBatches(false)}
        />
      )}
    </>
  )
}

const DiscountFields = ({ form, onChange }: { form: PriceForm; onChange: (part: Partial<PriceForm>) => void }) => (
  <>
    <Field label="Знижка (опційно)">
      {(control) => (
        <div className="prd-price-row">
          <input
            {...control}
            className="lg-input"
            inputMode="decimal"
            autoComplete="off"
            placeholder={form.unit === 'percent' ? '15' : '500'}
            value={form.discount}
            onChange={({ target }) => onChange({ discount: onlyAmount(target.value) })}
          />
          <GlassSeg
            ariaLabel="Одиниця знижки"
            options={UNITS}
            value={form.unit}
            onChange={(unit) => onChange({ unit })}
          />
        </div>
      )}
    </Field>
    {(parseAmount(form.discount) ?? 0) > 0 && (
      <Field label="Діє до" hint="Prom не приймає знижок без терміну дії">
        {(control) => (
          <DateField {...control} className="lg-input" value={form.until} onChange={(until) => onChange({ until })} />
        )}
      </Field>
    )}
  </>
)
