/*
 * Small building blocks shared by the sections of the site: headings, ticked lists, links shaped
 * as pills, the signup button and pictures. They keep no state; what they show follows from their
 * props, and variants are passed to the styles as data attributes. An attribute for an option that
 * is off is given as `undefined`, because React would write `false` out as text and a selector for
 * the attribute's mere presence would still match.
 */
import { ArrowRight, Check } from 'lucide-react'
import type { ReactNode } from 'react'

interface HeadProps {
  /**
   * Goes on the heading element itself, so a "#" link or `goTo` lands on the heading and not on
   * the block around it.
   */
  id?: string
  label?: string
  title: ReactNode
  lead?: ReactNode
  as?: 'h1' | 'h2'
  compact?: boolean
  align?: 'center' | 'left'
}
/**
 * `as` is renamed to `Heading` because JSX takes a lowercase tag for a literal element name. The
 * default is `h2`; a page's main title has to ask for `h1`.
 */
export function SectionHead({ id, label, title, lead, as: Heading = 'h2', compact, align = 'center' }: HeadProps) {
  return (
    <div className="site-head" data-align={align} data-compact={compact || undefined}>
      {label && <span className="site-eyebrow">{label}</span>}
      <Heading id={id}>{title}</Heading>
      {lead && <p>{lead}</p>}
    </div>
  )
}

interface ListProps {
  /** Distinct lines, or titles with their sentences. */
  items: readonly (string | readonly [title: string, sentence: string])[]
  /** Of the ticks; the theme's lime without it. */
  color?: string
  /**
   * Only whether it exceeds 1 reaches the markup: 2 and 3 give the same attribute.
   */
  columns?: number
  small?: boolean
}
/**
 * The key is the item turned into text, so a pair `['A', 'b']` has the key "A,b". Two equal items
 * would share a key, which is why the lines must be distinct.
 */
export function CheckList({ items, color, columns = 1, small }: ListProps) {
  return (
    <ul className="site-checks" data-small={small || undefined} data-columns={columns > 1 || undefined}>
      {items.map((item) => (
        <li key={String(item)}>
          <Check size={small ? 15 : 18} strokeWidth={2.6} color={color} />
          {typeof item === 'string' ? (
            item
          ) : (
            <span>
              <b>{item[0]}</b>
              {item[1]}
            </span>
          )}
        </li>
      ))}
    </ul>
  )
}

export const GradientText = ({ children }: { children: ReactNode }) => (
  <span className="kx-grad site-grad">{children}</span>
)

export function PillLink({ href, children = 'Детальніше' }: { href: string; children?: string }) {
  return (
    <a className="site-pill" href={href}>
      {children}
      <ArrowRight size={13} />
    </a>
  )
}

/** Closes a section, and leads to the whole of what it has shown a part of. */
export function OnwardLink({ href, children }: { href: string; children: string }) {
  return (
    <div className="site-center">
      <a className="site-pill" data-large href={href}>
        <GradientText>
          {children}
          <ArrowRight size={15} />
        </GradientText>
      </a>
    </div>
  )
}

/**
 * A button and not a link: where it leads is up to the caller's `onSignup`.
 */
export function SignupButton({ onSignup, children }: { onSignup: () => void; children: string }) {
  return (
    <button type="button" className="site-button" onClick={onSignup}>
      {children}
      <ArrowRight size={17} />
    </button>
  )
}

/**
 * `frame` is also the file name: "happy" loads "/blymash/happy.webp", so a new frame needs a
 * picture of that name. Equal width and height keep a square free before the lazy image arrives.
 * With the default empty `alt`, screen readers pass over it as decoration.
 */
export function Mascot({ frame, size, alt = '' }: { frame: 'point' | 'happy'; size: number; alt?: string }) {
  return (
    <img
      className="site-mascot"
      data-frame={frame}
      src={`/blymash/${frame}.webp`}
      alt={alt}
      width={size}
      height={size}
      loading="lazy"
    />
  )
}

/**
 * The empty `alt` is fixed, so a partner's name has to stand in text nearby if it is to be read
 * aloud.
 */
export function PartnerLogo({ src, size }: { src: string; size: number }) {
  return <img className="site-brand" src={src} alt="" width={size} height={size} loading="lazy" />
}
