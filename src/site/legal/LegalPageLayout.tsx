/*
 * Frames a legal page as a sheet of paper with its title, date, text and contact line, and makes
 * `path` its canonical address. While no operator is named, the date is followed by the template
 * mark.
 */
import { type ReactNode, useEffect } from 'react'
import { IS_OPERATOR_NAMED } from '@/core/ownPages'
import { setCanonical } from '../marketing/pageMeta'
import { Inline } from '../prose/Prose'
import { ORIGIN_HOST, withSettings } from '../prose/settings'
import '../prose/paper.css'
import { TEMPLATE_MARK } from './edition'

interface Props {
  title: string
  updated: string
  path: string
  children: ReactNode
}
export function LegalPageLayout({ title, updated, path, children }: Props) {
  // There is no cleanup: the canonical link keeps this path until another page sets its own.
  useEffect(() => {
    setCanonical(path)
  }, [path])
  return (
    <div className="site-paper">
      <main>
        <header>
          <a href="/">Kordyx</a> <small>{ORIGIN_HOST}</small>
        </header>
        <h1>{title}</h1>
        <p className="note">
          Останнє оновлення: {updated}
          {!IS_OPERATOR_NAMED && TEMPLATE_MARK}
        </p>
        {children}
        <footer>
          <Inline text={withSettings('Контакт: {{mail}} · Kordyx — SaaS для продавців маркетплейсів (Україна).')} />
        </footer>
      </main>
    </div>
  )
}
