/*
 * Asks the user, field by field, which of two conflicting values to keep, and hands the answer
 * back as a promise. Each call mounts the dialog in a React root of its own; saving resolves the
 * promise, closing rejects it, and either way the root is unmounted. Because the root is separate,
 * the dialog gets no context from the app's providers.
 */
import { Users } from 'lucide-react'
import { useId, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { FormDialog } from './FormDialog'
import { RadioCard } from './RadioCard'
import './ConflictDialog.css'

interface Conflict {
  label: string
  mine: string
  theirs: string
}

/** Answers, for each field, whether the user's own value stays. Fails when the user leaves without a choice. */
export function askWhichStays(conflicts: readonly Conflict[]): Promise<boolean[]> {
  // Forms of every face ask, wherever they stand: nobody has to mount the question beforehand.
  const root = createRoot(document.createElement('div'))
  // The answers stand in the order of `conflicts`: true for the user's own value, false for the
  // one saved meanwhile. Callers must handle the rejection, which is how leaving without a choice
  // is told.
  return new Promise<boolean[]>((resolve, reject) => {
    const refuse = () => reject(new Error('Не збережено: те саме поле щойно змінив хтось інший.'))
    root.render(<ConflictDialog conflicts={conflicts} onChoose={resolve} onClose={refuse} />)
  }).finally(() => root.unmount())
}

interface Props {
  conflicts: readonly Conflict[]
  onChoose: (mineStay: boolean[]) => void
  onClose: () => void
}
function ConflictDialog({ conflicts, onChoose, onClose }: Props) {
  // `undefined` means not chosen yet, which differs from false, the other side's value. Submitting
  // opens up only once no `undefined` is left, so `map(Boolean)` then changes no answer.
  const [mineStay, setMineStay] = useState<(boolean | undefined)[]>(conflicts.map(() => undefined))
  const choose = (index: number, isMine: boolean) =>
    setMineStay(mineStay.map((was, at) => (at === index ? isMine : was)))
  return (
    <FormDialog
      icon={Users}
      title="Хтось щойно змінив те саме"
      subtitle="Оберіть, яке значення лишити"
      maxWidth={460}
      zIndex={3000}
      submitLabel="Зберегти вибране"
      canSubmit={mineStay.every((isMine) => isMine !== undefined)}
      onSubmit={() => onChoose(mineStay.map(Boolean))}
      onClose={onClose}
    >
      {conflicts.map((conflict, index) => (
        <Field
          key={conflict.label}
          {...conflict}
          isMine={mineStay[index]}
          onChoose={(isMine) => choose(index, isMine)}
        />
      ))}
    </FormDialog>
  )
}

interface FieldProps extends Conflict {
  isMine: boolean | undefined
  onChoose: (isMine: boolean) => void
}
function Field({ label, mine, theirs, isMine, onChoose }: FieldProps) {
  // Both radio cards of a field share this name, and it differs between fields, so a choice in one
  // leaves the others alone.
  const name = useId()
  return (
    <fieldset className="kx-conflict">
      <legend>{label}</legend>
      <RadioCard name={name} title="Ваше" checked={isMine === true} onChoose={() => onChoose(true)}>
        {mine}
      </RadioCard>
      <RadioCard name={name} title="Щойно збережене" checked={isMine === false} onChoose={() => onChoose(false)}>
        {theirs}
      </RadioCard>
    </fieldset>
  )
}
