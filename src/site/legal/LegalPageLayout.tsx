import type { ReactNode } from 'react'
import { IS_OPERATOR_NAMED } from '@/core/ownPages'
import { Inline } from '../prose/Prose'
import { ORIGIN_HOST, withSettings } from '../prose/settings'
import '../prose/paper.css'
import { TEMPLATE_MARK } from './edition'

export function LegalPageLayout({ title, updated, children }: { title: string; updated: string; children: ReactNode }) {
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
