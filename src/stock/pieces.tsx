import type { ComponentProps, ReactNode } from 'react'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import type { Tone } from '@/ui_kit/Pill'
import type { PurchaseCurrency } from './stock'
import { onlyAmount, onlyDigits } from './typed'
import './pieces.css'

/** The small things that the stock's lists and dialogs are made of. */

export const Toned = ({ tone, ...attributes }: { tone?: Tone } & ComponentProps<'span'>) => (
  <span className="stk-toned" data-tone={tone} {...attributes} />
)

/** The middle of a line: a name, and what is said under it. */
export const LineText = ({ name, children }: { name: string; children?: ReactNode }) => (
  <span className="stk-text">
    <b>{name}</b>
    {children && <small>{children}</small>}
  </span>
)

export const ScrollList = ({ label, children }: { label: string; children: ReactNode }) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reachable by keyboard
  <ul className="stk-lines" data-scrolls aria-label={label} tabIndex={0}>
    {children}
  </ul>
)

interface FigureProps extends Omit<ComponentProps<'input'>, 'onChange'> {
  label: string
  isWhole?: boolean
  onChange: (text: string) => void
}
/** A count or a sum in a row of fields, where no label has room. */
export const FigureInput = ({ label, isWhole, onChange, ...attributes }: FigureProps) => (
  <input
    className="lg-input"
    aria-label={label}
    inputMode={isWhole ? 'numeric' : 'decimal'}
    autoComplete="off"
    {...attributes}
    onChange={({ target }) => onChange((isWhole ? onlyDigits : onlyAmount)(target.value))}
  />
)

interface CurrencyProps {
  value: PurchaseCurrency
  /** "UAH" in place of "₴". */
  isSpelled?: boolean
  onChange: (currency: PurchaseCurrency) => void
}
export const CurrencyChoice = ({ isSpelled, ...choice }: CurrencyProps) => (
  <GlassSeg<PurchaseCurrency>
    {...choice}
    size="sm"
    ariaLabel="Валюта"
    options={[
      ['UAH', isSpelled ? 'UAH' : '₴'],
      ['USD', isSpelled ? 'USD' : '$'],
    ]}
  />
)

/** A marketplace by its key: "Prom", "Rozetka". */
export const MarketplaceName = ({ marketplace }: { marketplace: string }) => (
  <b className="stk-marketplace" data-marketplace={marketplace}>
    {marketplace.charAt(0).toUpperCase() + marketplace.slice(1)}
  </b>
)

/** A few totals side by side, in a `<dl className="stk-figures">`. */
export const Figure = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="stk-box">
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
)
