import type { OrderDetail } from '@/orders/order'
import { TextField, type TextFieldProps } from '@/ui_kit/Field'
import { readCollectedSum } from '../cashOnDelivery'
import { SumReasonFields } from '../SumReasonFields'
import { answered, sumNote, sumQuestion, type TypedSum, typedAnew } from '../typedSum'

interface Props extends Pick<TextFieldProps, 'label' | 'placeholder'> {
  order: OrderDetail
  form: TypedSum
  change: (changed: Partial<TypedSum>) => void
  /** Said while the sum is what the buyer owes. */
  note?: string | null
}

/** What the carrier has to collect for the goods, and why, where the buyer owes another sum. */
export function CollectedField({ order, form, change, note, ...field }: Props) {
  const question = sumQuestion(order, form)
  const shown = sumNote(order, form) ?? note
  return (
    <div className="wb-collected">
      <TextField
        inputMode="decimal"
        {...field}
        value={form.collected}
        problem={readCollectedSum(form.collected) === null ? 'Вкажіть суму в гривнях або очистьте поле' : null}
        onChange={(collected) => change(typedAnew(collected))}
      />
      {shown && <p className="wb-owed">{shown}</p>}
      {question.options.length > 0 && (
        <SumReasonFields {...question} reason={form} onChange={(reason) => change(answered(order, form, reason))} />
      )}
    </div>
  )
}
