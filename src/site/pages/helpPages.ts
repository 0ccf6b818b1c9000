/*
 * Builds the help section: guides for connecting services, articles on daily tasks and the index
 * that lists both. Guides come from `CONNECTIONS` and the integration table, articles from
 * `HELP_TOPICS` and the guide's features, and both pass through `helpPage` for the fields they
 * share. All of it is computed once, when the module loads.
 */
import { CASH_REGISTER_STEPS } from '../content/cashRegisterSteps'
import { findIntegration } from '../content/integrations'
import type { Block } from '../prose/blocks'
import { featureBlocks } from './featureBlocks'
import { COMMON_FAQ } from './modulePages'
import { byPath, type SitePage } from './sitePage'

/**
 * Shared by the topics and the index; the connection guides set a date of their own.
 */
const UPDATED = '2026-11-16'

/** Slug, heading, then the guide's entries that answer it. */
export const HELP_TOPICS: readonly (readonly [string, string, ...string[]])[] = [
  ['chek-peredoplaty-i-pislyaplaty', 'Чек передоплати і післяплати', 'Чек передоплати', 'Підключити видачу чеків'],
  [
    'kilka-fop-v-odnomu-akaunti',
    'Кілька ФОПів в одному акаунті',
    'Декілька ФОПів',
    'ТТН і чек від іншого',
    'Правила вибору ФОПа',
  ],
  [
    'yak-avtomatychno-vydavaty-cheky',
    'Як автоматично видавати чеки',
    'Чеки: куди передаються',
    'Чек одразу',
    'Авточек',
  ],
  [
    'yak-dodaty-spivrobitnyka',
    'Як додати співробітника',
    'Додати співробітника',
    'Ролі співробітників',
    'Які ФОПи бачить',
  ],
  ['yak-drukuvaty-nakladni', 'Як друкувати накладні', 'Друк кількох ТТН', 'Надрукувати всі ТТН'],
  ['yak-importuvaty-tovary', 'Як імпортувати товари', 'Підтягнути товари', 'Імпорт своїх товарів', 'Перенос з 1С'],
  [
    'yak-nadislaty-ttn-pokuptsyu',
    'Як надіслати ТТН покупцю',
    'SMS покупцю',
    'Написати покупцю у Viber',
    'Готові автоматизації',
  ],
  [
    'yak-nalashtuvaty-stsenarii',
    'Як налаштувати сценарії',
    'Готові автоматизації',
    'Правила «якщо',
    'Журнал автоматизацій',
  ],
  ['yak-pereity-z-keycrm', 'Як перейти з KeyCRM', 'Підключити майданчики', 'Імпорт своїх товарів', 'Режим залишків'],
  [
    'yak-pidklyuchyty-dva-magazyny-prom',
    'Як підключити два магазини Prom',
    'Коли зʼявляться товари',
    'Декілька ФОПів',
    'Один товар під різними',
  ],
  [
    'yak-pidklyuchyty-telegram-spovishchennya',
    'Як підключити сповіщення в Telegram',
    'Сповіщення в Telegram одним',
    'Мої відстеження',
  ],
  [
    'yak-pobachyty-shcho-zamovlennya-oplacheno',
    'Як побачити, що замовлення оплачено',
    'Оплата на рахунок сама',
    'Наложка NovaPay',
  ],
  ['yak-podovzhyty-znyzhky-prom', 'Як подовжити знижки Prom', 'Продовжити знижки Prom', 'Прибуток одразу при зміні'],
  [
    'yak-pratsyuvaty-z-vidmovamy-i-povernennyamy',
    'Як працювати з відмовами й поверненнями',
    'Покупець повертає товар',
    'Скасоване після відправки',
    'Повернення на склад',
  ],
  [
    'yak-pryvyazaty-tovary-riznyi-artykul',
    'Як привʼязати товари з різними артикулами',
    'Один товар під різними',
    'Зведення артикулів',
  ],
  [
    'yak-rakhuyetsya-prybutok',
    'Як рахується прибуток',
    'Прибуток рахується однаково',
    'Простий прибуток',
    'Прибуток з усіма',
  ],
  [
    'yak-stvoryty-ai-kartku-tovaru',
    'Як створити AI-картку товару',
    'Картка з 1–3 фото',
    'Перевірка картки',
    'Опублікувати в Prom',
  ],
  [
    'yak-stvoryty-ttn-z-zamovlennya',
    'Як створити ТТН із замовлення',
    'Налаштувати Нову Пошту',
    'ТТН Нової Пошти одним',
    'Масове створення ТТН',
  ],
  ['yak-stvoryty-zamovlennya-vruchnu', 'Як створити замовлення вручну', 'Продавай не тільки', 'Каса для продажу'],
  [
    'yak-uvimknuty-spilnyi-sklad',
    'Як увімкнути спільний склад',
    'Режим залишків',
    'Один залишок на всі',
    'Перевірити синхронізацію',
  ],
  [
    'yak-vidpovidaty-pokuptsyam-v-chatakh',
    'Як відповідати покупцям у чатах',
    'Всі листування',
    'Шаблони відповідей',
    'AI підказує',
  ],
  [
    'yak-vkazaty-sobivartist',
    'Як вказати собівартість',
    'Собівартість без кількості',
    'Собівартість для товару',
    'Правильна собівартість',
  ],
  [
    'yak-vystavyty-rakhunok-na-oplatu',
    'Як виставити рахунок на оплату',
    'Виставити рахунок клієнту',
    'Рахунок для юрособи із',
  ],
  [
    'yak-zminyuvaty-status-zamovlennya',
    'Як змінювати статус замовлення',
    'Змінити статус одного',
    'Власні внутрішні статуси',
  ],
  [
    'yak-zrobyty-spysok-dlya-komirnyka',
    'Як зробити список для комірника',
    'Список для комірника',
    'Посилання для комірника',
  ],
]

/** The end of the slug, the name as the heading has it, the integration. */
const CONNECTIONS = [
  ['checkbox', 'Checkbox', 'checkbox'],
  ['epitsentr', 'Епіцентр', 'epicentr'],
  ['kasta', 'Kasta', 'kasta'],
  ['monobank', 'Monobank', 'monobank'],
  ['novapay', 'NovaPay', 'novapay'],
  ['novu-poshtu', 'Нову Пошту', 'nova-poshta'],
  ['prom', 'Prom', 'prom'],
  ['rozetka', 'Rozetka', 'rozetka'],
  ['ukrposhtu', 'Укрпошту', 'ukrposhta'],
  ['vchasno-kasu', 'Вчасно.Касу', 'vchasno-kasa'],
] as const

/**
 * The heading serves as the page's name too, and the lead as its description. The empty `faq` is a
 * default that callers replace by spreading this result and then naming the field.
 */
const helpPage = (slug: string, heading: string, lead: string, blocks: Block[]): SitePage => ({
  path: `/dopomoga/${slug}/`,
  parent: ['Довідка', '/dopomoga/'],
  name: heading,
  title: `${heading} — довідка Kordyx`,
  heading,
  description: lead,
  lead,
  updated: UPDATED,
  blocks,
  faq: [],
})

/** The application has a guide of its own to this one. */
const GUIDE_STEPS: Record<string, string[]> = {
  'vchasno-kasa': CASH_REGISTER_STEPS.map(({ heading, text }) => `**${heading}.** ${text}`),
}

/**
 * The three words differ because of grammar: "novu-poshtu" ends the path
 * `/dopomoga/yak-pidklyuchyty-novu-poshtu/`, "Нову Пошту" ends the heading, and "nova-poshta"
 * finds the integration and its page.
 */
function connectionGuide([ending, name, slug]: (typeof CONNECTIONS)[number]): SitePage {
  // An integration's own steps win; `GUIDE_STEPS` is used only where `how` is undefined, and an
  // empty list would not count as that.
  const { how = GUIDE_STEPS[slug], what, note, faq = [] } = findIntegration(slug) ?? {}
  // Without steps from either source the heading is left out too, and the guide starts with what
  // will work or with the link to the integration's page.
  const blocks: Block[] = how
    ? [
        { kind: 'h2', text: 'Кроки' },
        { kind: 'steps', items: how },
      ]
    : []
  if (what) blocks.push({ kind: 'h2', text: 'Що запрацює' }, { kind: 'list', items: what })
  blocks.push({ kind: 'paragraph', text: `Докладніше — на [сторінці інтеграції](/integrations/${slug}/).` })
  // The note gets its full stop here, so in the table it should end without one. It opens both the
  // lead and the description.
  const lead = `${note}. Підключається в налаштуваннях ФОПа.`
  // The spread has to come first: `helpPage` sets `updated` and `faq` as well, and would otherwise
  // overwrite the guide's values.
  return {
    ...helpPage(`yak-pidklyuchyty-${ending}`, `Як підключити ${name}`, lead, blocks),
    updated: '2026-11-12',
    faq,
  }
}

/**
 * Kept apart from `topics`, because the index shows the two groups under separate headings.
 */
const guides = CONNECTIONS.map(connectionGuide)
/**
 * The rest element collects however many beginnings a topic has. Each one found becomes a
 * second-level heading, right under the page's title.
 */
const topics = HELP_TOPICS.map(([slug, heading, ...features]) =>
  helpPage(slug, heading, `${heading}: що для цього є в Kordyx і де це знайти.`, featureBlocks(features, 'h2')),
)
/**
 * The middle text is empty, so these cards carry only a name and an address.
 */
const cardsOf = (pages: SitePage[]): Block => ({
  kind: 'cards',
  cards: pages.map(({ name, path }) => [name, '', path]),
})

/**
 * Sorting works on the new array made by the spread, so `guides` and `topics` keep their tables'
 * order for the index cards.
 */
export const HELP_ARTICLES = [...guides, ...topics].sort(byPath)
/**
 * The empty slug would give the path `/dopomoga//` and a parent link to the page itself, so both
 * are overridden after the spread. The title is replaced as well, since the pattern would say
 * "Довідка" twice.
 */
export const HELP_INDEX: SitePage = {
  ...helpPage('', 'Довідка', 'Короткі інструкції: як підключити сервіси й виконувати щоденні справи в Kordyx.', [
    { kind: 'h2', text: 'Підключення' },
    cardsOf(guides),
    { kind: 'h2', text: 'Щоденна робота' },
    cardsOf(topics),
  ]),
  path: '/dopomoga/',
  parent: undefined,
  title: 'Довідка Kordyx',
  faq: COMMON_FAQ,
}
