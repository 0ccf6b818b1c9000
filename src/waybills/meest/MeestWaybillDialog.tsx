import { useRef } from 'react'
import { errorText } from '@/core/api/failures'
import { fulfillingShopId } from '@/orders/order'
import { newParcel, unpaidText } from '@/orders/owes'
import type { MeantOrder } from '@/orders/readDoubts'
import { MeestBranchPicker } from '@/shops/MeestBranchPicker'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import { Button } from '@/ui_kit/Button'
import { CheckLine } from '@/ui_kit/CheckLine'
import { DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { Note } from '@/ui_kit/Note'
import { GradientSpinner } from '@/ui_kit/spinners'
import { useResting } from '@/ui_kit/useResting'
import { CarrierAccessLink } from '../form/CarrierAccessLink'
import { CollectedField } from '../form/CollectedField'
import { useWaybillAttempt } from '../form/useWaybillAttempt'
import { WaybillModal } from '../form/WaybillModal'
import { dropForm, useIsMakingWaybill } from '../oneWaybill'
import { useOrderForm } from '../orderForm'
import { isSumClear } from '../typedSum'
import type { WaybillFormProps } from '../WaybillForm'
import { requestMeestWaybill } from '../waybillData'
import { meestRequest, ownBranch, startForm } from './form'
import { meestNumbers } from './meestResult'
import '../waybills.css'
import './MeestWaybillDialog.css'

const MeestLogo = () => <BrandLogo brand="meest" size={26} radius={7} />

/** A Meest waybill from branch to branch. */
export default function MeestWaybillDialog({ order, onClose }: WaybillFormProps) {
  const isMaking = useIsMakingWaybill(order.id)
  return (
    <WaybillModal
      icon={MeestLogo}
      title="Накладна Meest"
      subtitle={`Замовлення ${order.id} · відділення → відділення`}
      isBusy={isMaking}
      onClose={onClose}
    >
      {(close) => <Form order={order} isMaking={isMaking} onDone={close} />}
    </WaybillModal>
  )
}

interface FormProps extends Pick<WaybillFormProps, 'order'> {
  isMaking: boolean
  onDone: () => void
}
function Form({ order: latest, isMaking, onDone }: FormProps) {
  const { order, form, change, makeWaybill, collecting } = useOrderForm('meest', latest, startForm)
  const { problem, attempt } = useWaybillAttempt(order, problemText)
  const fields = useRef<HTMLDivElement>(null)
  useResting(fields, isMaking)
  const hasOwnBranch = Boolean(ownBranch(order))
  const search = useRef<HTMLInputElement>(null)

  const handleCreate = () => {
    if (search.current?.value.trim()) return search.current.focus()
    void attempt(async () => {
      const ask = (meant: MeantOrder) => requestMeestWaybill(meant, meestRequest(order, form))
      const made = await makeWaybill(form.isCollected ? collecting(ask) : ask)
      if (made?.barcode) meestNumbers.set(order.id, made.barcode)
      dropForm(order.id)
      onDone()
    })
  }

  return (
    <>
      <div ref={fields} className="lg-body wb-form" data-kept>
        {newParcel(order).isUnpaid && (
          <Note tone="warning">
            <b>{unpaidText(order)}.</b> Зазвичай накладну створюють після оплати.
          </Note>
        )}
        <div className="meest-person">
          <TextField label="Отримувач (прізвище та імʼя)" value={form.name} onChange={(name) => change({ name })} />
          <TextField label="Телефон" type="tel" value={form.phone} onChange={(phone) => change({ phone })} />
        </div>
        <div className="kx-field">
          <span className="lg-label lg-label--soft">Відділення отримувача</span>
          {hasOwnBranch && !form.branch && <p className="meest-own">{order.delivery_address || 'З замовлення'}</p>}
          <MeestBranchPicker
            shopId={fulfillingShopId(order)}
            value={form.branch?.id}
            label={form.branch?.label}
            placeholder={hasOwnBranch ? 'Інше відділення: місто і номер' : 'Місто і номер, напр. Київ 26'}
            onPick={({ id, label }) => change({ branch: { id, label } })}
            search={search}
          />
        </div>
        <FieldRow>
          <TextField
            inputMode="decimal"
            label="Вага, кг"
            value={form.weight}
            onChange={(weight) => change({ weight })}
          />
          <TextField
            inputMode="decimal"
            label="Оголошена вартість, грн"
            value={form.declared}
            onChange={(declared) => change({ declared })}
          />
        </FieldRow>
        <CheckLine checked={form.isCollected} onChange={(isCollected) => change({ isCollected })}>
          Накладений платіж (гроші за товар бере Meest)
        </CheckLine>
        {form.isCollected && (
          <CollectedField order={order} label="Сума накладеного платежу, грн" form={form} change={change} />
        )}
        <CheckLine checked={form.isPaidByReceiver} onChange={(isPaidByReceiver) => change({ isPaidByReceiver })}>
          Доставку оплачує отримувач
        </CheckLine>
        <ErrorNote>{problem}</ErrorNote>
      </div>
      <DialogFooter className="meest-foot">
        <Button
          size="lg"
          kind="primary"
          disabled={isMaking || !(hasOwnBranch || form.branch) || (form.isCollected && !isSumClear(order, form))}
          onClick={handleCreate}
        >
          {isMaking && <GradientSpinner size="sm" />}
          {isMaking ? 'Створюю накладну…' : 'Створити накладну'}
        </Button>
        <p className="kx-hint">Доступ і відправник беруться з ФОПа замовлення: Налаштування → ФОПи → Meest ПОШТА.</p>
        <CarrierAccessLink order={order} carrier="meest" />
      </DialogFooter>
    </>
  )
}

const problemText = (problem: unknown) =>
  errorText(problem, (status) =>
    status === 502 || status === 504 ? 'Meest не відповів вчасно. Спробуйте ще раз за хвилину.' : `HTTP ${status}`,
  )
