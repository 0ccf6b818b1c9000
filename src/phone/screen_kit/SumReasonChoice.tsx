/*
 * Asks why a sum differs and, for the answer `paid`, how much is paid already and whether the
 * remainder is explained. It holds no state: the answer, the typed text and the tick come in
 * through props, and each press or keystroke goes out through `onChange` as a few changed fields.
 */
import type { ComponentProps } from 'react'
import type { SumReasonFields } from '@/waybills/SumReasonFields'
import { readPaid, restNote, UNTOLD } from '@/waybills/typedSum'
import { Choice, TextField } from './pieces'

/** The phone's own look of the same question. */
export function SumReasonChoice(props: ComponentProps<typeof SumReasonFields>) {
  const { rest, options, answer, reason, restMeans, onChange } = props
  // Falsy while the text is no acceptable sum, which brings up the hint. A new sum also clears
  // `isRestTold`, as that tick was given for the former remainder.
  const part = readPaid(rest, reason)
  return (
    <>
      <Choice
        label="Чому інша сума"
        look="chips"
        options={options}
        value={answer}
        onChange={(meaning) => onChange({ ...UNTOLD, meaning })}
      />
      {answer === 'paid' && (
        <TextField
          label="Скільки вже сплачено, грн"
          inputMode="decimal"
          value={reason.paid ?? String(rest)}
          onChange={(paid) => onChange({ paid, isRestTold: undefined })}
        />
      )}
      {answer === 'paid' && !part && <p className="ph-hint">Вкажіть суму до {rest} грн</p>}
      {answer === 'paid' && part && part.missing > 0 && (
        <>
          <p className="ph-hint">{restNote(part.missing)}</p>
          <Choice
            label="Чому не вся решта"
            look="chips"
            options={[['rest', restMeans]]}
            value={reason.isRestTold ? 'rest' : undefined}
            onChange={() => onChange({ isRestTold: !reason.isRestTold || undefined })}
          />
        </>
      )}
    </>
  )
}
