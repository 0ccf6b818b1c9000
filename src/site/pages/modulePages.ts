/*
 * Builds a page for each module and each audience segment from the marketing tables. `modulePage`
 * joins a module's bullets with the guide's detailed entries and links to the other modules;
 * `audiencePage` sets the problem beside the solution and leads on to the modules needed first.
 * Both end their questions with `COMMON_FAQ`, and both lists are computed at load and sorted by
 * path.
 */
import { LANDING_FAQ } from '../content/landing'
import {
  type FaqPair,
  MARKETING_MODULES,
  type MarketingModule,
  moduleHref,
  modulesOf,
  moduleTabLabel,
} from '../content/modules'
import { MARKETING_SEGMENTS, type MarketingSegment, segmentHref } from '../content/segments'
import type { Card } from '../prose/blocks'
import { featureBlocks } from './featureBlocks'
import { byPath, type SitePage } from './sitePage'

/**
 * Changed by hand: both kinds of page show this date, whatever table their text comes from.
 */
export const TABLES_UPDATED = '2026-11-17'

/**
 * Keys are module slugs, and values are the beginnings of titles that `findFeature` looks up,
 * shown in this order. The first title that starts so wins, so a beginning must be long enough to
 * tell similar entries apart: "Історія покупця: скільки" goes past the colon for this.
 */
export const MODULE_FEATURES: Record<string, readonly string[]> = {
  zamovlennya: ['Усі замовлення разом', 'Змінити статус одного', 'Канбан замовлень', 'Збережені види фільтрів'],
  vidpravka: [
    'ТТН Нової Пошти одним',
    'Масове створення ТТН',
    'ТТН Укрпошти',
    'ТТН ROZETKA Delivery',
    'Друк кількох ТТН',
  ],
  sklad: ['Один залишок на всі', 'Зведення артикулів', 'Правильна собівартість', 'Скануй штрих-код', 'Комплекти'],
  groshi: ['Виставити рахунок клієнту', 'Оплата на рахунок сама', 'Наложка NovaPay', 'Видати чек по замовленню'],
  chaty: ['Всі листування в одному', 'AI підказує, що відповісти', 'Шаблони відповідей', 'Особистий Telegram'],
  pokuptsi: ['База покупців', 'Єдина історія покупця', 'Історія покупця: скільки', 'Розсилка SMS'],
  avtomatyzatsiyi: ['Готові автоматизації', 'Правила «якщо', 'Самі приймати нові', 'Журнал автоматизацій'],
  analityka: [
    'Головна сторінка з цифрами',
    'Які товари продаються',
    'Стежити за конкурентами',
    'Аналіз конкурентів і ніші',
  ],
  finansy: ['Прибуток з усіма утриманнями', 'Фінанси: витрати й прибуток', 'Єдиний податок', 'Вигрузка для бухгалтера'],
  'kartky-shi': ['Картка з 1–3 фото', 'AI пише опис', 'AI робить красиве фото', 'Опублікувати в Prom'],
  kasa: ['Каса для продажу в точці', 'Підключити видачу чеків', 'Товарний чек для покупця'],
  vyrobnytstvo: [
    'Облік виробництва',
    'Закупівлі сировини',
    'Документи: рахунок, накладна',
    'Витрати й собівартість по',
  ],
}

/**
 * The first two landing questions, turned from objects into pairs. Reordering the landing list
 * therefore changes the questions on module, audience and help index pages.
 */
export const COMMON_FAQ = LANDING_FAQ.slice(0, 2).map(({ q, a }): FaqPair => [q, a])

/**
 * The closing slash is added here because `modulePage` builds its `path` the same way; the card
 * has to lead to that exact address.
 */
const moduleCard = (one: MarketingModule): Card => [moduleTabLabel(one), one.lead, `${moduleHref(one.slug)}/`]
/**
 * Goes after the module cards on every module page, so these addresses are written out with their
 * closing slash.
 */
const ELSEWHERE: readonly Card[] = [
  ['Інтеграції', 'Майданчики, перевізники, банки, каси й месенджери.', '/integrations/'],
  ['CRM для Prom', 'Що отримує продавець Prom.', '/crm-dlya-prom/'],
  ['CRM для Rozetka', 'Що отримує продавець Rozetka.', '/crm-dlya-rozetka/'],
]

/**
 * The module's own questions come before the common ones. A slug without a row in
 * `MODULE_FEATURES` gets an empty list, which leaves the detailed heading with nothing under it.
 * The page leaves itself out of the cards by identity, so it must be given the very object from
 * `MARKETING_MODULES`.
 */
function modulePage(module: MarketingModule): SitePage {
  const { slug, title, lead, bullets, faq = [] } = module
  return {
    path: `${moduleHref(slug)}/`,
    key: `gen-mod-${slug}`,
    name: moduleTabLabel(module),
    title: `${title} — Kordyx`,
    heading: title,
    description: lead,
    lead,
    updated: TABLES_UPDATED,
    faq: [...faq, ...COMMON_FAQ],
    blocks: [
      { kind: 'h2', text: `Що вміє розділ «${moduleTabLabel(module)}»` },
      { kind: 'cards', cards: bullets.map((bullet) => [bullet, '']) },
      { kind: 'h2', text: 'Докладно' },
      ...featureBlocks(MODULE_FEATURES[slug] ?? [], 'h3'),
      { kind: 'h2', text: 'Інші можливості Kordyx' },
      { kind: 'cards', cards: [...MARKETING_MODULES.filter((one) => one !== module).map(moduleCard), ...ELSEWHERE] },
    ],
  }
}

/**
 * The pair block has one row for the present state and one for Kordyx, where each solution becomes
 * a cell of its own after the label.
 */
function audiencePage({ slug, title, short, pain, solution, modules }: MarketingSegment): SitePage {
  // At most three modules, and each gives at most its first question, so a page has no more than
  // three questions before the common ones.
  const first = modulesOf(modules).slice(0, 3)
  const others = MARKETING_SEGMENTS.filter((one) => one.slug !== slug)
  // Joins the short text and the first solution as two sentences: "A" and "B" give "A. B.".
  // Neither should bring its own full stop, and `solution` needs at least one entry.
  const lead = `${short}. ${solution[0]}.`
  return {
    path: `${segmentHref(slug)}/`,
    key: `gen-seg-${slug}`,
    name: title,
    title: `Kordyx: ${title} — ${short}`,
    heading: `Kordyx: ${title}`,
    description: lead,
    lead,
    updated: TABLES_UPDATED,
    faq: [...first.flatMap(({ faq = [] }) => faq.slice(0, 1)), ...COMMON_FAQ],
    blocks: [
      {
        kind: 'pair',
        rows: [
          ['Як зараз', pain],
          ['З Kordyx', ...solution],
        ],
      },
      { kind: 'h2', text: 'Розділи, які знадобляться першими' },
      { kind: 'cards', cards: first.map(moduleCard) },
      { kind: 'h2', text: 'Kordyx для інших' },
      { kind: 'cards', cards: others.map((one) => [one.title, one.short, `${segmentHref(one.slug)}/`]) },
    ],
  }
}

/**
 * `map` returns a new array, so sorting here doesn't disturb `MARKETING_MODULES`, whose order the
 * cards on the pages follow.
 */
export const MODULE_PAGES = MARKETING_MODULES.map(modulePage).sort(byPath)
export const AUDIENCE_PAGES = MARKETING_SEGMENTS.map(audiencePage).sort(byPath)
