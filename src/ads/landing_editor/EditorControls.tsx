/*
 * Small building blocks shared by the panels and dialogs of the landing editor: labelled fields,
 * chips, hints, icon buttons, photo thumbnails and a file button. They hold no landing data;
 * values come in as props and choices go out through callbacks. Colour and state are mostly
 * expressed as data attributes, which leaves the look to the stylesheet.
 */
import { Info, type LucideIcon } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import { atFirstClick } from '@/core/doublePress'
import { safePictureSrc } from '@/core/safeLink'
import { Button } from '@/ui_kit/Button'
import { type FileChoice, useFileChooser } from '@/ui_kit/FileButton'
import { Picture } from '@/ui_kit/Picture'

interface FieldProps {
  label: string
  right?: ReactNode
  hint?: string
  /** A function makes the one control that the label names; anything else is a group of controls. */
  children: ReactNode | ((id: string) => ReactNode)
}
export function EditorField({ label, right, hint, children }: FieldProps) {
  const id = useId()
  // A function child receives the generated id and must put it on its control, or the label points
  // at nothing. Other children become a fieldset named by aria-label, because one label element
  // cannot name several controls.
  const isSingle = typeof children === 'function'
  const Box = isSingle ? 'div' : 'fieldset'
  return (
    <Box className="le-field" aria-label={isSingle ? undefined : label}>
      <div className="le-field-head">
        {isSingle ? <label htmlFor={id}>{label}</label> : <span>{label}</span>}
        {right}
      </div>
      {isSingle ? children(id) : children}
      {hint && <p className="ah-hint">{hint}</p>}
    </Box>
  )
}

/**
 * Renders nothing without a maximum. The ink changes on reaching the limit, not on passing it: 59
 * of 60 is dim, 60 of 60 is already warn.
 */
export const Counter = ({ count, max }: { count: number; max: number | undefined }) =>
  max !== undefined && (
    <span className="le-counter" data-ink={count >= max ? 'warn' : 'dim'}>
      {count}/{max}
    </span>
  )

interface ChipProps<T> {
  options: readonly (readonly [value: T, label: string])[]
  value: T
  onChange: (value: T) => void
  small?: boolean
}
/**
 * Options are compared with strict equality, so object values would have to be the same
 * references. Labels serve as React keys and must therefore differ within one set.
 */
export const ChipChoice = <T,>({ options, value, onChange, small }: ChipProps<T>) => (
  <div className="le-chips" data-small={small}>
    {options.map(([option, label]) => (
      <button key={label} type="button" aria-pressed={option === value} onClick={() => onChange(option)}>
        {label}
      </button>
    ))}
  </div>
)

export const HintNote = ({ children }: { children: ReactNode }) => (
  <div className="le-note">
    <span className="ah-label">
      <Info size={13} aria-hidden="true" /> [ Підказка ]
    </span>
    <p className="ah-hint">{children}</p>
  </div>
)

interface IconButtonProps {
  icon: LucideIcon
  title: string
  onClick: () => void
  disabled?: boolean
  danger?: boolean
}
/**
 * The icon is hidden from assistive technology, so the title doubles as the button's accessible
 * name.
 */
export const EditorIconButton = ({ icon: Icon, title, danger, disabled, onClick }: IconButtonProps) => (
  <button
    type="button"
    className="le-icon"
    title={title}
    aria-label={title}
    data-danger={danger}
    disabled={disabled}
    onClick={atFirstClick(onClick)}
  >
    <Icon size={15} aria-hidden="true" />
  </button>
)

/**
 * The address passes through safePictureSrc before it reaches the picture; children, such as a
 * badge, are laid beside it in the same box.
 */
export const PhotoThumb = ({ src, children }: { src: string; children?: ReactNode }) => (
  <span className="le-thumb">
    <Picture src={safePictureSrc(src)} />
    {children}
  </span>
)

export const ThumbBadge = ({ on, children }: { on?: boolean; children: ReactNode }) => (
  <span className="le-badge" data-on={on}>
    {children}
  </span>
)

/**
 * Props are spread after size, so a caller may choose another size, but before onClick, so a press
 * opens the file chooser whatever the caller passes. The input has to be rendered too, as the
 * chooser works through it.
 */
export function FileButton({ accept, onFile, onFiles, ...button }: FileChoice & Parameters<typeof Button>[0]) {
  const { input, open } = useFileChooser({ accept, onFile, onFiles })
  return (
    <>
      <Button size="lg" {...button} onClick={open} />
      {input}
    </>
  )
}
