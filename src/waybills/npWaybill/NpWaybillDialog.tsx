import { useRef, useState } from 'react'
import { showToast } from '@/core/events'
import { isSameValue } from '@/core/merged'
import { buyerName, fulfillingShopId } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import { DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { useResting } from '@/ui_kit/useResting'
import { NpLogo } from '../form/NpLogo'
import { sendingProblem } from '../form/sendingProblem'
import { useWaybillAttempt } from '../form/useWaybillAttempt'
import { WaybillModal } from '../form/WaybillModal'
import { isSenderReady, senderCityRef, sendingAddress } from '../npSender'
import { type OrderForm, useDropsDraft, useOrderForm } from '../orderForm'
import { isPhoneValid } from '../phone'
import { isSumClear } from '../typedSum'
import type { WaybillFormProps } from '../WaybillForm'
import { requestNpWaybill, useNpSettings, useOrderParcel, useSenderChoice } from '../waybillData'
import { Delivery } from './Delivery'
import {
  isFormReady,
  type NpForm,
  PLAIN_PARCEL,
  startForm,
  type UsualParcel,
  usualParcel,
  waybillRequest,
} from './form'
import { OrderAddress } from './OrderAddress'
import { Parcel } from './Parcel'
import { Payment } from './Payment'
import { QuickFill } from './QuickFill'
import { Recipient } from './Recipient'
import { SenderAddress, SenderNotice } from './Sender'
import '../waybills.css'
import './NpWaybillDialog.css'

/** What each part of the form is given. */
export interface FormPartProps {
  form: NpForm
  change: (change: Partial<NpForm>) => void
}

/** The whole form of one Nova Poshta waybill. */
export default function NpWaybillDialog({ order: latest, onClose }: WaybillFormProps) {
  const filled = useOrderForm('np', latest, startForm)
  const { order, start, form } = filled
  useDropsDraft(order.id)

  return (
    <WaybillModal
      icon={NpLogo}
      title="Виписати ТТН Нова Пошта"
      subtitle={`Замовлення #${order.order_id} · ${buyerName(order)}`}
      maxWidth={560}
      isDirty={!isSameValue(form, start)}
      onClose={onClose}
    >
      {(close) => <Form filled={filled} onClose={close} />}
    </WaybillModal>
  )
}

const problemText = (failure: unknown) => sendingProblem(failure, 'помилка')

interface FormProps {
  filled: OrderForm<NpForm>
  onClose: () => void
}
function Form({ filled, onClose }: FormProps) {
  const { order, form, change, makeWaybill, collecting } = filled
  const shopId = fulfillingShopId(order)
  const settings = useNpSettings(shopId)
  const parcel = useOrderParcel(order)
  const { points, extras, hasChoice } = useSenderChoice(settings.data, shopId)
  const { isMaking, problem, isGone, attempt } = useWaybillAttempt(order, problemText)
  const fields = useRef<HTMLDivElement>(null)
  useResting(fields, isMaking)

  // Settled by the first fresh answers: a later one must not change what somebody has checked already.
  const [settled, setSettled] = useState<UsualParcel & { shopId: number }>()
  const isAnswered = settings.data && (parcel.data || parcel.error)
  const isSettled = settled?.shopId === shopId
  const usual = isSettled ? settled : isAnswered ? usualParcel(settings.data, parcel.data) : PLAIN_PARCEL
  if (!isSettled && isAnswered && !settings.isValidating && !parcel.isValidating) setSettled({ ...usual, shopId })
  const weight = form.weight ?? usual.weight
  const dims = form.dims ?? usual.dims
  const description = form.description ?? usual.description
  const stock = parcel.data?.parcel

  const address = sendingAddress(form.sender, points, extras)

  async function handleCreate() {
    if (!settings.data) return
    const city = senderCityRef(address, points, extras, settings.data)
    const request = waybillRequest({
      form,
      order,
      settings: settings.data,
      sender: { address, city },
      weight,
      dims,
      description,
      stock,
    })
    await attempt(async () => {
      const made = await makeWaybill(collecting((meant) => requestNpWaybill(meant, request)))
      if (made?.warning) window.alert(made.warning)
      if (made && isGone.current) showToast({ ok: true, title: `ТТН ${made.ttn ?? ''} створено` })
      if (!isGone.current) onClose()
    })
  }

  return (
    <>
      <div ref={fields} className="lg-body wb-form">
        <QuickFill order={order} form={form} onForm={filled.setForm} />
        <SenderNotice shopId={shopId} settings={settings.data} error={settings.error} retry={() => settings.mutate()} />
        {isSenderReady(settings.data) && !isPhoneValid(form.phone) && (
          <ErrorNote isStill>
            <b>✗ Невалідний телефон одержувача</b>
            <p>«{form.phone || '—'}» — НП не прийме. Виправ телефон вище (формат 380XXXXXXXXX).</p>
          </ErrorNote>
        )}
        {hasChoice && (
          <SenderAddress points={points} extras={extras} value={address} onChange={(sender) => change({ sender })} />
        )}
        <GlassSeg
          size="sm"
          ariaLabel="Куди доставити"
          options={[
            ['warehouse', 'Відділення'],
            ['door', 'Адреса (курʼєр)'],
          ]}
          value={form.isDoor ? 'door' : 'warehouse'}
          onChange={(kind) => change({ isDoor: kind === 'door' })}
        />
        {!form.isDoor && <OrderAddress order={order} form={form} onForm={filled.setForm} />}
        <Delivery form={form} change={change} shopId={shopId} />
        <Recipient form={form} change={change} />
        <Parcel form={form} change={change} weight={weight} dims={dims} description={description} stock={stock} />
        <Payment form={form} change={change} order={order} />
        <ErrorNote>{problem && `✗ ${problem}`}</ErrorNote>
      </div>
      <DialogFooter>
        <Button size="lg" onClick={onClose}>
          Скасувати
        </Button>
        <Button
          size="lg"
          kind="primary"
          isBusy={isMaking}
          busyLabel="Створюю ТТН…"
          // Before the parcel is known the goods would leave with a weight that nobody chose.
          disabled={!isAnswered || !isFormReady(form, settings.data) || !isSumClear(order, form)}
          onClick={handleCreate}
        >
          Виписати ТТН
        </Button>
      </DialogFooter>
    </>
  )
}
