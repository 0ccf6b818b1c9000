/*
 * Draws the API reference for integrators as a whole document. The text comes from
 * `integratorApi.md`: it is filled, split into blocks at module load, and used twice, for the body
 * and for the list of contents. Everything around it, from the head to the footer, is written
 * here. The stylesheets are joined into one string and handed to `Document`.
 */
import { SUPPORT_BOT_CHAT } from '@/core/ownPages'
import { SIGNIN_URL } from '../content/links'
import { readBlocks } from '../prose/blocks'
import { Blocks, Link } from '../prose/Prose'
import { withSettings } from '../prose/settings'
import { FONT_CSS } from '../static/fonts'
import frame from '../static/frame.css?raw'
import { articleData, Description, Document, NIGHT, SocialCards, StructuredData } from '../static/head'
import light from '../static/light.css?raw'
import { Breadcrumbs, COPYRIGHT, Links, Logo } from '../static/pieces'
import text from '../static/text.css?raw'
import source from './integratorApi.md?raw'
import reference from './reference.css?raw'

const OPEN_API = '/api/v1/openapi.json'
/**
 * The description serves twice, in the head and as the lead under the heading.
 */
const PAGE = {
  path: '/api/',
  title: 'API Kordyx для інтеграторів: обмін з BAS і 1С',
  heading: 'API Kordyx для інтеграторів',
  description: 'Замовлення, товари, залишки, собівартість, покупці й вебхуки Kordyx для BAS, 1С або власної програми.',
  updated: '2026-11-05',
}
/**
 * Settings are filled before the text is split, so a value that is itself markup, such as the
 * `{{mail}}` link, is drawn as markup.
 */
const BLOCKS = readBlocks(withSettings(source))
/**
 * Only top-level `h2` blocks are listed. Each needs an `{#anchor}` in the source, because its id
 * becomes both the key and the link. `flatMap` also narrows the type, which lets `id` be read
 * below.
 */
const CONTENTS = BLOCKS.flatMap((block) => (block.kind === 'h2' ? block : []))

const Head = () => (
  <>
    <Description page={PAGE} robots="index,follow" />
    <meta name="theme-color" content={NIGHT} media="(prefers-color-scheme: dark)" />
    <meta name="theme-color" content="#ffffff" media="(prefers-color-scheme: light)" />
    <SocialCards page={PAGE} />
    <StructuredData data={{ ...articleData(PAGE), '@type': 'TechArticle' }} />
  </>
)

/**
 * `reference` comes last in the styles, so it wins over the earlier sheets at equal specificity.
 * The header's links to `#keys`, `#endpoints`, `#webhooks` and `#bas` are fixed, so headings in
 * the source must keep those anchors.
 */
export const ApiReferencePage = () => (
  <Document head={<Head />} css={FONT_CSS + text + light + frame + reference}>
    <header>
      <Logo />
      <nav>
        <a href="#keys">Ключ</a>
        <a href="#endpoints">Методи</a>
        <a href="#webhooks">Вебхуки</a>
        <a href="#bas">BAS / 1С</a>
        <a href={OPEN_API}>OpenAPI</a>
      </nav>
      <a className="button" href={SIGNIN_URL}>
        Увійти
      </a>
    </header>
    <main>
      <Breadcrumbs
        trail={[
          ['Головна', '/'],
          ['API', PAGE.path],
        ]}
      />
      <h1>{PAGE.heading}</h1>
      <p className="lead">{PAGE.description}</p>
      <p className="buttons">
        <a className="button" href="#keys">
          Як отримати ключ
        </a>
        <a className="button quiet" href={OPEN_API}>
          OpenAPI (JSON)
        </a>
      </p>
      <nav className="contents" aria-label="Зміст">
        <b>Зміст</b>
        <ol>
          {CONTENTS.map(({ id, text: heading }) => (
            <li key={id}>
              <a href={`#${id}`}>{heading}</a>
            </li>
          ))}
        </ol>
      </nav>
      <Blocks blocks={BLOCKS} />
      <p className="crumbs">
        Оновлено: 2026-11-06. Є питання — <Link href={SUPPORT_BOT_CHAT}>напишіть у підтримку в Telegram</Link>.
      </p>
    </main>
    <footer>
      <p>
        {COPYRIGHT}
        <a href="/">Головна</a>
        <Links
          links={[
            ['Конфіденційність', '/privacy'],
            ['Умови', '/terms'],
          ]}
        />
      </p>
    </footer>
  </Document>
)
