/*
 * Builds the simpler static pages: articles and the blog's front page in a light frame, and the
 * page for unknown addresses. Whether `page.topic` is set separates the first two, and it governs
 * the metadata, the date line and the closing invitation alike. The not-found page shares just the
 * document shell and the link list.
 */
import { isoToDmy } from '@/core/time'
import { SIGNIN_URL } from '../content/links'
import type { PageLink, SitePage } from '../pages/sitePage'
import { Blocks } from '../prose/Prose'
import frame from './frame.css?raw'
import {
  absolute,
  articleData,
  breadcrumbData,
  Description,
  Document,
  OpenGraph,
  StructuredData,
  trailOf,
  typed,
} from './head'
import { COPYRIGHT, LanguageSwitch, Links } from './pieces'
import text from './text.css?raw'

/**
 * Shown in the header and again in the footer, so a change here reaches both.
 */
const LINKS: PageLink[] = [
  ['Головна', '/'],
  ['Блог', '/blog/'],
  ['Порівняння', '/compare/'],
]

/**
 * A page with a topic is described as an article with breadcrumbs, and one without as a blog.
 * Keywords are written out only if the page has them.
 */
function Head({ page }: { page: SitePage }) {
  // Items of all the 'steps' blocks run together in page order: two lists of 3 and 4 items become
  // a single HowTo of 7 steps. With no such block the list is empty and the HowTo is left out.
  const steps = page.blocks.flatMap((block) => (block.kind === 'steps' ? block.items : []))
  const howTo = { name: page.heading, step: steps.map((step) => typed('HowToStep', { text: step })) }
  const blog = { name: page.heading, url: absolute(page.path), description: page.description }
  return (
    <>
      <Description page={page} robots={page.robots} />
      {page.keywords && <meta name="keywords" content={page.keywords} />}
      <OpenGraph page={page} isArticle={Boolean(page.topic)} />
      {page.topic && <StructuredData data={breadcrumbData(trailOf(page))} />}
      <StructuredData data={page.topic ? articleData(page) : typed('Blog', blog)} />
      {steps.length > 0 && <StructuredData data={typed('HowTo', howTo)} />}
    </>
  )
}

/**
 * `updated` has to be an ISO date, since isoToDmy rewrites it for the line under the heading. No
 * language is passed to Document, so its default applies to these pages.
 */
export const PlainPage = ({ page }: { page: SitePage }) => (
  <Document head={<Head page={page} />} css={text + frame}>
    <header className="plain">
      <a className="logo" href="/">
        Kordyx
      </a>
      <nav>
        <Links links={LINKS} />
      </nav>
      <LanguageSwitch page={page} />
    </header>
    <main>
      <h1>{page.heading}</h1>
      {page.topic && <p className="crumbs">{`${isoToDmy(page.updated)} · ${page.topic}`}</p>}
      <p className="lead">{page.lead}</p>
      <Blocks blocks={page.blocks} />
      {page.topic && (
        <section className="band">
          <h2>Спробуйте на своїх товарах</h2>
          <a className="button" href={SIGNIN_URL}>
            Відкрити Kordyx
          </a>
        </section>
      )}
    </main>
    <footer>
      <p>
        {COPYRIGHT}
        <Links links={LINKS} />
      </p>
    </footer>
  </Document>
)

/**
 * A wider choice than LINKS, for a visitor who landed on a missing page and has no other
 * navigation there.
 */
const WAYS_ON: PageLink[] = [
  ['Головна', '/'],
  ['CRM для Prom', '/crm-dlya-prom/'],
  ['CRM для Rozetka', '/crm-dlya-rozetka/'],
  ['Порівняння CRM', '/compare/'],
  ['Блог', '/blog/'],
]
/**
 * This is the page's entire stylesheet: text.css and frame.css are not loaded, so changes to them
 * do not show here.
 */
const NOT_FOUND_CSS = `body{display:grid;place-content:center;min-height:90vh;margin:0 20px;background:#0e0e13;color:#f2f0ea;
  font:17px/1.6 system-ui,sans-serif;text-align:center} p{max-width:520px;margin:0 auto 20px;color:#a8a7b3}
  a{display:inline-block;margin:6px 10px;color:#a5b4fc}`
/**
 * Written by hand because there is no page record to describe. `noindex` keeps the error page out
 * of search results.
 */
const NOT_FOUND_HEAD = (
  <>
    <title>Сторінку не знайдено — Kordyx</title>
    <meta name="robots" content="noindex" />
  </>
)

/**
 * Takes no props, so the same markup answers for any missing address.
 */
export const NotFoundPage = () => (
  <Document head={NOT_FOUND_HEAD} css={NOT_FOUND_CSS}>
    <h1>Такої сторінки немає</h1>
    <p>Можливо, посилання застаріло, але на сайті є сторінки про Prom і Rozetka, порівняння CRM та блог.</p>
    <nav>
      <Links links={WAYS_ON} />
    </nav>
  </Document>
)
