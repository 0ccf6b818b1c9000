import { useEffect, useState } from 'react'
import { errorText } from '@/core/api/failures'
import { Declined } from '@/core/askFirst'
import { dotted } from '@/core/format'
import { useShops } from '@/core/shop'
import { type PaymentKind, paymentKind } from '@/core/vocab/payments'
import type { OrderDetail } from '@/orders/order'
import type { MeantOrder } from '@/orders/readDoubts'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { GradientSpinner } from '@/ui_kit/spinners'
import type { RozetkaCarrier } from '../carrierParts'
import { isPaidInFull, paidBefore, restText } from '../cashOnDelivery'
import { CollectedField } from '../form/CollectedField'
import { WaybillModal } from '../form/WaybillModal'
import { dropForm } from '../oneWaybill'
import { useOrderForm } from '../orderForm'
import { parcelAddress } from '../recipient'
import { makeRzdWaybill, useRzdProgress } from '../rzdData'
import { isPending, type RzdProgress, showProgressOf, showRzdProblem } from '../rzdProgress'
import { isSumClear } from '../typedSum'
import type { WaybillFormProps } from '../WaybillForm'
import { requestRzdWaybill, useOrderParcel, useRzdSettings } from '../waybillData'
import type { OrderParcelRecord } from '../waybillsContract'
import { MEASURES, rzdRequest, senderOf, startForm, usualMeasures } from './form'
import { AlwaysInsure, useInsurance } from './insurance'
import { Done, Progress } from './Progress'
import { RzdNumberField } from './RzdNumberField'
import { Sender } from './Sender'
import '../waybills.css'
import './rozetka.css'

const RzdLogo = () => <BrandLogo brand="rozetka-delivery" size={26} radius={7} />

/** A waybill of Rozetka's own delivery, or of Meest through Rozetka. Its number comes some time after the request. */
export default function RozetkaDeliveryDialog({ order, form, onClose }: WaybillFormProps) {
  const carrier: RozetkaCarrier = form === 'meest_by_rozetka' ? 4 : 1
  const progress = useRzdProgress(order.id)
  useEffect(() => showProgressOf(order.id), [order.id])
  return (
    <WaybillModal
      icon={RzdLogo}
      title={`Створити ТТН ${carrier === 4 ? 'Meest (через Розетку)' : 'ROZETKA Delivery'}`}
      subtitle={`Замовлення #${order.order_id || order.id}`}
      onClose={onClose}
    >
      {(close) =>
        progress?.phase === 'done' ? (
          <Done order={order} {...progress} onClose={close} />
        ) : (
          <Form order={order} carrier={carrier} progress={progress} onClose={close} />
        )
      }
    </WaybillModal>
  )
}

interface FormProps {
  order: OrderDetail
  carrier: RozetkaCarrier
  progress: RzdProgress | undefined
  onClose: () => void
}
function Form({ order: latest, carrier, progress, onClose }: FormProps) {
  const { order: seen, form, change, following, collecting } = useOrderForm('rozetka', latest, startForm)
  // Nobody can write a number that comes later into the buyer's other orders.
  const order = { ...seen, joinable: undefined }
  const tokenlessShop = useShops().shops?.find((shop) => shop.id === order.shop_id && shop.has_rz_delivery === false)
  // Once the token is there, they are read.
  const settings = useRzdSettings(tokenlessShop ? null : order.shop_id)
  const sender = senderOf(settings.data)
  const { parcel, isParcelKnown } = useFirstParcel(order)
  const isPrepared = Boolean(settings.data) && isParcelKnown
  const measures = usualMeasures(parcel)
  const insurance = useInsurance(order.shop_id, form, change)

  const phase = progress?.phase
  const isRunning = phase === 'submitting' || phase === 'waiting'
  const isIdle = !isRunning && phase !== 'accepted'

  function handleCancel() {
    if (isIdle) dropForm(order.id)
    onClose()
  }
  async function handleCreate() {
    if (!settings.data) return showRzdProblem(order.id, 'Зачекай 1-2 секунди — завантажуються налаштування відправника')
    if (!sender)
      return showRzdProblem(
        order.id,
        'Не знайдено налаштувань відправника. Перевір кабінет Rozetka Delivery → Налаштування відправника',
      )
    const request = rzdRequest({ form, order, sender, measures, isInsured: insurance.isOn, carrier })
    const ask = (meant: MeantOrder) => requestRzdWaybill(meant, request)
    try {
      const isAsked = await following(() => makeRzdWaybill(order, form.isPaid ? ask : collecting(ask)))
      if (!isAsked) onClose()
    } catch (problem) {
      if (!(problem instanceof Declined)) showRzdProblem(order.id, errorText(problem))
    }
  }

  return (
    <>
      <div className="lg-body wb-form" data-kept>
        <Sender tokenlessShop={tokenlessShop} settings={settings} />
        <Recipient order={order} />
        <fieldset className="rzd-group" disabled={!isIdle}>
          <legend>Габарити посилки</legend>
          <FieldRow>
            {MEASURES.map((name) => (
              <RzdNumberField
                key={name}
                label={MEASURE_LABELS[name]}
                step={name === 'weight' ? 0.1 : 1}
                value={form[name] ?? measures[name]}
                setValue={(text) => change({ [name]: text })}
              />
            ))}
          </FieldRow>
          {parcel && (
            <p className="kx-hint">
              Вага й габарити — з товарів на Складі (загальна вага, розміри найбільшого товару). Можна змінити.
            </p>
          )}
        </fieldset>
        {/* What the goods weigh may push it down: whoever meant the insurance would tick the order as paid. */}
        <fieldset className="rzd-group" disabled={!isIdle || !isPrepared}>
          <div>
            <CheckLine checked={form.isPaid} onChange={(isPaid) => change({ isPaid })}>
              Замовлення оплачене повністю
            </CheckLine>
            <p className="kx-hint rzd-under">{paymentHint(order)}</p>
          </div>
          <div>
            <CheckLine checked={insurance.isOn} onChange={insurance.handleTick}>
              Застрахувати посилку (покриття воєнних ризиків)
            </CheckLine>
            {insurance.shop && <AlwaysInsure {...insurance} />}
          </div>
          <div className="rzd-sums">
            {insurance.isOn && (
              <div className="kx-field">
                <TextField
                  inputMode="decimal"
                  label="Оголошена вартість (₴)"
                  value={form.declared}
                  onChange={(declared) => change({ declared })}
                />
                <p className="kx-hint">За замовчуванням сума замовлення. Вартість покриття рахує ROZETKA Delivery.</p>
              </div>
            )}
            {!form.isPaid && (
              <div className="kx-field">
                <CollectedField order={order} label="Сума накладеного платежу (₴)" form={form} change={change} />
                <p className="kx-hint">+ комісія 15₴ + 1,5% за оплату на точці</p>
              </div>
            )}
          </div>
        </fieldset>
        {isIdle && (
          <p className="kx-hint">
            Розетка генерує номер ТТН з затримкою <b>10-30 секунд</b>. Я зачекаю поки він буде готовий і покажу його —
            не закривай вікно.
          </p>
        )}
        <Progress progress={progress} />
        <ErrorNote>{progress?.phase === 'failed' && progress.problem}</ErrorNote>
      </div>
      <DialogFooter>
        <Button
          size="lg"
          disabled={phase === 'submitting'}
          title={phase === 'submitting' ? 'Зачекай поки відправиться заявка' : undefined}
          onClick={handleCancel}
        >
          {phase === 'submitting' ? 'Зачекай…' : isIdle ? 'Скасувати' : 'Закрити'}
        </Button>
        {(isIdle || phase === 'submitting') && (
          <Button
            size="lg"
            kind="primary"
            disabled={!isPrepared || isPending(progress) || !(form.isPaid || isSumClear(order, form))}
            title={settings.data ? undefined : 'Завантажую налаштування відправника…'}
            onClick={handleCreate}
          >
            {(settings.isLoading || !isParcelKnown || phase === 'submitting') && <GradientSpinner size="sm" />}
            {!isPrepared && !tokenlessShop ? 'Підготовка…' : phase === 'submitting' ? 'Створюю…' : 'Створити ТТН'}
          </Button>
        )}
      </DialogFooter>
    </>
  )
}

/** Rozetka knows them from the order; here they are only shown, since the dialog hides the order's card. */
function Recipient({ order }: Pick<FormProps, 'order'>) {
  const { name, phone, address } = parcelAddress(order)
  return (
    <div className="rzd-box">
      <span>
        <small>Отримувач</small>
        <b>{dotted(name, phone)}</b>
        <small>{address}</small>
      </span>
    </div>
  )
}

const MEASURE_LABELS = { weight: 'Вага (кг)', length: 'Довж (см)', width: 'Шир (см)', height: 'Висота (см)' }
const paymentHint = (order: OrderDetail) =>
  paidBefore(order) > 0 && !isPaidInFull(order)
    ? `${restText(order)}.`
    : PAYMENT_HINTS[paymentKind(order.payment_option_name)]
const PAID_ONLINE = 'Оплата онлайн — товар оплачено, накладений платіж не потрібен.'
const PAYMENT_HINTS: Readonly<Record<PaymentKind, string>> = {
  cod: 'Післяплата — накладений платіж виставлено на суму замовлення.',
  invoice: 'Оплата на рахунок — відмітьте «оплачено», лише коли кошти вже надійшли.',
  online: PAID_ONLINE,
  '': PAID_ONLINE,
}

/** The first answer fills the form; later ones must not change what somebody has checked already. */
function useFirstParcel(order: OrderDetail) {
  const { data, error, isValidating } = useOrderParcel(order)
  const [first, setFirst] = useState<OrderParcelRecord['parcel']>(null)
  if (!first && data?.parcel && !isValidating) setFirst(data.parcel)
  return { parcel: first ?? data?.parcel ?? null, isParcelKnown: Boolean(data || error) }
}
