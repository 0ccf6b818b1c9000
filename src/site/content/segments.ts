/**
 * Describes the kinds of seller the site addresses, as plain data, and finds a segment or builds
 * its address by slug. A segment runs from the seller's pain through the solutions to the modules
 * that provide them.
 */
export interface MarketingSegment {
  /**
   * Has to be unique, since findSegment returns the first match, and made of URL-safe characters,
   * since segmentHref puts it into the path unescaped.
   */
  slug: string
  title: string
  /** Completes the title; no full stop. */
  short: string
  /**
   * One sentence with its full stop, unlike short and solution.
   */
  pain: string
  /** No full stops; the first closes the page's description. */
  solution: readonly string[]
  /**
   * Keys, not display text; segments may share them, as four of the five share sklad.
   */
  modules: readonly string[]
}

/**
 * findSegment hands out these very objects, not copies, so a caller that changed one would change
 * it for every later reader.
 */
export const MARKETING_SEGMENTS: readonly MarketingSegment[] = [
  {
    slug: 'prom-rozetka',
    title: 'Продавець Prom і Rozetka',
    short: 'Два кабінети в одному вікні',
    pain: 'Замовлення в двох кабінетах, накладні в третьому, а останню одиницю товару купують двічі.',
    solution: [
      'Замовлення обох майданчиків стоять в одному списку',
      'Накладна створюється з картки замовлення',
      'Залишок спільний і оновлюється сам',
      'Чати покупців зібрані в одну чергу',
    ],
    modules: ['zamovlennya', 'vidpravka', 'sklad', 'chaty'],
  },
  {
    slug: 'kilka-fop',
    title: 'Кілька ФОПів',
    short: 'Усі магазини під одним входом',
    pain: 'У кожного ФОПа свої кабінети, каса й рахунок, і загальну картину доводиться зводити в таблиці.',
    solution: [
      'Кожен ФОП має свої ключі, касу й реквізити в одному акаунті',
      'Замовлення видно разом або окремо за ФОПом',
      'Накладну й чек можна оформити від іншого ФОПа',
      'Виручка й прибуток рахуються для кожного і для всіх',
    ],
    modules: ['zamovlennya', 'groshi', 'analityka'],
  },
  {
    slug: 'vyrobnyk',
    title: 'Виробник',
    short: 'Від сировини до продажу',
    pain: 'Сировина записана в зошиті, а собівартість виробу відома лише приблизно.',
    solution: [
      'Рецепт рахує собівартість із матеріалів і роботи',
      'Випуск партії сам списує сировину',
      'Готові вироби одразу зʼявляються на складі',
      'Оптовим покупцям — рахунки й видаткові накладні',
    ],
    modules: ['vyrobnytstvo', 'sklad', 'groshi'],
  },
  {
    slug: 'dropshyping',
    title: 'Дропшипер',
    short: 'Прайс постачальника стає вашими картками',
    pain: 'Постачальник змінив ціну чи розпродав товар, а ви дізнаєтесь про це вже після замовлення.',
    solution: [
      'Ціни й наявність оновлюються з прайсу постачальника',
      'Ваша націнка додається автоматично',
      'ШІ робить із рядків прайсу повні картки',
      'Замовлення всіх майданчиків приходять в один список',
    ],
    modules: ['sklad', 'kartky-shi', 'zamovlennya'],
  },
  {
    slug: 'svij-sajt',
    title: 'Свій сайт',
    short: 'Сайт і маркетплейси з одним складом',
    pain: 'Сайт живе окремо від маркетплейсів, тож замовлення й залишки доводиться переносити руками.',
    solution: [
      'Замовлення із сайту стоять поруч із замовленнями майданчиків',
      'Працює з WooCommerce, OpenCart, Horoshop, Tilda й через API',
      'Один склад для сайту, майданчиків і шоуруму',
      'Продажі на місці проходять через Касу',
    ],
    modules: ['zamovlennya', 'sklad', 'kasa'],
  },
]

/**
 * An undefined or unknown slug gives undefined, so an optional value can be passed in as it is and
 * the caller decides what a miss shows.
 */
export const findSegment = (slug: string | undefined) => MARKETING_SEGMENTS.find((one) => one.slug === slug)
/**
 * The slug is not looked up: 'vyrobnyk' gives /dlya-kogo/vyrobnyk, and an unknown one gives an
 * address just as readily.
 */
export const segmentHref = (slug: string) => `/dlya-kogo/${slug}`
