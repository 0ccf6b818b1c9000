import { useState } from 'react'
import { sendEvent } from '@/core/events'
import { dotted, formatUah } from '@/core/format'
import { canDo } from '@/core/rights'
import { useLastKnown } from '@/core/useLastKnown'
import { paymentLabel } from '@/core/vocab/payments'
import { fulfillingShopId } from '@/orders/order'
import { newParcel, unpaidText } from '@/orders/owes'
import { AskForPayment } from '@/payments/AskForPayment'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { SelectField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { isAcceptedByWaybill } from '../carrierChoice'
import type { CarrierPartProps } from '../carrierParts'
import { NpLogo } from '../form/NpLogo'
import { SenderSettingsLink } from '../form/SenderSettingsLink'
import { useWaybillAttempt } from '../form/useWaybillAttempt'
import { isSenderReady, npSenderPoints } from '../npSender'
import { makeQuickWaybill, notPushedText, tellNotPushed } from '../quickWaybill'
import { type MadeWaybill, useNpSettings } from '../waybillData'

const WEIGHTS = [undefined, 1, 2, 5] as const

/** A Nova Poshta waybill in one click, by the settings of the ФОП that ships. */
export function NpQuickPanel({ order }: CarrierPartProps) {
  const isRozetka = order.marketplace === 'rozetka'
  const shopId = fulfillingShopId(order)
  const { isMaking, problem, forgetProblem, attempt } = useWaybillAttempt(order)
  // Rozetka's cabinet knows the address; a refusal may still be about the sender.
  const { data: settings, error } = useNpSettings(isRozetka && !problem ? null : shopId)
  const [isSettingSender, setSettingSender] = useState(false)
  const lacksSender = Boolean(settings) && (isSettingSender || !isSenderReady(settings)) && canDo('settings')
  const senderLink = (onClose?: () => void) => (
    <SenderSettingsLink shopId={shopId} isOpen={isSettingSender} setOpen={setSettingSender} onClose={onClose} />
  )
  const points = npSenderPoints(isRozetka ? undefined : settings)
  const [chosen, setChosen] = useState('')
  const hadPoints = useLastKnown(`np_points:${shopId}`, isRozetka ? undefined : settings && points.length > 1)
  const hasPoints = hadPoints === 'true' && !isRozetka && !(error && !settings)
  const point = points.find(({ value }) => value === chosen) ?? points[0]
  const [weight, setWeight] = useState<number>()
  const [result, setResult] = useState<MadeWaybill | null>(null)

  const createNpTtnQuick = () =>
    attempt(async () => {
      const sender_warehouse_ref = points.length > 1 ? point?.warehouseRef : undefined
      const made = await makeQuickWaybill(order, { sender_warehouse_ref, weight })
      // What the panel says goes with it, as soon as the order is read again.
      tellNotPushed(made)
      setResult(made)
    })
  const openForm = () => sendEvent('waybill-form', { orderId: order.id, form: 'nova_poshta' })

  const labels = isAcceptedByWaybill(order)
    ? { idle: 'Прийняти + Виписати ТТН', busy: 'Приймаю + ТТН…' }
    : { idle: 'Виписати ТТН Нова Пошта', busy: 'Створюю ТТН…' }
  const { isUnpaid } = newParcel(order)
  return (
    <div className="wb-panel">
      {isUnpaid && (
        <Note tone="warning">
          <b>{unpaidText(order)}</b> (
          {order.marketplace === 'prom' ? 'Пром-оплата' : paymentLabel(order.payment_option_name)}). Не виписуй ТТН поки
          не надійде оплата — інакше відправиш неоплачений товар.
          <AskForPayment order={order} />
        </Note>
      )}
      {!result && hasPoints && (
        <SelectField
          label="Звідки відправляємо"
          disabled={!settings}
          value={point?.value ?? ''}
          options={settings ? points.map(({ value, label }) => [value, label] as const) : [['', '…']]}
          onChange={setChosen}
        />
      )}
      {!result && (
        <fieldset className="wb-weights">
          <legend>Вага:</legend>
          {WEIGHTS.map((kg) => (
            <button
              key={kg ?? 'usual'}
              type="button"
              aria-pressed={weight === kg}
              title={kg ? `ТТН з вагою ${kg} кг` : 'Вага з налаштувань Нової Пошти ФОПа'}
              onClick={() => setWeight(kg)}
            >
              {kg ? `${kg} кг` : 'як завжди'}
            </button>
          ))}
        </fieldset>
      )}
      <Button
        kind="primary"
        className="wb-create"
        data-dim={isUnpaid || undefined}
        disabled={isMaking || Boolean(result)}
        onClick={createNpTtnQuick}
      >
        <NpLogo />
        {isMaking ? labels.busy : labels.idle}
      </Button>
      {!result && (
        <button type="button" className="wb-link" disabled={isMaking} onClick={openForm}>
          або виписати вручну
        </button>
      )}
      {result && <Result {...result} />}
      {problem ? (
        <ErrorNote>
          <p>✗ {problem}</p>
          <div className="wb-ways">
            {lacksSender && senderLink(forgetProblem)}
            <button type="button" className="wb-link" onClick={openForm}>
              Виписати вручну →
            </button>
          </div>
        </ErrorNote>
      ) : (
        lacksSender && (
          <Note tone="warning">
            <p>Спершу потрібен відправник Нової Пошти.</p>
            {senderLink()}
          </Note>
        )
      )}
    </div>
  )
}

function Result(made: MadeWaybill) {
  const { ttn, recipient, city, warehouse, pushed_to_marketplace, push_error, cod, cod_amount } = made
  return (
    <Note isNews tone={push_error && !pushed_to_marketplace ? 'warning' : 'positive'}>
      <b>{ttn ? `✓ ТТН створено: ${ttn}` : '✓ Заявку на ТТН прийнято'}</b>
      {recipient && <p>Отримувач: {recipient}</p>}
      {(city || warehouse) && <p>{dotted(city, warehouse)}</p>}
      <p>
        {pushed_to_marketplace ? '✓ ТТН надіслано на маркетплейс' : push_error && notPushedText(made)}
        {cod ? ` · післяплата ${formatUah(cod_amount, { unit: 'грн', digits: 'exact' })}` : ' · без післяплати'}
      </p>
    </Note>
  )
}
