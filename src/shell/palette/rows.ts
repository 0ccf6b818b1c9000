/*
 * Turns what was typed into the rows of the palette, each with the action to run when it is
 * picked. Rows come from three sources in a fixed order: the destinations listed here, the guide's
 * features from two characters on, and a search in the orders from three. Access, telephony and
 * features are passed in by the caller, while the chosen channels are read here. Building the rows
 * changes nothing; `run` gets its navigation functions only when a row is picked.
 */
import { getChannels } from '@/core/chosenChannels'
import { sendEvent } from '@/core/events'
import { isWayOut, OPEN_SETTINGS, runFeatureTarget } from '@/core/featureTarget'
import { handOff } from '@/core/handoff'
import { matcher } from '@/core/search'
import type { FeatureEntry, FeatureTarget, MarketplaceKey, PageKey, ShellContext } from '@/core/shell'

/**
 * `openPage` is kept apart from `setPage` because the palette sends it through `openItem`, which
 * may switch the orders back to their table.
 */
export type Going = Pick<ShellContext, 'setPage' | 'setMarketplace'> & { openPage: (page: PageKey) => void }

export interface PaletteRow {
  label: string
  hint?: string
  /** Stands over the row. */
  heading?: string
  /** It leaves the page, and what lies open over it. */
  isWayOut: boolean
  /** Called once the palette has closed. */
  run: (go: Going) => void
}

/**
 * Entries in the table have either a `page` or a `go`. Those with a page are hidden from whoever
 * may not open it; those with a `go` get no access check here.
 */
interface Destination {
  label: string
  /** By which it is found besides its label. */
  words: string
  page?: PageKey
  /**
   * Works twice: the entry is listed only if this marketplace is among the chosen channels, and
   * picking it switches to that marketplace.
   */
  marketplace?: 'prom' | 'rozetka'
  hint?: string
  needsPhone?: boolean
  go?: FeatureTarget
}

/** Pages and actions, as the palette lists them. */
const DESTINATIONS: Destination[] = [
  { label: 'Огляд', words: 'overview dashboard головна обзор', page: 'overview' },
  { label: 'Замовлення · Prom', words: 'orders prom пром замовлення заказы', page: 'orders', marketplace: 'prom' },
  {
    label: 'Замовлення · Rozetka',
    words: 'orders rozetka розетка замовлення заказы',
    page: 'orders',
    marketplace: 'rozetka',
  },
  {
    label: 'Аналітика товарів · Prom',
    words: 'products товари аналітика prom пром',
    page: 'products',
    marketplace: 'prom',
  },
  {
    label: 'Аналітика товарів · Rozetka',
    words: 'products товари rozetka розетка',
    page: 'products',
    marketplace: 'rozetka',
  },
  {
    label: 'Фінанси',
    words: 'finance фінанси витрати затрати расходы прибуток оборот оренда зарплата',
    page: 'finance',
  },
  { label: 'Склад', words: 'stock склад залишки остатки', page: 'stock' },
  {
    label: 'Постачальники',
    words: 'suppliers постачальники поставщики прайс xml yml фід дропшипінг',
    page: 'suppliers',
  },
  { label: 'Каталог', words: 'catalog каталог товари', page: 'catalog' },
  { label: 'Каса', words: 'pos каса касса продаж точка офлайн', page: 'pos' },
  { label: 'AI-картки товарів', words: 'ai listing ші картки товарів генерація фото опис постер', page: 'ailisting' },
  { label: 'Аналіз ринку', words: 'market ринок конкуренти аналіз', page: 'market' },
  { label: 'Покупці', words: 'customers клієнти покупці клиенты', page: 'customers' },
  {
    label: 'Дзвінки',
    words: 'calls дзвінки звонки binotel телефонія історія дзвінків запис',
    page: 'calls',
    needsPhone: true,
  },
  { label: 'Чати', words: 'chats чати повідомлення сообщения', page: 'chats' },
  { label: 'Задачі', words: 'tasks задачі задачи', page: 'tasks' },
  { label: 'Рахунки', words: 'invoices рахунки счета', page: 'invoices' },
  { label: 'Воронки', words: 'pipelines воронки', page: 'pipelines' },
  { label: 'Виробництво', words: 'production виробництво производство сировина рецепт mrp', page: 'production' },
  {
    label: 'Ads Hub — реклама товарів',
    words: 'ads hub реклама лендинг landing ads facebook instagram таргет utm викуп маржа',
    page: 'adshub',
  },
  {
    label: 'AI-асистент',
    words: 'ai асистент чат аналітика питання дані assistant',
    go: { event: 'kordyx:open-ai' },
  },
  {
    label: 'Путівник по функціях',
    words: 'путівник функції довідка допомога help guide фічі можливості',
    go: { event: 'kordyx:open-feature-guide' },
  },
  {
    label: 'Автоматизації',
    words: 'scenarios automation сценарії автоматизації правила автозадачі нагадування покупцю',
    page: 'automations',
  },
  { label: 'Налаштування', words: 'settings налаштування фоп настройки', go: { event: OPEN_SETTINGS } },
  { label: 'Адмін', words: 'admin адмін', page: 'admin' },
  {
    label: 'Підключити магазин чи майданчик',
    words: 'підключити фоп токен prom розетка kasta епіцентр olx woocommerce opencart magento horoshop хорошоп сайт',
    hint: 'Дія',
    go: { event: OPEN_SETTINGS, detail: { section: 'shops' } },
  },
  {
    label: 'Написати в підтримку',
    words: 'підтримка допомога support чат питання',
    hint: 'Дія',
    go: { event: 'kordyx:open-support' },
  },
]

export interface PaletteSources {
  mayOpen: (page: PageKey) => boolean
  hasPhone: boolean
  features: readonly FeatureEntry[]
  guideSectionOf: (entry: FeatureEntry) => string
}

const MOST_FEATURES = 8

/**
 * The order of the rows matters, because Enter takes the first unless another is selected. "12345"
 * matches no destination, so with no features given the order search moves up to first place.
 */
export function paletteRows(
  query: string,
  { mayOpen, hasPhone, features, guideSectionOf }: PaletteSources,
): PaletteRow[] {
  // Trimmed before the lengths are checked: " a " counts as one character and brings no features.
  const asked = query.trim()
  const matches = matcher(asked)
  const channels: MarketplaceKey[] = getChannels()

  const rows: PaletteRow[] = DESTINATIONS.filter(
    ({ label, words, page, marketplace, needsPhone }) =>
      (!page || mayOpen(page)) &&
      (!marketplace || channels.includes(marketplace)) &&
      (!needsPhone || hasPhone) &&
      matches(`${label} ${words}`),
  ).map(({ label, hint, page, marketplace, go }) => ({
    label,
    hint,
    isWayOut: page !== undefined || (go !== undefined && isWayOut(go)),
    // The marketplace is set before its page is opened. For a destination without a `go` the last
    // step does nothing.
    run: (shell) => {
      if (marketplace) shell.setMarketplace(marketplace)
      if (page) shell.openPage(page)
      follow(go, shell)
    },
  }))

  if (asked.length >= 2) {
    // Only a target naming a page that the user may not open rules a feature out; one with an
    // event, or with no target at all, needs just to match.
    const found = features.filter(
      ({ title, cat, desc, go }) => !(go && 'page' in go && !mayOpen(go.page)) && matches(`${title} ${cat} ${desc}`),
    )
    // Features matched by their title go before those that need the category or description to
    // match, and within both parts the table's order is kept. With 3 by title and 7 by text, the
    // limit of 8 leaves all 3 and the first 5 of the others.
    const [byTitle, byText] = [found.filter((one) => matches(one.title)), found.filter((one) => !matches(one.title))]
    // Numbered after the cut, so index 0, which carries the heading, is the first feature really
    // shown.
    for (const [index, entry] of [...byTitle, ...byText].slice(0, MOST_FEATURES).entries())
      rows.push({
        label: entry.title,
        hint: guideSectionOf(entry),
        heading: index === 0 ? 'Функції з Путівника' : undefined,
        isWayOut: Boolean(entry.go && isWayOut(entry.go)),
        // A feature without a target makes `follow` return false, and the guide is opened instead,
        // searching for the feature's title. Such a row is no way out, so the layers beneath stay
        // open.
        run: (go) => follow(entry.go, go) || sendEvent('open-feature-guide', { q: entry.title }),
      })
  }

  // Offered for any text that is long enough, not just for numbers, and without looking whether
  // such an order exists. It comes last, so that pages and features go before it.
  if (asked.length >= 3 && mayOpen('orders'))
    rows.push({
      label: `Шукати в замовленнях: «${asked}»`,
      hint: 'Номер, ТТН, телефон',
      isWayOut: true,
      // `showAll` is passed on and not called here, which leaves its moment to `handOff`. It
      // widens the marketplace to all of them, so the search is not held to the one that was
      // chosen before.
      run: ({ setPage, setMarketplace }) => {
        const showAll = () => {
          setMarketplace('all')
          setPage('orders')
        }
        handOff('open-order', { q: asked }, showAll)
      },
    })
  return rows
}

/**
 * Tells whether there was a target, not whether running it succeeded; the feature rows use the
 * answer to choose between the target and the guide.
 */
function follow(target: FeatureTarget | null | undefined, going: Going): boolean {
  if (target) runFeatureTarget(target, going)
  return Boolean(target)
}
