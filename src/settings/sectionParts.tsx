import { type ComponentProps, type FormEvent, type ReactNode, useRef, useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { useResting } from '@/ui_kit/useResting'
import './sectionParts.css'

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit: () => unknown
}
/** Enter sends it, and the page stays. Its fields rest until `onSubmit` has ended. */
export function SectionForm({ onSubmit, className = 'settings-stack', children, ...form }: FormProps) {
  const frame = useRef<HTMLFormElement>(null)
  const [isBusy, setBusy] = useState(false)
  useResting(frame, isBusy, FIELDS)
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
    <form {...form} ref={frame} className={className} onSubmit={handleSubmit}>
      {children}
    </form>
  )
}
const FIELDS = ':scope > :not(:has([type="submit"]), [role="alert"])'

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

/** Choices under their caption. */
export const ChoiceGroup = ({ caption, children }: { caption: string; children: ReactNode }) => (
  <fieldset className="settings-stack">
    <legend>{caption}</legend>
    {children}
  </fieldset>
)
