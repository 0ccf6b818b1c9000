import { useRef, useState } from 'react'
import { ApiError, errorText } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { canDo, NO_RIGHT_TEXT } from '@/core/rights'
import { useKeptText } from '@/core/useKeptText'
import type { CarrierKey } from '@/core/vocab/carriers'
import { isMarketplace } from '@/core/vocab/channels'
import type { StatusCode } from '@/core/vocab/orderStatuses'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassGridSegment } from '@/ui_kit/GlassGridSegment'
import { useResting } from '@/ui_kit/useResting'
import { offeredSteps, statusQuestion } from '../finalStatus'
import { OrderStatusPill } from '../OrderCells'
import { demandOf, type OrderDetail, type OrderRecord, type StatusOption } from '../order'
import { useCancelReasons } from '../orderData'
import { saveOrderStatus } from '../orderWrites'
import { demandedNumbers, isReady, type StatusDraft, statusChange } from '../statusChange'
import { unseenCancelCheck } from '../unseenCancel'
import { unseenTtnCheck } from '../unseenTtn'
import { CancelReasons, DemandedNumber } from './demandFields'
import { useOfferedStatuses } from './useOfferedStatuses'
import './OrderStatusEditor.css'

interface Props {
  orderPk: number
  marketplace: string
  currentTtn: string
  carrier: CarrierKey | 'other'
  currentStatus: StatusCode
  /** All of it, for what is asked before. */
  order: OrderRecord
  /** The server's own name of the status. */
  currentStatusLabel?: string | null
  /** Begins with the choice instead of the pill. */
  autoEdit?: boolean
  onChanged: () => void
  /** Leaves the editor; without it the pill comes back. */
  onClose?: () => void
}

const BLANK = { reason: '', comment: '', duplicateId: '' }
const isTyped = ({ comment, ttn, duplicateId }: Typed) => Boolean(comment || ttn || duplicateId)

/** Changes an order's status at its marketplace. */
export function OrderStatusEditor({ autoEdit = false, onClose, ...choice }: Props) {
  const [isEditing, setEditing] = useState(autoEdit)
  const [typed, setTyped, dropTyped] = useKeptText<Typed>(`order-status:${choice.orderPk}`, BLANK, isTyped)
  const mayChange = canDo('order_status')
  if (isEditing && mayChange)
    return (
      <Choice
        {...choice}
        typed={typed}
        setTyped={setTyped}
        dropTyped={dropTyped}
        onSaved={() => setEditing(false)}
        onLeave={() => {
          setTyped({ ...typed, reason: '' })
          if (onClose) onClose()
          else setEditing(false)
        }}
      />
    )
  return (
    <div className="ostat-read">
      <OrderStatusPill status={choice.currentStatus} name={choice.currentStatusLabel} mp={choice.marketplace} />
      {!mayChange && <small>{NO_RIGHT_TEXT}</small>}
      {mayChange && (
        <button
          type="button"
          className="ocard-link"
          onClick={(event) => {
            event.stopPropagation()
            setEditing(true)
          }}
        >
          Змінити
        </button>
      )}
    </div>
  )
}

const MOST_COMMENT = 250

/** An untouched number is the order's own: typed once more, a slip of the finger would replace it. */
type Typed = Omit<StatusDraft, 'status' | 'ttn'> & Partial<Pick<StatusDraft, 'ttn'>>
interface ChoiceProps extends Omit<Props, 'autoEdit' | 'onClose'> {
  typed: Typed
  setTyped: (typed: Typed) => void
  dropTyped: () => void
  onLeave: () => void
  onSaved: () => void
}
function Choice(props: ChoiceProps) {
  const { orderPk, marketplace, currentTtn, carrier, currentStatus, order } = props
  const { typed, setTyped, dropTyped, onChanged, onLeave, onSaved } = props
  const current = String(currentStatus ?? '')
  // Until something is chosen the order's own status counts, also when somebody else changes it meanwhile.
  const [chosen, setChosen] = useState<string>()
  const { isBusy, failure, write } = useWrite()
  const { options, refusal, waitText, isFailed } = useOfferedStatuses(order)
  const cancelReasons = useCancelReasons(marketplace === 'prom' ? marketplace : null)
  const frame = useRef<HTMLDivElement>(null)
  useResting(frame, isBusy, ':scope > :not(.ostat-buttons)')
  const [checkTtn] = useState(() => unseenTtnCheck({ id: orderPk, ttn: currentTtn }))
  const [checkCanceled] = useState(() => unseenCancelCheck([{ id: orderPk, marketplace, status: currentStatus }]))

  const draft = { status: chosen ?? current, ...typed, ttn: typed.ttn ?? currentTtn }
  const demand = draft.status === current ? null : demandOf(marketplace, draft.status)
  const number = demand && demand !== 'reason' && demandedNumbers(carrier)[demand]
  const comment = (
    <div className="ostat-comment">
      <textarea
        className="lg-input"
        rows={2}
        placeholder="Коментар для покупця (необовʼязково)"
        aria-label="Коментар для покупця"
        value={typed.comment}
        onChange={({ target }) => setTyped({ ...typed, comment: target.value.slice(0, MOST_COMMENT) })}
      />
      <small>
        {typed.comment.length}/{MOST_COMMENT}
      </small>
    </div>
  )

  const offered = offeredSteps(marketplace, options)
  const choiceOf = (some: readonly StatusOption[], ariaLabel: string) => (
    <GlassGridSegment
      ariaLabel={ariaLabel}
      items={some.map(({ value, label }) => ({ key: String(value), label }))}
      activeIndex={some.findIndex(({ value }) => String(value) === draft.status)}
      onSelect={(index) => {
        const status = String(some[index]?.value)
        setChosen(status)
        if (status !== 'canceled') setTyped({ ...typed, reason: '' })
      }}
    />
  )

  async function handleSave() {
    const change = statusChange(marketplace, currentStatus, draft)
    if (!change) return onLeave()
    const check = async (now: OrderDetail) => {
      if (change.ttn) await checkTtn(change.ttn, now)
      await checkCanceled(change.status)
    }
    const save = async () => {
      await saveOrderStatus(orderPk, change, check)
      dropTyped()
    }
    if (!(await write(save, { asks: statusQuestion([order], change.status) }))) return
    onSaved()
    onChanged()
  }

  return (
    <div ref={frame} className="ostat">
      {options.length === 0 && <p data-failed={isFailed || undefined}>{waitText}</p>}
      {offered.steps.length > 0 && choiceOf(offered.steps, 'Статус')}
      {offered.ends.length > 0 && (
        <>
          <h4>{offered.endsTitle}</h4>
          {choiceOf(offered.ends, offered.endsTitle)}
        </>
      )}

      {refusal && <p className="kx-hint">{refusal}</p>}
      {number && (
        <DemandedNumber
          label={number.label}
          hint={number.hint}
          placeholder={number.placeholder}
          inputMode={number.inputMode}
          value={draft[number.name]}
          onChange={({ target }) => setTyped({ ...typed, [number.name]: number.read(target.value) })}
        />
      )}
      {demand === 'reason' && (
        <CancelReasons read={cancelReasons} chosen={typed.reason} onChoose={(reason) => setTyped({ ...typed, reason })}>
          {comment}
        </CancelReasons>
      )}
      {/* Typed for another status, or days ago, it goes to the buyer with any: nobody may send it unseen. */}
      {demand !== 'reason' && draft.status !== current && typed.comment && comment}

      <div className="ostat-buttons">
        <Button disabled={isBusy} onClick={onLeave}>
          Закрити
        </Button>
        <Button
          kind="primary"
          isBusy={isBusy}
          busyLabel="Зберігаю…"
          disabled={!isReady(demand, draft)}
          onClick={handleSave}
        >
          {demand === 'reason' && !typed.reason ? 'Вибери причину' : 'Зберегти'}
        </Button>
      </div>
      {failure && (
        <ErrorNote>
          {errorText(failure, 'помилка')}
          {failure instanceof ApiError && [400, 409, 422].includes(failure.status) && (
            <small>
              Статус не змінено. Виберіть інший{isMarketplace(marketplace) && ' або змініть його в кабінеті майданчика'}
              .
            </small>
          )}
        </ErrorNote>
      )}
    </div>
  )
}
