import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { cancelGuard } from '@/orders/cancelGuard'
import { isCancelingOption, type OrderRecord, type StatusOption } from '@/orders/order'
import { saveOrderStatus, useCancelReasons } from '@/orders/orderData'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton, Waiting } from '../controls'
import { currentPermissions } from '../permissions'
import { Choice, TextArea, tap } from '../screen_kit/pieces'
import { useStatusOptions } from './sheetData'

interface Props {
  o: OrderRecord
  onClose: () => void
  onChanged?: (status: string) => void
}

const choicesOf = (options: readonly StatusOption[]) =>
  options.map(({ value, label }) => [String(value), label] as const)

export function OrderStatusSheet({ o, onClose, onChanged }: Props) {
  const [status, setStatus] = useState(String(o.status))
  const [reason, setReason] = useState('')
  const [comment, setComment] = useState('')
  const { data, error, mutate } = useStatusOptions(o)
  const reasons = useCancelReasons(o.marketplace === 'prom' ? 'prom' : null)
  const saving = useWrite({ staysBusy: true })
  const [checkCanceled] = useState(() => cancelGuard([o]))

  const options = (data?.statuses ?? []).filter(
    (one) => currentPermissions.act('order_cancel') || !isCancelingOption(one),
  )
  const needsReason = o.marketplace === 'prom' && status === 'canceled'
  const canSave = status !== String(o.status) && !(needsReason && !reason) && !saving.isBusy

  function handleStatus(next: string) {
    setStatus(next)
    setReason('')
  }
  async function save() {
    await checkCanceled(status)
    await saveOrderStatus(o.id, {
      status,
      reason: needsReason ? reason : undefined,
      seller_comment: comment.trim() || undefined,
    })
    onChanged?.(status)
  }

  const footer = (
    <PrimaryButton disabled={!canSave} onClick={tap(() => saving.write(save, { onDone: onClose }))}>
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
          <Choice label="Статус" look="chips" options={choicesOf(options)} value={status} onChange={handleStatus} />
        )}
        {needsReason && (
          <div className="pw-field">
            <span>Причина скасування (обовʼязково для Prom)</span>
            {!reasons.data && <Waiting error={reasons.error} onRetry={reasons.mutate} />}
            <Choice
              label="Причина скасування"
              look="chips"
              options={choicesOf(reasons.data?.reasons ?? [])}
              value={reason}
              onChange={setReason}
            />
          </div>
        )}
        <div className="pw-field">
          <span>Коментар (необовʼязково)</span>
          <TextArea aria-label="Коментар" rows={2} autoCapitalize="sentences" value={comment} onChange={setComment} />
        </div>
        <ErrorNote error={saving.error} />
      </div>
    </BottomSheet>
  )
}
