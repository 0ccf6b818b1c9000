/*
 * Holds the sample data from which the operator's seed builds a populated desk: sellers, messenger
 * guests, reply templates and the pasts of the README accounts. Nothing here runs by itself; the
 * seed turns the entries into records and counts their times in days back from its own run, so the
 * dates move with the clock. The order of sellers and guests matters, because their ids are given
 * by position.
 */
import type { AssistantTalkFacts } from '../assistant/assistantFacts'

/**
 * The optional fields decide which records a seller gets. Without a shop there is no trade at all,
 * so orders, viber and hasDeadKey would have no effect.
 */
export interface SampleSeller {
  /**
   * The part of the e-mail before the @. The seed finds the first seller again by it to add a
   * referral payout, so a renamed login has to be changed there too.
   */
  login: string
  name: string
  /**
   * Written with a leading plus, which the seed cuts off for the Viber gateway's address. An empty
   * string makes the account internal.
   */
  phone: string
  /** Days since the sign-up, and since the last visit. */
  age: number
  /**
   * Fractions are parts of a day: 0.1 is 2.4 hours ago. A seller with orders needs an age above
   * away + 3, since the newest order is placed three days before the last visit.
   */
  away: number
  shop?: string
  orders?: number
  /** Pictures that the AI has made in the last month. */
  pictures?: number
  source?: [utm_source: string, utm_campaign?: string]
  isOnPhone?: boolean
  hasDeadKey?: boolean
  /**
   * Both values leave a gateway record; a pending one also has a key and an activation state,
   * while one that was left has neither.
   */
  viber?: 'pending' | 'left'
  note?: string
  talk?: [question: string, answer: string, status: AssistantTalkFacts['status'], tools?: string]
  /** The client and support in turn. */
  support?: string[]
  tags?: string[]
}

/**
 * Position gives the id, and the first entry also receives the referral records. New sellers are
 * best added at the end, so that the others keep their ids.
 */
export const SAMPLE_SELLERS: SampleSeller[] = [
  {
    login: 'marta.koval',
    name: 'Марта Коваль',
    phone: '+380675520184',
    age: 140,
    away: 0.1,
    shop: 'ФОП Коваль М. А.',
    orders: 46,
    pictures: 70,
    source: ['instagram', 'autumn'],
    isOnPhone: true,
    viber: 'pending',
    note: 'Просила рахунок на ФОП раз на квартал',
    talk: [
      'Що найкраще продавалось цього місяця?',
      'Найбільше виручки принесли постіль і свічки. Повний список — в «Огляді».',
      'ok',
      'sales_kpi,top_products',
    ],
    support: [
      'Добрий день! Коли запрацює наш новий номер?',
      'Марто, добрий день! Заявку передали партнеру, зазвичай це до двох робочих днів.',
      'Дякую! Ми переїжджаємо у пʼятницю, встигнете?',
    ],
    tags: ['VIP', 'viber'],
  },
  {
    login: 'taras.hrytsenko',
    name: 'Тарас Гриценко',
    phone: '+380503318842',
    age: 95,
    away: 0.9,
    shop: 'ФОП Гриценко Т. В.',
    orders: 28,
    pictures: 18,
    source: ['google'],
    hasDeadKey: true,
    talk: [
      'Покличте людину, у мене зникли замовлення',
      'Передаю ваше питання команді — відповідь прийде в чат підтримки.',
      'escalate',
    ],
    support: ['Третій день тиша, таке враження, що все зависло'],
    tags: ['терміново'],
  },
  {
    login: 'oksana.dudnyk',
    name: 'Оксана Дудник',
    phone: '+380937704415',
    age: 60,
    away: 19,
    shop: 'ФОП Дудник О. П.',
    orders: 14,
    viber: 'left',
    note: 'Пауза до весни',
  },
  {
    login: 'yurii.panchenko',
    name: 'Юрій Панченко',
    phone: '+380661297730',
    age: 24,
    away: 1.1,
    shop: 'ФОП Панченко Ю. С.',
    orders: 17,
    pictures: 6,
    source: ['tiktok', 'sellers'],
    isOnPhone: true,
    talk: [
      'Що мені терміново докупити?',
      'Поки що всього вистачає щонайменше на два тижні.',
      'ok',
      'restock_candidates',
    ],
    support: ['Підкажіть, чи можна платити за рік наперед?', 'Юрію, так. Надішлемо рахунок сьогодні до вечора.'],
    tags: ['оплата'],
  },
  {
    login: 'alina.moroz',
    name: 'Аліна Мороз',
    phone: '+380974460921',
    age: 9,
    away: 5,
    shop: 'ФОП Мороз А. І.',
    source: ['meta', 'leads'],
  },
  {
    login: 'bohdan.zaiets',
    name: 'Богдан Заєць',
    phone: '+380631058876',
    age: 5,
    away: 4,
    source: ['threads'],
    isOnPhone: true,
    talk: ['Чи працюєте ви з Etsy?', 'Поки не знаю відповіді — пошукаю й повернусь.', 'fallback'],
  },
  {
    login: 'nadiia.sokil',
    name: 'Надія Сокіл',
    phone: '+380508812093',
    age: 3,
    away: 2,
    source: ['instagram', 'autumn'],
  },
  {
    login: 'roman.kravets',
    name: 'Роман Кравець',
    phone: '+380682249051',
    age: 12,
    away: 0.2,
    shop: 'ФОП Кравець Р. Л.',
    orders: 6,
  },
  {
    login: 'liliia.vovk',
    name: 'Лілія Вовк',
    phone: '+380956630417',
    age: 0.08,
    away: 0.05,
    source: ['meta', 'leads'],
    isOnPhone: true,
  },
  { login: 'denys.yarema', name: 'Денис Ярема', phone: '+380739904268', age: 210, away: 44, shop: 'ФОП Ярема Д. О.' },
  { login: 'qa.team', name: 'Тестовий стенд', phone: '', age: 300, away: 3, note: 'Наш акаунт для перевірок' },
]

/**
 * The keys are looked up in DEMO_ACCOUNTS through a cast, so the compiler does not catch a
 * misspelt one.
 */
export const README_PASTS = {
  owner: { age: 410, away: 0.2 },
  manager: { age: 380, away: 0.3 },
  packer: { age: 150, away: 0.4, isOnPhone: true },
  operator: { age: 620, away: 1 },
  demo: { age: 160, away: 0.6 },
  twofactor: { age: 120, away: 6 },
  blocked: { age: 240, away: 2 },
  mode: { age: 45, away: 1.2 },
}

/**
 * Guests take the first sample ids. With two of them, the first seller gets SAMPLE_IDS.first + 2,
 * and one more guest would shift all sellers by one.
 */
export const SAMPLE_GUESTS = [
  { name: 'Вікторія', handle: '@vika_decor', text: 'Вітаю! Загубила доступ до пошти, допоможете?' },
  { name: 'Сергій', handle: '@serhii_tools', text: 'Добрий вечір, у вас є знижка для ветеранів?' },
]

/**
 * Stored only while the desk has no templates, so an edit here does not reach a desk that already
 * has some.
 */
export const SAMPLE_TEMPLATES = [
  {
    label: 'Уже перевіряємо',
    text: '{ІМʼЯ}, добрий день! Уже перевіряємо й повернемось із відповіддю протягом години.',
  },
  {
    label: 'Потрібен знімок екрана',
    text: '{ІМʼЯ}, надішліть, будь ласка, знімок екрана — так ми швидше знайдемо причину.',
  },
  { label: 'Виправлено', text: 'Ми все виправили. Оновіть сторінку й напишіть, якщо щось піде не так.' },
]
