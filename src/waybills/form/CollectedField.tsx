import type { OrderDetail } from '@/orders/order'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { TextField, type TextFieldProps } from '@/ui_kit/Field'
import { readCollectedSum } from '../cashOnDelivery'
import { answered, sumNote, sumQuestion, type TypedSum } from '../typedSum'

interface Props extends Pick<TextFieldProps, 'label' | 'placeholder'> {
  order: OrderDetail
  form: TypedSum
  change: (changed: Partial<TypedSum>) => void
  /** Said while the sum is what the buyer owes. */
  note?: string | null
}

/** What the carrier has to collect for the goods, and why, where the buyer owes another sum. */
export function CollectedField({ order, form, change, note, ...field }: Props) {
  const { options, answer } = sumQuestion(order, form)
  const shown = sumNote(order, form) ?? note
  return (
    <>
      <TextField
        inputMode="decimal"
        {...field}
        value={form.collected}
        problem={readCollectedSum(form.collected) === null ? 'Вкажіть суму в гривнях або очистьте поле' : null}
        onChange={(collected) => change({ collected, meaning: undefined })}
      />
      {shown && <p className="wb-owed">{shown}</p>}
      {options.length > 0 && (
        <div ref={bringIntoView} className="wb-ways">
          {options.map(([meaning, text]) => (
            <ChoiceChip key={meaning} isOn={meaning === answer} onClick={() => change(answered(order, meaning))}>
              {text}
            </ChoiceChip>
          ))}
        </div>
      )}
    </>
  )
}
