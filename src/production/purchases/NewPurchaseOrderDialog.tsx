/*
 * Shows the form for a new purchase and sends it. The draft keeps what was typed as text; numbers,
 * total and request are worked out from it on each render. Picking a material proposes a price
 * from earlier purchases, and `create` checks the lines before it writes and hands the result to
 * `onCreated`.
 */
import { ShoppingCart } from 'lucide-react'
import { keyed } from '@/stock/keyedRows'
import { type PricedLine, pickedPrice } from '@/stock/typed'
import { SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { AmountField } from '@/ui_kit/NumberFields'
import { decimalOrZero, fieldText, formatUahSign, textOrNull } from '../figures'
import { LineEditor, LineInput, LineQuantity, MaterialChoice, materialOf, useMaterialChoices } from '../LineEditor'
import { lineProblem } from '../lineProblem'
import { TotalBox } from '../pieces'
import type { Made } from '../productionContract'
import { createPurchase, useProductionWrite, usePurchases, useSuppliers } from '../productionData'
import { useDraft } from '../useDraft'
import { lastPrice } from './lastPrice'

/**
 * Also the measure of an untouched line: `lineProblem` gets it for comparison, so a field added to
 * a line needs its blank value here.
 */
const BLANK_LINE: PricedLine & { material: string; qty: string } = { material: '', qty: '', price: '' }

interface Props {
  /**
   * Gets the answer of the server, in which the id may be absent.
   */
  onCreated: (purchase: Made) => void
  onClose: () => void
}
export function NewPurchaseOrderDialog({ onCreated, onClose }: Props) {
  // The fields stay strings, so a half-typed '2,' isn't rewritten under the user's hands. `keyed`
  // marks each line, so that removing one doesn't mix up the inputs of the rest.
  const { draft, bind, change, isDirty } = useDraft(() => ({
    supplier: '',
    extra: '',
    note: '',
    lines: [keyed(BLANK_LINE)],
  }))
  const { materials, hasNone, problem } = useMaterialChoices()
  const suppliers = useSuppliers()
  // Read regardless of status, as the last price may come from a purchase that is closed by now.
  const purchases = usePurchases('all')
  const { write, error, setError } = useProductionWrite()

  const extra_cost = decimalOrZero(draft.extra)
  // An unpicked material is '', which `Number` turns into 0; `create` takes that 0 as no material.
  const lines = draft.lines.map(({ material, qty, price }) => ({
    material_id: Number(material),
    qty_ordered: decimalOrZero(qty),
    unit_price: decimalOrZero(price),
  }))
  // The sum starts from the extra cost, so delivery is counted once: 10 units at 260 with 150 for
  // delivery come to 2750.
  const total = lines.reduce((sum, line) => sum + line.qty_ordered * line.unit_price, extra_cost)

  function usualPrice(id: string) {
    const material = materialOf(materials, id)
    // `||` and not `??`: a last price of 0 must also give way to the average cost. The same
    // happens while the purchases are still loading.
    const price = material && (lastPrice(purchases.data?.items ?? [], material.code) || material.avg_cost)
    // With neither price known the field stays empty instead of showing a 0 that looks like a real
    // price.
    return price ? fieldText(price) : ''
  }
  async function create() {
    // Drops the lines without a material or a quantity, so a blank line left at the end doesn't
    // get in the way.
    const items = lines.filter((line) => line.material_id && line.qty_ordered > 0)
    if (items.length === 0) return setError('Додай хоч одну позицію')
    // Looks at the draft and not at `items`: a half-filled line has already been filtered out
    // there and would be lost without a word.
    const half = lineProblem(draft.lines, BLANK_LINE, ({ material }) => material)
    if (half) return setError(half)
    // An unchosen supplier is '', which becomes 0 and then null, the value for a purchase without
    // one.
    const purchase = { supplier_id: Number(draft.supplier) || null, extra_cost, note: textOrNull(draft.note), items }
    await write(() => createPurchase(purchase), { onDone: onCreated })
  }

  // Picking a material passes the line and the usual price through `pickedPrice`, which decides
  // what becomes of the price field. Typing a price by hand clears `filled`, so the line no longer
  // carries the mark of a proposed price.
  return (
    <FormDialog
      isFinal
      icon={ShoppingCart}
      title="Нова закупка"
      subtitle="Прийми — сировина стане на склад з доставкою в собівартості"
      maxWidth={600}
      submitLabel="Створити"
      busyLabel="…"
      {...{ isDirty, error, onClose }}
      onSubmit={create}
    >
      {problem}
      {hasNone && <Note tone="warning">Спершу додай сировину у вкладці «Сировина».</Note>}
      <SelectField
        label="Постачальник (необов'язково)"
        problem={!suppliers.data && suppliers.error ? 'Не вдалося завантажити постачальників' : null}
        options={[
          ['', '— без постачальника —'],
          ...(suppliers.data?.items ?? []).map(({ id, name }) => [String(id), name] as const),
        ]}
        {...bind('supplier')}
      />
      <LineEditor
        label="Позиції"
        lines={draft.lines}
        blank={BLANK_LINE}
        addLabel="Додати позицію"
        onChange={(changed) => change({ lines: changed })}
      >
        {(line, changeLine) => (
          <>
            <MaterialChoice
              materials={materials}
              value={line.material}
              onChange={(material) => changeLine({ material, ...pickedPrice(line, usualPrice(material)) })}
            />
            <LineQuantity
              unit={materialOf(materials, line.material)?.unit}
              value={line.qty}
              onChange={(qty) => changeLine({ qty })}
            />
            <LineInput
              label="Ціна"
              placeholder="ціна"
              value={line.price}
              onChange={(price) => changeLine({ price, filled: undefined })}
            />
          </>
        )}
      </LineEditor>
      <AmountField
        label="Доп. витрати (доставка, мито), ₴"
        placeholder="0"
        hint="Розподілиться у собівартість сировини при прийманні."
        {...bind('extra')}
      />
      <TextField label="Нотатка" placeholder="Рахунок, дата…" {...bind('note')} />
      <TotalBox label="Разом до сплати">{formatUahSign(total)}</TotalBox>
    </FormDialog>
  )
}
