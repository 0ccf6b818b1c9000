/*
 * Writes the site out as Markdown for language models, in a short and a full form. The short one
 * gives an introduction, contacts and described links; the full one adds the text of the pages
 * themselves. Both start with the same opening and reuse the page lists of the sitemap, so pages
 * found by pattern appear without an edit here. Page content is flattened from the same blocks
 * that the HTML pages render.
 */
import { APP_STORE_PAGE, HAS_SUPPORT_BOT, SUPPORT_BOT_CHAT, TELEGRAM_CHANNEL } from '@/core/ownPages'
import type { ListedPage, SitePage } from '../pages/sitePage'
import { HOME_PAGE, INTEGRATION_PAGES, pagesAt, SITE_PAGES } from '../pages/sitePages'
import type { Block } from '../prose/blocks'
import { OLDER_ARTICLES, RUSSIAN_PAGES, TWIN_ARTICLES } from './crawlerFiles'
import { absolute } from './head'

/**
 * Ends without a line break because both digests put their own empty line after it. The claims are
 * written by hand, so a change in the product has to be entered here.
 */
const OPENING = `# Kordyx

> Kordyx — українська CRM для невеликих онлайн-продавців на Prom, Rozetka, Епіцентрі й Kasta: замовлення в одному списку, накладні, спільний склад, фіскальні чеки, оплати, чати з покупцями й ШІ-картки товарів.

## Для кого

ФОПи й малий бізнес, що продають фізичні товари на маркетплейсах, у власних інтернет-магазинах, в Instagram або в торговій точці.

## Головні можливості

- **Замовлення** — усі майданчики, сайти й ФОПи в одному списку.
- **Спільний склад** — один залишок, що сам оновлюється на всіх майданчиках.
- **Доставка** — накладні Нової Пошти, Укрпошти, ROZETKA Delivery і Meest із картки замовлення.
- **Фіскальні чеки** — через Checkbox або Вчасно.Касу, вручну чи автоматично.
- **Оплати** — рахунки, посилання за IBAN і звірка надходжень Monobank та NovaPay.
- **Покупці** — одна картка на телефон, з історією й викупом.
- **Чати** — повідомлення майданчиків і месенджерів в одній черзі.
- **Автоматизації** — готові й власні правила «подія, умова, дія».
- **ШІ-картки товарів** — назва, опис і фото за знімком чи посиланням.
- **Аналітика** — виручка, прибуток, найкращі товари й ціни конкурентів.
- **Команда** — ролі, права й журнал дій співробітників.
- **Застосунок для iPhone** — замовлення, накладні й чати з телефона.
- **Дзвінки Binotel** — історія, записи й дзвінок із картки покупця.
- **MCP** — Claude і ChatGPT можуть читати ваші дані з вашого дозволу.

## Чого в Kordyx немає

- Застосунку для Android: там працює вебверсія.`

/**
 * Order is meaningful, as the digest prints the pages in this sequence. The help pages use two
 * patterns, one ending in `$` and one in a dot, so that their index comes before the articles
 * under it.
 */
const UKRAINIAN_PAGES = [
  HOME_PAGE,
  ...[/^\/blog\/$/, /^\/crm-dlya/, /^\/rishennya/, /^\/mozhlyvosti/].flatMap(pagesAt),
  ...INTEGRATION_PAGES,
  ...[/^\/dopomoga\/$/, /^\/dopomoga\/./, /^\/dlya-kogo/, /^\/compare/].flatMap(pagesAt),
  ...TWIN_ARTICLES,
  ...OLDER_ARTICLES,
]

const listOf = (items: readonly string[]) => items.map((item) => `- ${item}`).join('\n')
const linkTo = ({ title, path }: ListedPage) => `[${title}](${absolute(path)})`
/**
 * Gives lines of the form "- [title](address): description".
 */
const described = (pages: readonly ListedPage[]) => listOf(pages.map((page) => `${linkTo(page)}: ${page.description}`))

/**
 * Without a support bot, SUPPORT_BOT_CHAT is treated as a path on this site and made absolute;
 * with one, it is printed as it is.
 */
export const digest = () => `${OPENING}

## Порівняння з іншими CRM

Дані про інші сервіси беруться лише з їхніх сайтів, а неперевірених у порівняннях немає: запитайте в самих сервісів. Якщо сайт не згадує функцію, це не означає, що її немає.

${listOf(pagesAt(/^\/compare/).map(linkTo))}

## Контакти

- Сайт і реєстрація: ${absolute('/')}
- Підтримка: ${HAS_SUPPORT_BOT ? SUPPORT_BOT_CHAT : absolute(SUPPORT_BOT_CHAT)}
- Telegram-канал: ${TELEGRAM_CHANNEL}
- Застосунок для iPhone: ${APP_STORE_PAGE}

## Сторінки сайту

${described(UKRAINIAN_PAGES)}

## Сторінки російською (ті самі факти, що й в українських версіях)

${described(RUSSIAN_PAGES)}

Повний текст сторінок одним файлом: ${absolute('/llms-full.txt')}
`

/**
 * Blocks are told apart by the field they carry, and whatever has none of the four tested is taken
 * to hold nested blocks and is walked recursively. A new kind of block without `blocks` would
 * therefore break the last line.
 */
function textOf(block: Block): string {
  // Both heading levels become "###", since "##" is already the page's own title in the full
  // digest.
  if ('text' in block) return block.kind === 'h2' || block.kind === 'h3' ? `### ${block.text}` : block.text
  if ('items' in block) return listOf(block.items)
  // Tables turn into lists, with a row of "Ціна" and "849" giving "- Ціна | 849".
  if ('rows' in block) return listOf(block.rows.map((cells) => cells.join(' | ')))
  if ('cards' in block) return listOf(block.cards.map(([title, text]) => (text ? `${title}: ${text}` : title)))
  return block.blocks.map(textOf).join('\n\n')
}

/**
 * Returns separate pieces and not one string, so that the caller's join puts an empty line between
 * paragraphs and questions too.
 */
const wholePage = (page: SitePage) => [
  `## ${linkTo(page)}`,
  page.lead,
  ...page.blocks.map(textOf),
  ...page.faq.map(([question, answer]) => `**${question}** ${answer}`),
]

/**
 * flatMap spreads the pieces of all pages into one list with the opening and the integrations.
 * Integration pages are given as links with descriptions; the last piece carries the line break
 * that ends the file.
 */
export const fullDigest = () =>
  [OPENING, ...SITE_PAGES.flatMap(wholePage), '## Інтеграції', `${described(INTEGRATION_PAGES)}\n`].join('\n\n')
