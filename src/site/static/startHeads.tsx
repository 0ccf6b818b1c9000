/*
 * Makes the heads of the two pages that load the application, home and IBAN payment. Both start
 * from ApplicationHead, which adds to the usual description and preview tags what an installable
 * application needs, and then append structured data of their own. startHead in staticSite.tsx
 * turns them into markup.
 */
import { IBAN_FAQ } from '@/payments/ibanPage'
import { LANDING_FAQ } from '../content/landing'
import type { ListedPage } from '../pages/sitePage'
import { HOME_PAGE, IBAN_PAGE } from '../pages/sitePages'
import {
  APPLICATION,
  absolute,
  breadcrumbData,
  Description,
  faqData,
  NIGHT,
  ORGANISATION,
  SocialCards,
  StructuredData,
  typed,
} from './head'

/**
 * Read from the build's environment. Unset or empty, it leaves the verification tag out
 * altogether.
 */
const DOMAIN_VERIFICATION: string | undefined = import.meta.env.VITE_META_DOMAIN_VERIFICATION

/**
 * The ?v=3d on the icons is part of their address, so changing it makes browsers fetch them anew
 * in place of a cached copy.
 */
const ApplicationHead = ({ page }: { page: ListedPage }) => (
  <>
    <Description page={page} />
    <SocialCards page={page} />
    {/* A translating browser puts texts of its own in: sums stand still, and the next text that goes ends the screen. */}
    <meta name="google" content="notranslate" />
    <meta httpEquiv="Cache-Control" content="no-cache, no-store, must-revalidate" />
    <meta httpEquiv="Pragma" content="no-cache" />
    <meta httpEquiv="Expires" content="0" />
    <meta name="color-scheme" content="dark" />
    <meta name="mobile-web-app-capable" content="yes" />
    <meta name="apple-mobile-web-app-capable" content="yes" />
    <meta name="apple-mobile-web-app-status-bar-style" content="black-translucent" />
    <meta name="apple-mobile-web-app-title" content="Kordyx" />
    <meta name="msapplication-TileColor" content={NIGHT} />
    {DOMAIN_VERIFICATION && <meta name="facebook-domain-verification" content={DOMAIN_VERIFICATION} />}
    <link rel="manifest" href="/manifest.webmanifest" />
    <link rel="icon" href="/favicon-32x32.png?v=3d" sizes="32x32" type="image/png" />
    <link rel="icon" href="/favicon.svg?v=3d" type="image/svg+xml" />
    <link rel="apple-touch-icon" href="/apple-touch-icon.png?v=3d" sizes="180x180" />
  </>
)

/**
 * Each object gets a script of its own. The questions are turned from { q, a } into pairs, the
 * shape faqData takes.
 */
export const HomeHead = () => (
  <>
    <ApplicationHead page={HOME_PAGE} />
    <StructuredData data={APPLICATION} />
    <StructuredData data={ORGANISATION} />
    <StructuredData data={faqData(LANDING_FAQ.map(({ q, a }) => [q, a]))} />
    <StructuredData data={typed('WebSite', { name: 'Kordyx', url: absolute('/'), inLanguage: 'uk' })} />
  </>
)

/**
 * Shared by the tool's data and the last breadcrumb, so the two names can't differ.
 */
const IBAN_NAME = 'Посилання на оплату за IBAN'
const IBAN_TOOL = { name: IBAN_NAME, url: absolute('/iban'), applicationCategory: 'FinanceApplication' }

export const IbanHead = () => (
  <>
    <ApplicationHead page={IBAN_PAGE} />
    <StructuredData data={typed('WebApplication', IBAN_TOOL)} />
    <StructuredData data={faqData(IBAN_FAQ.map(({ question, answer }) => [question, answer]))} />
    <StructuredData
      data={breadcrumbData([
        ['Головна', '/'],
        [IBAN_NAME, '/iban'],
      ])}
    />
  </>
)
