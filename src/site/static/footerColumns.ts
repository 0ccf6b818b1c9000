/*
 * Builds the footer's columns of links once, when the module loads, then picks a set of them by
 * the path of the page. Columns of the site's own pages are filled by path patterns, so a new page
 * whose path fits joins its column without an edit here; other links are written by hand.
 */
import { APP_STORE_PAGE, TELEGRAM_CHANNEL } from '@/core/ownPages'
import { findIntegration } from '../content/integrations'
import { SIGNIN_URL, SIGNUP_URL } from '../content/links'
import { languageOf, MIGRATION_PATH, type PageLink } from '../pages/sitePage'
import { pagesAt } from '../pages/sitePages'

type Column = readonly [title: string, links: readonly PageLink[]]

const linksTo = (paths: RegExp) => pagesAt(paths).map(({ name, path }): PageLink => [name, path])
/**
 * A slug that findIntegration doesn't know still gets its link, with the slug itself as the label.
 */
const INTEGRATIONS = ['prom', 'rozetka', 'epicentr', 'kasta', 'nova-poshta', 'ukrposhta', 'checkbox', 'monobank'].map(
  (slug): PageLink => [findIntegration(slug)?.n ?? slug, `/integrations/${slug}/`],
)
const OURS_ELSEWHERE: PageLink[] = [
  ['App Store', APP_STORE_PAGE],
  ['Telegram-канал', TELEGRAM_CHANNEL],
]

const SOLUTIONS: Column = ['Рішення', linksTo(/^\/(crm-dlya-|rishennya)/)]
const LAST: Column[] = [
  ['Порівняння', linksTo(/^\/(compare|perekhid)/)],
  [
    'Ресурси',
    [
      ['Блог', '/blog/'],
      ['Що нового', '/changelog'],
      ['API для інтеграторів', '/api/'],
      ['API для сайту', '/integration'],
    ],
  ],
  ['Kordyx', [['Створити акаунт', SIGNUP_URL], ['Увійти', SIGNIN_URL], ...OURS_ELSEWHERE, ['Оплата за IBAN', '/iban']]],
]
/**
 * In the help pattern the bare $ lets in the section's own index, /dopomoga/, beside the chosen
 * topics.
 */
const UKRAINIAN: Column[] = [
  SOLUTIONS,
  ['Можливості', linksTo(/^\/mozhlyvosti\//)],
  ['Інтеграції', [...INTEGRATIONS, ['Усі інтеграції', '/integrations/']]],
  ['Довідка', linksTo(/^\/dopomoga\/(yak-pidklyuchyty-(prom|rozetka|novu)|yak-stvoryty-ttn|yak-uvimknuty|$)/)],
  ['Для кого', linksTo(/^\/dlya-kogo\//)],
  ...LAST,
]
const RUSSIAN: Column[] = [
  ['Решения', linksTo(/^\/ru\/(crm-dlya-|rishennya)/)],
  ['Сравнение', linksTo(/^\/ru\/compare/)],
  ['Ресурсы', linksTo(/^\/ru\/blog\/(spilnyi|nakladna|cheky|$)/)],
  ['Kordyx', [['Создать аккаунт', SIGNUP_URL], ['Войти', SIGNIN_URL], ...OURS_ELSEWHERE, ['Оплата по IBAN', '/iban']]],
]

export function footerColumns(path: string): readonly Column[] {
  // Stands before the language choice, so this page gets 4 columns and not the 8 of UKRAINIAN.
  if (path === MIGRATION_PATH) return [SOLUTIONS, ...LAST]
  return languageOf(path) === 'ru' ? RUSSIAN : UKRAINIAN
}
