import type { ComponentProps, ReactNode } from 'react'
import { useTypedText } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import './sectionParts.css'

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit: () => unknown
}
/** Enter sends it, and the page stays. What is typed in it is asked about, unless it is `data-kept`. */
export const SectionForm = ({ onSubmit, className = 'settings-stack', ...form }: FormProps) => (
  <form
    ref={useTypedText()}
    {...form}
    className={className}
    onSubmit={(event) => {
      event.preventDefault()
      void onSubmit()
    }}
  />
)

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
