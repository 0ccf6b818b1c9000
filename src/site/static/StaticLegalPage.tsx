/*
 * Builds the static legal pages, each holding the Ukrainian and the English version one under the
 * other. LEGAL_PAGES is the source for the texts, the titles and the links between the pages, and
 * StaticLegalPage lays one entry out as a document. Texts come as raw Markdown files or as the
 * shared offer and are turned into elements when this module loads.
 */
import type { ReactNode } from 'react'
import { IS_OPERATOR_NAMED, SUPPORT_EMAIL } from '@/core/ownPages'
import deletionEn from '../legal/deletion.en.md?raw'
import deletion from '../legal/deletion.uk.md?raw'
import deletionByMeta from '../legal/deletionByMeta.uk.md?raw'
import { TEMPLATE_MARK } from '../legal/edition'
import { OfferLines } from '../legal/OfferLines'
import { OFFER } from '../legal/offer'
import offerEn from '../legal/offer.en.md?raw'
import policyEn from '../legal/policy.en.md?raw'
import policy from '../legal/policy.uk.md?raw'
import policyInstagram from '../legal/policyInstagram.uk.md?raw'
import { Prose } from '../prose/Prose'
import { ORIGIN_HOST, withSettings } from '../prose/settings'
import { DeletionStatusForm } from './DeletionStatusForm'
import { Description, Document } from './head'
import legal from './legal.css?raw'
import light from './light.css?raw'
import { Links } from './pieces'
import text from './text.css?raw'

/**
 * One language of a page. `body` is a ready element, so a text may go through Prose or OfferLines
 * without the layout knowing which.
 */
interface Version {
  title: string
  date: string
  body: ReactNode
}
/**
 * Both versions are required, as they are printed in one document.
 */
interface LegalPage {
  path: string
  /** In the navigation, and in the other pages' footers. */
  labels: readonly [string, string]
  /**
   * Goes into the one description tag of a bilingual page, hence both languages in a single
   * string.
   */
  description: string
  uk: Version
  en: Version
  /**
   * Printed above the two versions, for a page that also has to do something.
   */
  form?: ReactNode
}

/**
 * Serves the privacy and deletion pages. The terms carry their own edition date and are not
 * touched by a change here.
 */
const UPDATED = { uk: 'Останнє оновлення: 15 жовтня 2026', en: 'Last updated: October 15, 2026' }

/**
 * The Ukrainian privacy and deletion texts are each joined from two files, while the English ones
 * have a single file, so an edit to either Ukrainian part has its counterpart in that one. The
 * expression on the offer removes the first line that starts with "**Редакція від"; the `m` flag
 * lets `^` and `$` match at line ends, so the rest of the text stays.
 */
export const LEGAL_PAGES: readonly LegalPage[] = [
  {
    path: '/privacy',
    labels: ['Політика конфіденційності', 'Конфіденційність / Privacy'],
    description: 'Які дані обробляє Kordyx і навіщо. What data Kordyx processes and why.',
    uk: {
      title: 'Політика конфіденційності',
      date: UPDATED.uk,
      body: <Prose source={`${policy}\n${policyInstagram}`} />,
    },
    en: { title: 'Privacy Policy', date: UPDATED.en, body: <Prose source={policyEn} /> },
  },
  {
    path: '/terms',
    labels: ['Умови (оферта)', 'Умови / Terms'],
    description: 'Умови користування сервісом Kordyx. The terms on which Kordyx is provided.',
    uk: {
      title: 'Договір оферти',
      date: 'Редакція від 30.09.2026',
      // The page has a date line of its own.
      body: <OfferLines content={OFFER.replace(/^\*\*Редакція від.*$/m, '')} />,
    },
    en: {
      title: 'Terms of Service',
      date: 'Version of September 30, 2026. This is a translation: the Ukrainian text prevails',
      body: <OfferLines content={withSettings(offerEn)} />,
    },
  },
  {
    path: '/data-deletion',
    labels: ['Видалення даних', 'Видалення даних / Data deletion'],
    description: 'Як видалити свої дані з Kordyx. How to delete your data from Kordyx.',
    uk: { title: 'Видалення даних', date: UPDATED.uk, body: <Prose source={`${deletion}\n${deletionByMeta}`} /> },
    en: { title: 'Data Deletion', date: UPDATED.en, body: <Prose source={deletionEn} /> },
    form: <DeletionStatusForm />,
  },
]

/**
 * The id is what the "#en" link in the header jumps to, and `lang` tells browsers and screen
 * readers which language follows. While the operator is not named, the mark is added after the
 * date to show that the text is still a template.
 */
const Section = ({ version, language, mark }: { version: Version; language: string; mark: string }) => (
  <section id={language} lang={language}>
    <h1>{version.title}</h1>
    <p className="date">
      {version.date}
      {!IS_OPERATOR_NAMED && mark}
    </p>
    {version.body}
  </section>
)

/**
 * `page` has to be the very object from LEGAL_PAGES: the footer drops the current page by
 * comparing references, and a copy would leave it linking to itself. The header keeps links to all
 * the pages and uses the short first label, the footer the bilingual second.
 */
export function StaticLegalPage({ page }: { page: LegalPage }) {
  // LegalPage has no title of its own, so the two are combined here and added to the copy that
  // Description receives.
  const title = `${page.uk.title} — Kordyx | ${page.en.title}`
  return (
    <Document head={<Description page={{ ...page, title }} robots="index, follow" />} css={text + light + legal}>
      <header>
        <a href="/">Kordyx</a> <small>{ORIGIN_HOST}</small>
        <nav>
          <Links links={LEGAL_PAGES.map(({ labels, path }) => [labels[0], path])} />
          <a href="#en">English</a>
        </nav>
      </header>
      <main>
        {page.form}
        <Section version={page.uk} language="uk" mark={TEMPLATE_MARK} />
        <hr />
        <Section version={page.en} language="en" mark=" · Template: the operator’s details are not filled in yet" />
      </main>
      <footer>
        Контакт / Contact: <a href={`mailto:${SUPPORT_EMAIL}`}>{SUPPORT_EMAIL}</a>
        <nav>
          <Links links={LEGAL_PAGES.filter((one) => one !== page).map(({ labels, path }) => [labels[1], path])} />
        </nav>
        Kordyx — SaaS для продавців маркетплейсів (Україна) / SaaS for marketplace sellers (Ukraine).
      </footer>
    </Document>
  )
}
