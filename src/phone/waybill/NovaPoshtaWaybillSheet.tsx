import { useCallback, useEffect, useState } from 'react'
import { useWrite, type Write } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { decimalComma } from '@/core/format'
import { readText, writeText } from '@/core/storage'
import { fulfillingShopId, type OrderDetail, type OrderRecord, parcelRecipient } from '@/orders/order'
import { rereadOrder } from '@/orders/orderData'
import { onlyDigits } from '@/stock/typed'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { paidBefore, restText } from '@/waybills/cashOnDelivery'
import { isSenderReady, senderCityRef, sendingAddress } from '@/waybills/npSender'
import { useDropsDraft, useOrderForm } from '@/waybills/orderForm'
import { isPhoneValid } from '@/waybills/phone'
import { answered, isSumClear, sumNote, sumQuestion, typedAnew } from '@/waybills/typedSum'
import { requestNpWaybill, useNpSettings, useSenderChoice } from '@/waybills/waybillData'
import { BottomSheet } from '../BottomSheet'
import { PrimaryButton, Waiting } from '../controls'
import { useNpPlace } from '../screen_kit/NpPlacePicker'
import { Choice, TextField } from '../screen_kit/pieces'
import { SenderPointPicker } from '../screen_kit/SenderPointPicker'
import { SumReasonChoice } from '../screen_kit/SumReasonChoice'
import { QuickFill } from './QuickFill'
import { RecipientFields } from './RecipientFields'
import { collectedOn, collectsMoney, destinationOf, mayCollect, PAYERS, parcelOf, startingFields } from './waybillForm'

const NOTHING_TO_COLLECT =
  'Це накладений платіж, а сума післяплати 0 — Нова Пошта НЕ збере гроші з клієнта. Заповни суму або зніми накладений платіж вручну.'
const WARNING_MS = 45_000

interface Props {
  o: Pick<OrderRecord, 'id'>
  onClose: () => void
  onCreated?: (ttn: string) => void
}

/** The form waits for the order as it is now: a list's row knows neither its recipient nor what was prepaid. */
export function NovaPoshtaWaybillSheet({ o: { id }, onClose, onCreated }: Props) {
  const [order, setOrder] = useState<OrderDetail>()
  const [failure, setFailure] = useState<Error | null>(null)
  const [isTyped, setTyped] = useState(false)
  const writing = useWrite({ staysBusy: true })
  const load = useCallback(() => {
    setFailure(null)
    rereadOrder(id).then(setOrder, setFailure)
  }, [id])
  useEffect(load, [load])

  return (
    <BottomSheet
      title="Виписати ТТН Нова Пошта"
      subtitle={`Замовлення №${id}`}
      isTall
      onClose={onClose}
      isBusy={writing.isBusy}
      isDirty={isTyped}
    >
      {order?.id === id ? (
        <WaybillForm
          key={id}
          order={order}
          writing={writing}
          onTyped={() => setTyped(true)}
          onClose={onClose}
          onCreated={onCreated}
        />
      ) : (
        <Waiting error={failure} onRetry={load} />
      )}
    </BottomSheet>
  )
}

interface FormProps extends Omit<Props, 'o'> {
  order: OrderDetail
  writing: Write
  onTyped: () => void
}

function WaybillForm({ order: latest, writing, onTyped, onClose, onCreated }: FormProps) {
  const { order, form: fields, change, makeWaybill, collecting } = useOrderForm('np-phone', latest, startingFields)
  useDropsDraft(order.id)
  const shopId = fulfillingShopId(order)
  const place = useNpPlace(shopId)
  const { data: settings, error: settingsFailure, mutate: retrySettings } = useNpSettings(shopId)
  const { points, extras, hasChoice } = useSenderChoice(settings, shopId)
  const { write, isBusy, error, setError } = writing

  const point = sendingAddress(fields.senderPoint, points, extras)
  const weight = fields.weight ?? String(settings?.default_weight || readText('kx_np_weight') || '0.5')
  const parcel = parcelOf(weight, fields)
  const destination = destinationOf(fields, order.np_address, place.city?.ref, place.branch?.ref)
  const isSumKnown = !mayCollect(order) || isSumClear(order, fields)
  const isComplete = isSenderReady(settings) && isPhoneValid(fields.phone) && parcel && destination && isSumKnown
  const collected = collectedOn(order, fields)

  async function issue() {
    if (!isComplete) return
    const request = {
      sender_ref: settings.sender_ref ?? '',
      sender_city_ref: senderCityRef(point, points, extras, settings),
      sender_address_ref: point,
      sender_contact_ref: settings.sender_contact_ref ?? '',
      sender_phone: settings.sender_phone ?? '',
      recipient_name: fields.name.trim() || parcelRecipient(order).name,
      recipient_phone: fields.phone,
      description: 'Замовлення',
      payer_type: fields.payer,
      payment_method: 'Cash',
      backward_money: collected > 0 ? collected : null,
      ...parcel,
      ...destination,
    } as const
    const made = await makeWaybill(collecting((meant) => requestNpWaybill(meant, request)))
    if (made) writeText('kx_np_weight', weight)
    // The sheet goes at once, and would take the warning with it.
    if (made?.warning) showToast({ ok: false, title: `ТТН ${made.ttn}`, text: `⚠ ${made.warning}`, ms: WARNING_MS })
    if (made?.ttn) onCreated?.(made.ttn)
  }
  const handleIssue = () =>
    collectsMoney(order) && collected <= 0 ? setError(NOTHING_TO_COLLECT) : write(issue, { onDone: onClose })
  const question = sumQuestion(order, fields)
  const collectedHint = sumNote(order, fields) ?? (collected > 0 && paidBefore(order) > 0 && restText(order))

  return (
    <div className="pw-stack" onChange={onTyped}>
      <QuickFill shopId={shopId} place={place} person={fields} onPerson={change} />
      {!settings && settingsFailure && (
        <ReadProblem tone="negative" onRetry={retrySettings}>
          Не вдалось завантажити налаштування відправника
        </ReadProblem>
      )}
      {settings && !isSenderReady(settings) && (
        <Note tone="warning">Спочатку налаштуй відправника на сайті (Налаштування → ФОПи → Нова Пошта)</Note>
      )}
      {hasChoice && (
        <SenderPointPicker
          points={points}
          extras={extras}
          value={point}
          onChange={(senderPoint) => change({ senderPoint })}
        />
      )}
      <RecipientFields order={order} fields={fields} place={place} onChange={change} />
      <div className="pw-three">
        <TextField
          label="Вага, кг"
          inputMode="decimal"
          value={decimalComma(weight)}
          onChange={(text) => change({ weight: text.replace(',', '.') })}
        />
        <TextField
          label="Місць"
          inputMode="numeric"
          value={fields.seats}
          onChange={(text) => change({ seats: onlyDigits(text) })}
        />
        <TextField
          label="Оцінка, грн"
          inputMode="numeric"
          value={fields.cost}
          onChange={(text) => change({ cost: onlyDigits(text) })}
        />
      </div>
      <div className="pw-field">
        <span>Доставку оплачує</span>
        <Choice
          label="Доставку оплачує"
          options={PAYERS}
          value={fields.payer}
          onChange={(payer) => change({ payer })}
        />
      </div>
      {mayCollect(order) && (
        <>
          <TextField
            label="Післяплата (грн)"
            placeholder="порожньо = без післяплати"
            inputMode="decimal"
            value={fields.collected}
            onChange={(collected) => change(typedAnew(collected))}
          />
          {collectedHint && <p className="ph-hint">{collectedHint}</p>}
          {question.options.length > 0 && (
            <SumReasonChoice
              {...question}
              reason={fields}
              onChange={(reason) => change(answered(order, fields, reason))}
            />
          )}
        </>
      )}
      {!parcel && <Note tone="warning">Вкажіть вагу (більше 0 кг), кількість місць (1–100) і оцінку посилки</Note>}
      <ErrorNote error={error} />
      <PrimaryButton disabled={!isComplete} isBusy={isBusy} busyLabel="Виписую…" onClick={handleIssue}>
        Виписати ТТН
      </PrimaryButton>
    </div>
  )
}
