import { Undo2 } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { formatUah, pluralForm } from '@/core/format'
import { canDo } from '@/core/rights'
import { TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Note } from '@/ui_kit/Note'
import { isNpReturnNumber, type OrderDetail, typedTtn } from '../order'
import { startCustomerReturn } from '../orderWrites'
import { useIsPutBackByHand } from './useIsPutBackByHand'

const WHEN = [
  ['later', 'Чекаю посилку'],
  ['now', 'Товар уже в мене'],
] as const

function numberHint(number: string, isByHand: boolean): string {
  if (isNpReturnNumber(number))
    return `Нова Пошта: стежитимемо за посилкою, ${isByHand ? 'а на склад товар повернете кнопкою, коли перевірите його' : 'товар повернеться на склад, коли ви її отримаєте'}.`
  if (number.trim()) return 'Інший перевізник: номер збережемо, а на склад повернете кнопкою, коли посилка прийде.'
  return 'Необовʼязково.'
}

/** A return is of the whole order, and what is sent instead has an article of its own. */
function WhatReturns({ order: { items, amount_total } }: Pick<Props, 'order'>) {
  const pieces = items.reduce((sum, { quantity }) => sum + quantity, 0)
  const goods = `${pieces} ${pluralForm(pieces, 'товар', 'товари', 'товарів')}`
  return (
    <Note>
      {pieces > 1 && (
        <>
          <b>
            Повернуться всі {goods} на {formatUah(amount_total, { digits: 'exact' })}.
          </b>{' '}
          Якщо покупець щось лишає собі, поверніть замовлення повністю, а те, що він лишив, внесіть новим замовленням.
        </>
      )}
      <p>
        Міняє на інший розмір чи модель? Внесіть їх новим замовленням, а вже сплачене впишіть там як передоплату. Без
        доплати позначте його «Оплачено».
      </p>
    </Note>
  )
}

interface Props {
  order: OrderDetail
  onClose: () => void
}
export default function CustomerReturnDialog({ order, onClose }: Props) {
  const [number, setNumber] = useState('')
  const [reason, setReason] = useState('')
  const [when, setWhen] = useState<(typeof WHEN)[number][0]>('later')
  const { isBusy, error, write } = useWrite({ staysBusy: true, otherwise: byStatus })
  const isInHand = when === 'now'
  const isByHand = useIsPutBackByHand(order)
  const isOwnNumber = order.ttn !== '' && typedTtn(number) === order.ttn

  const goods = { ttn: number.trim() || null, reason: reason.trim() || null, now: isInHand }

  return (
    <FormDialog
      isFinal
      icon={Undo2}
      title="Покупець повертає товар"
      subtitle={`Замовлення №${order.id}. Статус на майданчику не змінюється.`}
      submitLabel={isInHand ? 'Повернути на склад' : 'Оформити повернення'}
      isBusy={isBusy}
      error={error}
      onSubmit={() => write(() => startCustomerReturn(order, goods))}
      onClose={onClose}
    >
      <WhatReturns order={order} />
      <TextField
        label="Номер накладної повернення"
        placeholder="Нова Пошта — 14 цифр, або будь-який номер"
        hint={numberHint(number, isByHand)}
        problem={isOwnNumber ? 'Це накладна, за якою товар їхав до покупця' : null}
        value={number}
        onChange={setNumber}
      />
      <TextField
        label="Причина"
        placeholder="Напр. не підійшов розмір"
        maxLength={500}
        value={reason}
        onChange={setReason}
      />
      <div className="kx-field">
        <GlassSeg size="sm" ariaLabel="Де товар" options={WHEN} value={when} onChange={setWhen} />
        <p className="kx-hint">
          {isInHand
            ? 'Товар повернеться на склад зараз, а замовлення не рахуватиметься у виручці й прибутку.'
            : `Товар повернеться на склад, коли ${isByHand ? 'ви поставите його туди' : 'посилка надійде'}, — тоді ж замовлення зникне з виручки й прибутку.`}
        </p>
        {canDo('finance') && (
          <p className="kx-hint">Платите за дорогу назад? Впишіть її у «Фінанси» → «Витрати»: тут її не видно.</p>
        )}
      </div>
    </FormDialog>
  )
}
