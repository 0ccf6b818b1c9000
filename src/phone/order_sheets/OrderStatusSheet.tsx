/*
 * Moves one order to another status, together with the number or cancel reason that the step
 * demands. All input gathers in one draft, and each render derives from it and the order the
 * change, what it demands and whether it can be saved. Saving goes through a write that is given a
 * question for the user, and hands the checks on the waybill number and on cancelling to the save
 * itself.
 */
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { carrierMeant } from '@/core/vocab/carriers'
import { allowedStatuses } from '@/orders/allowedStatuses'
import { acceptedNext, offeredSteps, statusQuestion } from '@/orders/finalStatus'
import { demandOf, type OrderRecord, type StatusOption } from '@/orders/order'
import { useCancelReasons } from '@/orders/orderData'
import { saveOrderStatus } from '@/orders/orderWrites'
import { demandedNumbers, isReady, statusChange } from '@/orders/statusChange'
import { unseenCancelCheck } from '@/orders/unseenCancel'
import { unseenTtnCheck } from '@/orders/unseenTtn'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton, Waiting } from '../controls'
import { Choice, TextArea, TextField, tap } from '../screen_kit/pieces'
import { useStatusOptions } from './sheetData'

interface Props {
  o: OrderRecord
  onClose: () => void
  onChanged?: (status: string) => void
}

const choicesOf = (options: readonly StatusOption[]) =>
  options.map(({ value, label }) => [String(value), label] as const)

export function OrderStatusSheet({ o, onClose, onChanged }: Props) {
  // The status is held as text because the chips compare and return text. The order's own waybill
  // number is filled in from the start.
  const [draft, setDraft] = useState(() => ({
    status: String(o.status),
    reason: '',
    comment: '',
    ttn: o.ttn ?? '',
    duplicateId: '',
  }))
  const { data, error, mutate } = useStatusOptions(o)
  const reasons = useCancelReasons(o.marketplace === 'prom' ? 'prom' : null)
  const saving = useWrite({ staysBusy: true })
  // Both checks are made once, in the state initializer, so they go by the order as it was when
  // the sheet opened, even if a newer `o` arrives meanwhile.
  const [checkTtn] = useState(() => unseenTtnCheck(o))
  const [checkCanceled] = useState(() => unseenCancelCheck([o]))

  const { options, refusal } = allowedStatuses(acceptedNext(o, data?.statuses ?? []))
  // With no change there is no demand either, so the number field, the reasons and the save button
  // are off together.
  const change = statusChange(o.marketplace, o.status, draft)
  const demand = change && demandOf(o.marketplace, change.status)
  // A reason is picked from chips; the other demands are typed, and the order's carrier decides
  // the label, the hint and the draft field they go to.
  const number = demand && demand !== 'reason' && demandedNumbers(carrierMeant(o))[demand]
  // Merges into the latest draft and not that of this render, so two updates in a row do not drop
  // each other.
  const type = (part: Partial<typeof draft>) => setDraft((now) => ({ ...now, ...part }))

  const offered = offeredSteps(o.marketplace, options)
  // Steps and ends are two rows of chips over one `draft.status`. A new status empties the reason,
  // so one picked for an earlier choice does not stay in the draft; the number and the comment
  // stay.
  const choiceOf = (some: readonly StatusOption[], label: string) => (
    <Choice
      label={label}
      look="chips"
      options={choicesOf(some)}
      value={draft.status}
      onChange={(status) => type({ status, reason: '' })}
    />
  )

  async function save() {
    if (!change) return
    // The waybill check runs only for a change that carries a number, and comes first: if it
    // throws, the cancel check is not reached. `onChanged` waits for the save to resolve, so a
    // failed one is not announced.
    await saveOrderStatus(o.id, change, async (now) => {
      if (change.ttn) await checkTtn(change.ttn, now)
      await checkCanceled(change.status)
    })
    onChanged?.(change.status)
  }

  const footer = (
    <PrimaryButton
      disabled={!change || !isReady(demand, draft) || saving.isBusy}
      onClick={tap(() =>
        saving.write(save, {
          onDone: onClose,
          // The phone calls an order by its key.
          asks: change && statusQuestion([{ ...o, local_no: o.id }], change.status),
        }),
      )}
    >
      {saving.isBusy ? 'Зберігаю…' : 'Зберегти'}
    </PrimaryButton>
  )
  return (
    <BottomSheet title="Змінити статус" onClose={onClose} isBusy={saving.isBusy} footer={footer}>
      <div className="pw-stack">
        {!data ? (
          <Waiting error={error} onRetry={mutate} />
        ) : data.error ? (
          <ErrorNote>{data.error}</ErrorNote>
        ) : options.length === 0 ? (
          <Note tone="warning">
            Для цього статусу немає доступних переходів через API. Зміни у кабінеті маркетплейсу.
          </Note>
        ) : (
          <>
            {offered.steps.length > 0 && choiceOf(offered.steps, 'Статус')}
            {offered.ends.length > 0 && (
              <div className="pw-field">
                <span>{offered.endsTitle}</span>
                {choiceOf(offered.ends, offered.endsTitle)}
              </div>
            )}
          </>
        )}
        {refusal && <p className="ph-hint">{refusal}</p>}
        {number && (
          <div className="pw-field">
            <TextField
              label={number.label}
              placeholder={number.placeholder}
              inputMode={number.inputMode}
              value={draft[number.name]}
              onChange={(text) => type({ [number.name]: number.read(text) })}
            />
            <p className="ph-hint">{number.hint}</p>
          </div>
        )}
        {demand === 'reason' && (
          <div className="pw-field">
            <span>Причина скасування (обовʼязково для Prom)</span>
            {!reasons.data && <Waiting error={reasons.error} onRetry={reasons.mutate} />}
            <Choice
              label="Причина скасування"
              look="chips"
              options={choicesOf(reasons.data?.reasons ?? [])}
              value={draft.reason}
              onChange={(reason) => type({ reason })}
            />
          </div>
        )}
        <div className="pw-field">
          <span>Коментар (необовʼязково)</span>
          <TextArea
            aria-label="Коментар"
            rows={2}
            autoCapitalize="sentences"
            value={draft.comment}
            onChange={(comment) => type({ comment })}
          />
        </div>
        <ErrorNote error={saving.error} />
      </div>
    </BottomSheet>
  )
}
