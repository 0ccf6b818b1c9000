/*
 * Builds a complete static page in the site's frame: head with metadata, header, breadcrumbs, the
 * article's blocks, questions, a closing call to sign up and a footer. Everything comes from one
 * SitePage record, which the small components below receive whole. The page's path decides its
 * language and with it the wording and the links. The migration page is told apart by its path and
 * departs from the rest in a few places.
 */
import { SUPPORT_BOT_CHAT } from '@/core/ownPages'
import { inLanguage, languageOf, MIGRATION_PATH, type PageLink, type SitePage, signUpLink } from '../pages/sitePage'
import { Blocks, Link } from '../prose/Prose'
import { FONT_CSS } from './fonts'
import { footerColumns } from './footerColumns'
import frame from './frame.css?raw'
import {
  APPLICATION,
  articleData,
  breadcrumbData,
  Description,
  Document,
  faqData,
  NIGHT,
  SocialCards,
  StructuredData,
  trailOf,
} from './head'
import { Breadcrumbs, COPYRIGHT, LanguageSwitch, Links, Logo } from './pieces'
import text from './text.css?raw'

/**
 * Interface words by language. Both languages need the same keys, because the components read them
 * without a fallback.
 */
const WORDS = {
  uk: {
    compare: 'Порівняння',
    create: 'Створити',
    account: 'акаунт',
    telegram: 'Написати в Telegram',
    faq: 'Часті питання',
    closing: 'Спробуйте Kordyx на своєму магазині',
    help: 'Підключіть один майданчик і проведіть перше замовлення. Не виходить — напишіть нам, підключимо разом.',
    updated: 'Оновлено: ',
    privacy: 'Конфіденційність',
    terms: 'Умови',
  },
  ru: {
    compare: 'Сравнение',
    create: 'Создать',
    account: 'аккаунт',
    telegram: 'Написать в Telegram',
    faq: 'Частые вопросы',
    closing: 'Попробуйте Kordyx на своём магазине',
    help: 'Подключите одну площадку и проведите первый заказ. Не получается — напишите нам, подключим вместе.',
    updated: 'Обновлено: ',
    privacy: 'Конфиденциальность',
    terms: 'Условия',
  },
}
/**
 * Language is derived from the path and not stored on the page, so a page's address alone decides
 * which words it gets.
 */
const wordsOf = ({ path }: SitePage) => WORDS[languageOf(path)]

type Props = { page: SitePage }

/**
 * Structured data depends on the page: breadcrumbs go out for all, article data needs a topic, FAQ
 * data needs questions, and the application data is left out on the migration page. An article
 * with a topic and questions thus carries four blocks.
 */
const Head = ({ page }: Props) => (
  <>
    <Description page={page} robots="index,follow,max-image-preview:large,max-snippet:-1" />
    <meta name="theme-color" content={NIGHT} />
    <SocialCards page={page} isArticle={Boolean(page.topic)} />
    <StructuredData data={breadcrumbData(trailOf(page))} />
    {page.topic && <StructuredData data={articleData(page)} />}
    {page.faq.length > 0 && <StructuredData data={faqData(page.faq)} />}
    {page.path !== MIGRATION_PATH && <StructuredData data={APPLICATION} />}
  </>
)

const SignUp = ({ page }: Props) => (
  <a className="button" href={signUpLink(page)}>
    {wordsOf(page).create} <span>{wordsOf(page).account}</span>
  </a>
)

/**
 * Paths are written in their Ukrainian form, and inLanguage adapts them to the page's language at
 * the moment of rendering. A new link belongs here in that same form.
 */
function Header({ page }: Props) {
  const links: PageLink[] = [
    ['Prom', '/crm-dlya-prom/'],
    ['Rozetka', '/crm-dlya-rozetka/'],
    [wordsOf(page).compare, '/compare/'],
    ['Блог', '/blog/'],
  ]
  return (
    <header>
      <Logo />
      <nav>
        <Links links={links.map(([label, path]) => [label, inLanguage(languageOf(page.path), path)])} />
      </nav>
      <LanguageSwitch page={page} />
      <SignUp page={page} />
    </header>
  )
}

/**
 * The caller leaves this out when there are no questions, so the heading needs no check here.
 * Native `details` elements open without a script. The same `page.faq` feeds the structured data,
 * which keeps the two in agreement.
 */
const Questions = ({ page }: Props) => (
  <section id="faq">
    <h2>{wordsOf(page).faq}</h2>
    {page.faq.map(([question, answer]) => (
      <details key={question}>
        <summary>{question}</summary>
        <p>{answer}</p>
      </details>
    ))}
  </section>
)

/**
 * Columns are chosen by the page's path. Russian pages get a second language switch here, besides
 * the one in the header.
 */
const Footer = ({ page }: Props) => (
  <footer>
    <div className="columns">
      {footerColumns(page.path).map(([title, links]) => (
        <nav key={title} aria-label={title}>
          <b>{title}</b>
          <Links links={links} />
        </nav>
      ))}
    </div>
    <p>
      {COPYRIGHT}
      <a href="/privacy">{wordsOf(page).privacy}</a>
      <a href="/terms">{wordsOf(page).terms}</a>
      {languageOf(page.path) === 'ru' && <LanguageSwitch page={page} />}
    </p>
  </footer>
)

/**
 * Stylesheets are joined in order of precedence: where selectors weigh the same, the frame's rules
 * override those of the text.
 */
export function FramedPage({ page }: Props) {
  const words = wordsOf(page)
  // The migration page sends its second button to the KeyCRM comparison instead of the support
  // chat, and adds a note on sources to the date line. Those words are in Ukrainian only and
  // bypass WORDS.
  const isMigration = page.path === MIGRATION_PATH
  return (
    <Document language={languageOf(page.path)} head={<Head page={page} />} css={FONT_CSS + text + frame}>
      <Header page={page} />
      <main>
        <Breadcrumbs trail={trailOf(page)} />
        <h1>{page.heading}</h1>
        <p className="lead">{page.lead}</p>
        <p className="buttons">
          <SignUp page={page} />
          <Link className="button quiet" href={isMigration ? '/compare/keycrm/' : SUPPORT_BOT_CHAT}>
            {isMigration ? 'Порівняти з KeyCRM' : words.telegram}
          </Link>
        </p>
        <Blocks blocks={page.blocks} />
        {page.faq.length > 0 && <Questions page={page} />}
        <section className="band">
          <h2>{words.closing}</h2>
          <p>{words.help}</p>
          <SignUp page={page} />
        </section>
        <p className="crumbs">
          {words.updated}
          {page.updated}
          {isMigration && '. Джерело: опис можливостей Kordyx; про KeyCRM ми тут нічого не стверджуємо.'}
        </p>
      </main>
      <Footer page={page} />
    </Document>
  )
}
