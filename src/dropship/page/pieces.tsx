/*
 * Small shared blocks of the page: exact sums, a text input, an error line, a copy row and a retry
 * card. They keep no data of their own beyond what the copy and retry hooks hold, so a caller
 * changes them through props alone.
 */
import type { ComponentProps, ReactNode } from 'react'
import { formatUah } from '@/core/format'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { useRetry } from '@/ui_kit/RetryButton'
import { useCopied } from '@/ui_kit/useCopied'
import type { DropPageData } from '../dropper'

/** What most parts of the page are given. */
export interface OnPage {
  token: string
  page: DropPageData
}

export const Money = ({ sum }: { sum: number }) => (
  <b className="dp-mono">{formatUah(sum, { unit: 'грн', digits: 'exact' })}</b>
)

/**
 * The native `onChange` is taken out so that callers get the text itself instead of an event.
 */
interface InputProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  onChange: (text: string) => void
}
/** Its placeholder is its name too. */
export const DropInput = ({ onChange, className = '', ...attributes }: InputProps) => (
  <input
    aria-label={attributes.placeholder}
    autoComplete="off"
    {...attributes}
    className={`dp-input ${className}`}
    onChange={({ target }) => onChange(target.value)}
  />
)

export interface ProblemProps {
  /** It may come while somebody types elsewhere: the page doesn't scroll to it. */
  isStill?: boolean
  children: ReactNode
}
/**
 * Empty children draw nothing, so a caller can pass an error that may be undefined.
 * `bringIntoView` serves as the ref and runs when the paragraph appears, not when its text
 * changes.
 */
export const Problem = ({ isStill, children }: ProblemProps) =>
  children ? (
    <p ref={isStill ? undefined : bringIntoView} data-tone="negative" role="alert">
      {children}
    </p>
  ) : null

export const PaymentSentPill = () => (
  <span className="dp-pill dp-pill-warn">Оплату надіслано — чекаємо підтвердження</span>
)

/**
 * `display` changes only what is shown; the button copies `value`.
 */
export function DropCopyRow({ label, value, display = value }: { label: string; value: string; display?: string }) {
  // Stands before the early return: hooks must run in the same order even when `value` turns
  // empty.
  const { isCopied, copy } = useCopied(1500)
  if (!value) return null
  return (
    <div className="dp-copy-row">
      <span>
        <small>{label}</small>
        <span className="dp-mono">{display}</span>
      </span>
      <button type="button" className="dp-btn" data-small onClick={() => copy(value)}>
        {isCopied ? 'Скопійовано' : 'Копіювати'}
      </button>
    </div>
  )
}

/** Stands where something could not be read: it must not look as if there were nothing. */
export const Unread = ({ text, onRetry }: { text: string; onRetry: () => unknown }) => (
  <div className="dp-card dp-line" role="alert">
    <p className="dp-muted">{text}</p>
    <DropRetryButton onRetry={onRetry} />
  </div>
)
export const DropRetryButton = (retry: Parameters<typeof useRetry>[0]) => (
  <button type="button" className="dp-btn" {...useRetry(retry)} />
)
