import type { OrderDetail } from '@/orders/order'
import { TextField, type TextFieldProps } from '@/ui_kit/Field'
import { collectedNote, owedOnDelivery, readCollectedSum } from '../cashOnDelivery'
import { JoinableOrders } from '../JoinableOrders'

interface Props extends Pick<TextFieldProps, 'label' | 'placeholder' | 'value' | 'onChange'> {
  order: OrderDetail
  /** Said while the sum is what the buyer owes. */
  note?: string | null
}

/** What the carrier has to collect for the goods. */
export function CollectedField({ order, note, ...field }: Props) {
  const sum = readCollectedSum(field.value)
  const shown = collectedNote(order, sum) ?? note
  return (
    <>
      <TextField
        inputMode="decimal"
        {...field}
        problem={sum === null ? 'Вкажіть суму в гривнях або очистьте поле' : null}
      />
      {shown && <p className="wb-owed">{shown}</p>}
      {sum !== null && sum > owedOnDelivery(order) && <JoinableOrders order={order} className="wb-owed" />}
    </>
  )
}
