/*
 * Lets a planned order be moved to another stage, given to somebody, cancelled or completed. Stage
 * and assignee are saved as soon as they are chosen, through useChoices; cancelling and completing
 * go through the write object handed in, which also carries the error shown here. complete()
 * checks the draft, builds the completion from it and sends that only after a pending change of
 * assignee has settled. The draft and the write object belong to the surrounding dialog, which
 * needs them for its own state.
 */
import { Check } from 'lucide-react'
import { useRef } from 'react'
import { useChoices } from '@/core/api/useChoices'
import type { Write } from '@/core/api/useWrite'
import { parseAmount } from '@/core/format'
import { canDo } from '@/core/rights'
import { keyed } from '@/stock/keyedRows'
import { Button } from '@/ui_kit/Button'
import { DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FieldRow, SelectField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { AmountField, isUnreadable } from '@/ui_kit/NumberFields'
import { decimalOrZero, fieldText, isBlank, wholeOrZero } from '../figures'
import { LineEditor, LineQuantity, MaterialChoice, materialOf, useMaterialChoices } from '../LineEditor'
import { lineProblem } from '../lineProblem'
import { cancelOrder, completeOrder, placeOrder, stageKey, useAssignees, useStages } from '../productionData'
import type { ProductionCompletion, ProductionOrderRecord } from '../records'
import { OrderStatus } from '../statuses'
import { useDraft } from '../useDraft'
import { OrderRemarks } from './OrderRemarks'

/**
 * The starting line of the draft, the line that the editor adds and the one lineProblem compares
 * with: all three have to agree on what counts as blank.
 */
const BLANK_LINE = { material: '', qty: '' }
/**
 * Select values are strings, hence String(id). The default covers records that are not loaded yet
 * and gives an empty list.
 */
const optionsOf = (records: readonly { id: number; name: string }[] = []) =>
  records.map(({ id, name }) => [String(id), name] as const)

/** What the completion of an order is told. */
export const useCompletionDraft = () =>
  useDraft(() => ({ labor: '', overhead: '', scrap: '', lines: [keyed(BLANK_LINE)] }))

interface Props {
  order: ProductionOrderRecord
  /**
   * Created by the dialog, so that it can tell whether anything is unsaved.
   */
  form: ReturnType<typeof useCompletionDraft>
  writing: Write
}
export function PlannedOrder({ order, form: { draft, bind, change }, writing }: Props) {
  const stages = useStages()
  const assignees = useAssignees()
  const { materials, problem } = useMaterialChoices()
  const { write, isBusy, isRunning, error, setError } = writing
  // Decides what is written off: with a recipe the completion carries no consumption and the line
  // editor is hidden; without one the user's lines are required.
  const hasRecipe = order.bom_id !== null
  // Without this right the material lines, the cost fields and the completing button are left out.
  // Stage, assignee and cancelling do not depend on it here.
  const mayComplete = canDo('stock_edit')

  // One instance serves both selects; their different keys keep the two choices apart.
  const placing = useChoices({ notice: 'Замовлення не переміщено' })
  const assigneeKey = `production-assignee:${order.id}`
  // The latest save of the assignee, for complete() to wait on. A ref is enough, as nothing on
  // screen depends on it; while it is undefined the await simply goes on.
  const assigning = useRef<Promise<unknown>>(undefined)
  const name = order.finished_name ?? order.finished_sku
  // The key tells the two writes apart, so that isRunning('complete') does not answer for a
  // cancellation. isBusy disables both buttons.
  const cancel = () =>
    write(() => cancelOrder(order.id), {
      key: 'cancel',
      asks: { title: `Не виготовляти «${name}», ${order.qty} шт?`, verb: 'Не виготовляти', isDanger: true },
    })

  function complete() {
    const { labor, overhead, scrap, lines } = draft
    // Comes before any conversion, because the conversions below would turn the text into a number
    // or zero and the mistake could no longer be seen. It covers the quantity of each line as well
    // as the three single fields.
    if ([labor, overhead, scrap, ...lines.map(({ qty }) => qty)].some(isUnreadable))
      return setError('Вкажи кількості й суми числами')
    // Keeps complete lines only. No material gives Number('') = 0 and drops out, and so does a
    // quantity of 0: of {'3', '2'} and {'5', ''} just material 3 with 2 remains, provided '' reads
    // as zero.
    const consumption = lines
      .map(({ material, qty }) => ({ material_id: Number(material), qty: decimalOrZero(qty) }))
      .filter(({ material_id, qty }) => material_id && qty > 0)
    // With a recipe an empty list is fine, since it is not sent.
    if (!hasRecipe && consumption.length === 0) return setError('Вкажи хоч одну позицію списання')
    // Looks at the lines as typed, because the filter above has already dropped the half-filled
    // ones. Otherwise one good line would let a forgotten quantity in another pass unnoticed.
    const half = !hasRecipe && lineProblem(lines, BLANK_LINE, ({ material }) => material)
    if (half) return setError(half)
    // Spreading false adds nothing, so a blank field is absent from the request instead of being
    // sent as 0. A typed 0 is sent: it is a value of its own, different from leaving the
    // placeholder's figure alone.
    const completion: ProductionCompletion = {
      ...(!isBlank(labor) && { labor_cost: parseAmount(labor) }),
      ...(!isBlank(overhead) && { overhead_cost: parseAmount(overhead) }),
      ...(!isBlank(scrap) && { scrap_qty: wholeOrZero(scrap) }),
      ...(!hasRecipe && { consumption }),
    }
    const finish = async () => {
      // Once the order is done, its work counts for whoever had it then.
      await assigning.current
      // Only the assignee is waited for, not a stage that is still being saved. The completion was
      // built before the wait, so later typing does not change it.
      await completeOrder(order.id, completion)
    }
    // Used for the question alone; the completion leaves blank scrap out.
    const bad = isBlank(scrap) ? 0 : wholeOrZero(scrap)
    // For 10 ordered and 3 scrapped the question speaks of 7 pieces to stock. Scrap of 12 would
    // make that -2, so asks is false then and finish goes to write without a question.
    const asks = bad <= order.qty && {
      title: `Завершити «${name}»: ${order.qty - bad} шт на склад, брак ${bad}?`,
      text: 'Матеріали спишуться. Повернути це можна лише вручну, по одному залишку.',
      verb: 'Завершити',
    }
    return write(finish, { key: 'complete', asks })
  }

  return (
    <>
      <div className="lg-body prod-body">
        <div className="kx-wrap">
          <OrderStatus status={order.status} />
        </div>
        <FieldRow>
          <SelectField
            label="Етап"
            savesAtOnce
            problem={!stages.data && stages.error ? 'Не вдалося завантажити етапи' : null}
            options={optionsOf(stages.data?.items)}
            value={String(placing.shown(stageKey(order.id), order.stage_id))}
            onChange={(id) =>
              placing.choose(stageKey(order.id), Number(id), (stage_id) => placeOrder(order.id, { stage_id }))
            }
          />
          <SelectField
            label="Виконавець"
            savesAtOnce
            problem={!assignees.data && assignees.error ? 'Не вдалося завантажити команду' : null}
            options={[['0', '— не призначено —'], ...optionsOf(assignees.data?.items)]}
            value={String(placing.shown(assigneeKey, order.assignee_id ?? 0))}
            onChange={(id) => {
              // Stores the promise for complete() to await. The choice '0' means nobody: a null
              // assignee is shown as 0, and choosing it sends assignee_id 0.
              assigning.current = placing.choose(assigneeKey, Number(id), (assignee_id) =>
                placeOrder(order.id, { assignee_id }),
              )
            }}
          />
        </FieldRow>
        {mayComplete && (
          <>
            {!hasRecipe && problem}
            {hasRecipe ? (
              <Note tone="positive" isNews={false}>
                Сировина спишеться за рецептом, готове <b>(+{order.qty} шт)</b> зарахується на склад автоматично.
              </Note>
            ) : (
              <LineEditor
                label="Що списати (без рецепта — вкажи вручну)"
                lines={draft.lines}
                blank={BLANK_LINE}
                addLabel="Додати"
                onChange={(lines) => change({ lines })}
              >
                {(line, changeLine) => (
                  <>
                    <MaterialChoice
                      materials={materials}
                      value={line.material}
                      onChange={(material) => changeLine({ material })}
                    />
                    <LineQuantity
                      unit={materialOf(materials, line.material)?.unit}
                      value={line.qty}
                      onChange={(qty) => changeLine({ qty })}
                    />
                  </>
                )}
              </LineEditor>
            )}
            <FieldRow>
              <AmountField label="Праця, ₴" placeholder={fieldText(order.labor_cost)} {...bind('labor')} />
              <AmountField label="Накладні, ₴" placeholder={fieldText(order.overhead_cost)} {...bind('overhead')} />
              <AmountField label="Брак, шт" placeholder="0" inputMode="numeric" {...bind('scrap')} />
            </FieldRow>
            <p className="prod-quiet">
              Праця/накладні — з рецепта. Брак не зараховується на склад і піднімає собівартість годних.
            </p>
          </>
        )}
        <OrderRemarks order={order} />
        <ErrorNote error={error} />
      </div>
      <DialogFooter>
        <div className="kx-dialog-aside">
          <Button size="lg" kind="ghost danger" disabled={isBusy} onClick={cancel}>
            Скасувати замовлення
          </Button>
        </div>
        {mayComplete && (
          <Button icon={Check} size="lg" kind="primary" disabled={isBusy} onClick={complete}>
            {isRunning('complete') ? '…' : 'Завершити виробництво'}
          </Button>
        )}
      </DialogFooter>
    </>
  )
}
