/*
 * Gives marketing pages their common frame: breadcrumbs, the page's own content and a closing call
 * to sign up. On mount and on a change of its metadata, the layout writes the title, description
 * and canonical address into the document and then sets the scroll position.
 */
import { ArrowRight } from 'lucide-react'
import { type ReactNode, useEffect } from 'react'
import { SIGNUP_URL } from '../content/links'
import { SignupBand } from '../frame/SignupBand'
import { SiteFrame } from '../frame/SiteFrame'
import { type PageMeta, setPageMeta } from './pageMeta'
import './marketing.css'

/** The last one, the page itself, has no address. */
type Crumb = readonly [label: string, href?: string]

/**
 * A crumb without an address is marked as the current page. The slash follows each crumb but the
 * last: with two items it stands after index 0 only.
 */
export function Breadcrumbs({ items }: { items: readonly Crumb[] }) {
  return (
    <nav className="site-section crumbs" aria-label="Навігація">
      {items.map(([label, href], at) => (
        <span key={label}>
          {href ? <a href={href}>{label}</a> : <span aria-current="page">{label}</span>}
          {at < items.length - 1 && <i aria-hidden>/</i>}
        </span>
      ))}
    </nav>
  )
}

/**
 * With `center` false the attribute becomes undefined, so React leaves it out instead of writing
 * "false".
 */
export function SignupButtons({ center = true }: { center?: boolean }) {
  return (
    <div className="signup-buttons" data-center={center || undefined}>
      <a className="site-button" href={SIGNUP_URL}>
        Створити акаунт
        <ArrowRight size={17} />
      </a>
    </div>
  )
}

const ClosingCallToAction = () => (
  <SignupBand lead="Не виходить підключити — напишіть нам, підключимо разом.">
    <SignupButtons />
  </SignupBand>
)

interface Props extends PageMeta {
  /** What follows "Головна" in the breadcrumbs. */
  trail: readonly Crumb[]
  children: ReactNode
}
export function MarketingLayout({ title, description, path, trail, children }: Props) {
  useEffect(() => {
    setPageMeta({ title, description, path })
    // The browser has looked for the address's anchor before the page was drawn.
    const anchor = document.getElementById(location.hash.slice(1))
    // With no hash the id is an empty string, which matches no element, so the page starts from
    // its top.
    if (anchor) anchor.scrollIntoView()
    else scrollTo(0, 0)
  }, [title, description, path])
  return (
    <SiteFrame>
      {() => (
        <div className="marketing">
          <div className="hero-backdrop" />
          <Breadcrumbs items={[['Головна', '/'], ...trail]} />
          {children}
          <ClosingCallToAction />
        </div>
      )}
    </SiteFrame>
  )
}
