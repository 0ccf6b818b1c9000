import { type ComponentProps, type FormEvent, type ReactNode, useCallback, useRef, useState } from 'react'
import { useUnsavedText } from '@/core/typedText'
import { useKeptNames } from '@/core/useKept'
import { Button } from '@/ui_kit/Button'
import { Note } from '@/ui_kit/Note'
import { useResting } from '@/ui_kit/useResting'
import './sectionParts.css'

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit: () => unknown
}
const FIELDS = ':scope > :not(:has([type="submit"]), [type="submit"], [role="alert"])'

/**
 * Enter sends it, and the page stays. Its fields rest until `onSubmit` has ended. What is typed in it is asked about,
 * unless it is `data-kept`.
 */
export function SectionForm({ onSubmit, className = 'settings-stack', children, ...form }: FormProps) {
  const frame = useRef<HTMLFormElement>(null)
  const unsavedText = useUnsavedText()
  const [isBusy, setBusy] = useState(false)
  useResting(frame, isBusy, FIELDS)
  const noteFrame = useCallback(
    (element: HTMLFormElement | null) => {
      frame.current = element
      return unsavedText(element)
    },
    [unsavedText],
  )
  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    if (isBusy) return
    setBusy(true)
    try {
      await onSubmit()
    } finally {
      setBusy(false)
    }
  }
  return (
    <form ref={noteFrame} {...form} className={className} onSubmit={handleSubmit}>
      {children}
    </form>
  )
}

interface InputProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  /** Its name, and its placeholder unless it has another. */
  label: string
  onChange: (text: string) => void
}
export const LineInput = ({ label, onChange, ...input }: InputProps) => (
  <input
    className="lg-input"
    aria-label={label}
    placeholder={label}
    autoComplete="off"
    {...input}
    onChange={({ target }) => onChange(target.value)}
  />
)

export const CancelButton = ({ onClick }: { onClick: () => void }) => (
  <Button size="lg" kind="ghost" onClick={onClick}>
    Скасувати
  </Button>
)

/** On a folded row, which shows only what is saved. `name` is where its changes wait. */
export const UnsavedHint = ({ name }: { name: string }) =>
  useKeptNames(name).includes('') && <Note tone="warning">Зміни ще не збережено.</Note>

/** Choices under their caption. */
export const ChoiceGroup = ({ caption, children }: { caption: string; children: ReactNode }) => (
  <fieldset className="settings-stack">
    <legend>{caption}</legend>
    {children}
  </fieldset>
)
