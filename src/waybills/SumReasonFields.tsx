import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { AmountField } from '@/ui_kit/NumberFields'
import { type Meaning, readPaid, restNote, type SumReason, UNTOLD } from './typedSum'
import './waybills.css'

interface Props {
  /** What the sum lacks. */
  rest: number
  options: readonly (readonly [Meaning, string])[]
  answer: Meaning | undefined
  reason: SumReason
  /** What is missing beside a part that was paid, can only be this. */
  restMeans: string
  onChange: (changed: SumReason) => void
}

/** Why a parcel collects another sum than the buyer owes. */
export function SumReasonFields({ rest, options, answer, reason, restMeans, onChange }: Props) {
  const part = readPaid(rest, reason)
  return (
    <>
      <div ref={bringIntoView} className="wb-reasons">
        {options.map(([meaning, text]) => (
          <ChoiceChip key={meaning} isOn={meaning === answer} onClick={() => onChange({ ...UNTOLD, meaning })}>
            {text}
          </ChoiceChip>
        ))}
      </div>
      {answer === 'paid' && (
        <div ref={bringIntoView}>
          <AmountField
            label="Скільки вже сплачено, грн"
            value={reason.paid ?? String(rest)}
            problem={part ? null : `Вкажіть суму до ${rest} грн`}
            onChange={(paid) => onChange({ paid, isRestTold: undefined })}
          />
        </div>
      )}
      {answer === 'paid' && part && part.missing > 0 && (
        <>
          <p className="wb-owed">{restNote(part.missing)}</p>
          <div ref={bringIntoView} className="wb-reasons">
            <ChoiceChip
              isOn={reason.isRestTold === true}
              onClick={() => onChange({ isRestTold: !reason.isRestTold || undefined })}
            >
              {restMeans}
            </ChoiceChip>
          </div>
        </>
      )}
    </>
  )
}
