import type { LucideIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'

interface Look {
  /** `md` stands in toolbars, cards and rows, `lg` in forms, in dialogs and on phones. */
  size?: 'md' | 'lg'
  /** One `primary` for each screen or dialog; `selected` is the chosen one of several. */
  kind?: 'primary' | 'selected' | 'ghost' | 'danger' | 'ghost danger'
  /** In addition to those of the look. */
  className?: string
}
interface Content {
  icon?: LucideIcon
  children?: ReactNode
}

/** For what looks like a button and is none. */
export const buttonClass = ({ size, kind, className }: Look) =>
  [size === 'lg' ? 'lg-btn' : 'kx-btn', kind, className].filter(Boolean).join(' ')

const content = (size: Look['size'], { icon: Icon, children }: Content) => (
  <>
    {Icon && <Icon size={size === 'lg' ? 15 : 14} />}
    {children}
  </>
)

export interface ButtonProps extends Look, Content, Omit<ComponentProps<'button'>, keyof Look | keyof Content> {
  /** It can't be pressed, and shows `busyLabel`. */
  isBusy?: boolean
  busyLabel?: ReactNode
}
export const Button = ({
  size,
  kind,
  className,
  icon,
  isBusy,
  busyLabel,
  children,
  disabled,
  ...button
}: ButtonProps) => (
  <button
    type="button"
    className={buttonClass({ size, kind, className })}
    disabled={disabled || isBusy}
    aria-busy={isBusy || undefined}
    {...button}
  >
    {content(size, { icon, children: isBusy ? (busyLabel ?? children) : children })}
  </button>
)

/** It leads to an address. */
export const ButtonLink = ({
  size,
  kind,
  className,
  icon,
  children,
  ...link
}: Look & Content & Omit<ComponentProps<'a'>, keyof Look | keyof Content>) => (
  <a className={buttonClass({ size, kind, className })} {...link}>
    {content(size, { icon, children })}
  </a>
)
