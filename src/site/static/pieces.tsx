/*
 * Small pieces of markup for the static pages, drawn from their arguments with no state and no
 * script.
 */
import type { ListedPage, PageLink } from '../pages/sitePage'
import { twinsOf } from '../pages/sitePages'
import { Link } from '../prose/Prose'

/**
 * Worked out when the module loads, so a page written to a file keeps that year until it is
 * written again.
 */
export const COPYRIGHT = `© ${new Date().getFullYear()} Kordyx`

export const Links = ({ links }: { links: readonly PageLink[] }) =>
  links.map(([label, href]) => (
    <Link key={href} href={href}>
      {label}
    </Link>
  ))

export const Logo = () => (
  <a className="logo" href="/">
    <img src="/icon-192.png" alt="" width={28} height={28} />
    kordyx
  </a>
)

/**
 * An entry's address serves as its key, so two links in a trail shouldn't share one.
 */
export const Breadcrumbs = ({ trail }: { trail: readonly PageLink[] }) => (
  <p className="crumbs">
    {trail.slice(0, -1).map(([label, href]) => (
      <span key={href}>
        <a href={href}>{label}</a> /{' '}
      </span>
    ))}
    {trail.at(-1)?.[0]}
  </p>
)

/** To the same page in the other language, where there is one. */
export function LanguageSwitch({ page: { path } }: { page: ListedPage }) {
  const twins = twinsOf(path)
  if (!twins) return null
  // Label and title speak the language the link leads to, not that of the page.
  const [label, title, href] =
    path === twins.uk ? ['РУС', 'Читати російською', twins.ru] : ['УКР', 'Читати українською', twins.uk]
  return (
    <a className="language" href={href} title={title}>
      {label}
    </a>
  )
}
