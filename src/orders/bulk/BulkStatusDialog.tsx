import { useState } from 'react'
import { askFirst } from '@/core/askFirst'
import { channelLabel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { DialogFooter, LeaveButton } from '@/ui_kit/Dialog'
import { TextField } from '@/ui_kit/Field'
import { LGHeader } from '@/ui_kit/LGHeader'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { allowedStatuses } from '../allowedStatuses'
import type { OrderDesk } from '../desk'
import { offeredSteps, statusQuestion } from '../finalStatus'
import { demandOf, type OrderRecord, type StatusOption } from '../order'
import { useCancelReasons, useStatuses } from '../orderData'
import { changeStatuses, dropUnsentComment, unsentComment } from './bulkActions'

interface FormProps {
  desk: OrderDesk
  /** The selected rows of the page. */
  orders: readonly OrderRecord[]
  onClose: () => void
}

/** One new status for the selected orders of one marketplace. */
export default function BulkStatusDialog({ open, ...form }: FormProps & { open: boolean }) {
  return (
    <LiquidGlassModal open={open} onClose={form.onClose} maxWidth={480}>
      <Form {...form} />
    </LiquidGlassModal>
  )
}

const MOST_COMMENT = 250
/** "Новий статус для …" */
const FOR_CHANNEL: Readonly<Partial<Record<string, string>>> = {
  prom: 'Prom',
  rozetka: 'Розетки',
  epicentr: 'Епіцентру',
  manual: 'Мого магазину',
  pos: 'Каси',
}

function Form({ desk, orders, onClose }: FormProps) {
  /** Selected on other pages: their status stays. */
  const [otherCount] = useState(() => desk.selected.current().size - orders.length)
  const marketplaces = [...new Set(orders.map(({ marketplace }) => marketplace))]
  const [marketplace, setMarketplace] = useState(marketplaces[0] ?? 'prom')
  const [status, setStatus] = useState('')
  const [reason, setReason] = useState('')
  const statuses = useStatuses(marketplace)
  const reasons = useCancelReasons(marketplace === 'prom' ? marketplace : null)
  const ofMarketplace = (key: string) => orders.filter((order) => order.marketplace === key)
  const changed = ofMarketplace(marketplace)
  const [comment, setComment] = useState(() => unsentComment(changed))
  const isReasonNeeded = demandOf(marketplace, status) === 'reason'
  const { options, refusal } = allowedStatuses(statuses.data?.statuses ?? [])
  const offered = offeredSteps(marketplace, options)

  function handleMarketplace(key: string) {
    setMarketplace(key)
    setStatus('')
    setReason('')
    // What was typed stays; what has waited is for its own buyers.
    if (comment === unsentComment(changed)) setComment(unsentComment(ofMarketplace(key)))
  }
  async function handleApply() {
    if (!status) return
    if (isReasonNeeded && !reason) return window.alert('Для скасування на Prom потрібна причина')
    // Before the dialog closes: whoever says no keeps the comment that he has typed.
    const question = statusQuestion(changed, status)
    if (question && !(await askFirst(question))) return
    onClose()
    void changeStatuses(desk, changed, {
      status,
      ...(isReasonNeeded && { reason }),
      ...(comment && { seller_comment: comment }),
    })
  }

  return (
    <>
      <LGHeader
        title="Змінити статус"
        subtitle={`Обрано: ${orders.length} замовлень${marketplaces.length > 1 ? ` · ${marketplaces.length} маркетплейси` : ''}`}
        onClose={onClose}
      />
      <div className="lg-body ord-bstat">
        {otherCount > 0 && (
          <p className="ord-bstat-note">Зміниться лише ця сторінка: ще {otherCount} обрано на інших.</p>
        )}
        {marketplaces.length > 1 && (
          <div className="ord-bstat-markets">
            {marketplaces.map((key) => (
              <ChoiceChip key={key} isOn={key === marketplace} onClick={() => handleMarketplace(key)}>
                {channelLabel(key)} ({ofMarketplace(key).length})
              </ChoiceChip>
            ))}
          </div>
        )}
        <Choice
          title={`Новий статус для ${FOR_CHANNEL[marketplace] ?? channelLabel(marketplace)} (${changed.length})`}
          options={offered.steps}
          chosen={status}
          onChoose={setStatus}
          read={statuses}
        />
        {offered.ends.length > 0 && (
          <Choice
            title={offered.endsTitle}
            options={offered.ends}
            chosen={status}
            onChoose={setStatus}
            read={statuses}
          />
        )}
        {refusal && <p className="kx-hint">{refusal}</p>}
        {isReasonNeeded && (
          <Choice
            title="Причина скасування (Prom вимагає)"
            isLong
            options={reasons.data?.reasons ?? []}
            chosen={reason}
            onChoose={setReason}
            read={reasons}
          />
        )}
        <TextField
          label="Коментар продавця (необов'язково)"
          placeholder="Видно покупцю · до 250 символів"
          value={comment}
          onChange={(text) => {
            dropUnsentComment(changed) // from now on the dialog asks before it is lost
            setComment(text.slice(0, MOST_COMMENT))
          }}
        />
      </div>
      <DialogFooter>
        <LeaveButton onLeave={onClose}>Закрити</LeaveButton>
        <Button size="lg" kind="primary" disabled={!status || (isReasonNeeded && !reason)} onClick={handleApply}>
          Застосувати · {changed.length}
        </Button>
      </DialogFooter>
    </>
  )
}

interface ChoiceProps {
  title: string
  isLong?: boolean
  options: readonly StatusOption[]
  chosen: string
  onChoose: (value: string) => void
  read: { data?: unknown; error?: unknown; mutate: () => unknown }
}
function Choice({ title, isLong, options, chosen, onChoose, read }: ChoiceProps) {
  return (
    <section>
      <h3>{title}</h3>
      {!read.data && !read.error && <p className="ord-bstat-note">Завантаження…</p>}
      {!read.data && Boolean(read.error) && (
        <ReadProblem className="ord-bstat-note" onRetry={read.mutate}>
          Не вдалося завантажити.
        </ReadProblem>
      )}
      <div className="ord-bstat-options" data-long={isLong}>
        {options.map(({ value, label }) => (
          <Button
            key={value}
            size="lg"
            kind={value === chosen ? 'selected' : undefined}
            aria-pressed={value === chosen}
            onClick={() => onChoose(value)}
          >
            {label}
          </Button>
        ))}
      </div>
    </section>
  )
}
