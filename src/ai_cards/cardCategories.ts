/**
 * Sorts products into categories by the words in their names and says which photos suit each
 * category. The list below is the source of the CardCategory type, which the pattern table and the
 * photo sets are both typed by. A name is tried against the patterns from top to bottom, so their
 * order decides where a product with several fitting words lands. 'all' has no pattern: it is the
 * answer when nothing fits.
 */
export const CARD_CATEGORIES = [
  ['all', 'Усі'],
  ['tech', 'Техніка'],
  ['clothes', 'Одяг'],
  ['beauty', 'Краса'],
  ['home', 'Дім'],
  ['kids', 'Дитяче'],
  ['food', 'Їжа'],
  ['sport', 'Спорт'],
  ['tools', 'Інструменти'],
] as const
/**
 * A new row above makes the compiler demand a photo set for it, but not a pattern: without one,
 * detectCardCategory can't return the new category.
 */
export type CardCategory = (typeof CARD_CATEGORIES)[number][0]

/**
 * `\b` knows only Latin letters, so a word's start is spelled out as the start of the name or a
 * character that is no Cyrillic letter. The end is left open: 'дрил' fits "дриль", while 'мед'
 * does not fit "комедія". Stems go in unescaped, so they may hold `|` or a lookahead such as
 * `крем(?!ов)`.
 */
const startingWord = (...stems: string[]) => new RegExp(`(?:^|[^а-яіїєґё])(?:${stems.join('|')})`, 'i')

/** The first that fits wins: a child's bicycle is for kids, not for sport. */
const CATEGORY_PATTERNS: readonly [CardCategory, RegExp][] = [
  [
    'tools',
    startingWord(
      'шуруповерт|шуруповёрт|дрил|дрел|перфоратор|болгарк|інструмент|инструмент|автомоб',
      'автотов|шини|шина|домкрат|шлагбаум|моторн|лобзик|викрутк|гайков',
    ),
  ],
  [
    'clothes',
    startingWord(
      'сукн|плать|платт|сороч|рубашк|футболк|куртк|пальт|джинс',
      'штан|брюк|светр|свитер|худі|худи|кофт|спідниц|юбк',
      'взутт|обув|кросівк|кроссовк|черевик|ботин|туфл|сумк|костюм',
      'нижня білизн|жіноча білизн|чоловіча білизн|нижнее белье|шкарпет|носк|шапк',
    ),
  ],
  [
    'beauty',
    startingWord(
      'крем(?!ов)|сироватк|сыворотк|шампун|бальзам|маск[аи] для|парфум|духи|туш ',
      'помад|косметик|догляд|уход|гель для|лосьйон|лосьон|мило|мыло',
      'олія для|масло для|тонік|тоник',
    ),
  ],
  ['kids', startingWord('дитяч|детск|іграшк|игрушк|конструктор|ляльк|кукл|пазл|для дітей', 'для детей|немовл|младен')],
  [
    'food',
    startingWord(
      'мед|мёд|чай|кава|кави|кофе|шоколад|цукерк|конфет',
      'спеції|специи|оливкова олія|соняшникова олія|кокосова олія|вітамін|витамин|протеїн|протеин',
      'горіх|орех|крупа',
    ),
  ],
  [
    'sport',
    startingWord(
      'туристич|рюкзак|намет|палатк|спорт|гантел|тренаж|велосипед|для йоги',
      'газовий балон|балон газ|спальник|термос',
    ),
  ],
  [
    'home',
    startingWord(
      'кухон|кухн|посуд|сковород|каструл|кастрюл|кошик|корзин|стелаж',
      'стеллаж|полиц|ковдр|одеял|подушк|рушник|полотенц|світильник|светильник',
      'лампа|біотуалет|биотуалет|меблі|мебель|штор|килим|ковер|постільн',
      'постельн|комплект постіль|матрац',
    ),
  ],
  [
    'tech',
    startingWord(
      'навушник|наушник|гарнітур|гарнитур|геймпад|смартфон|телефон|ноутбук|павербанк',
      'повербанк|камер|монітор|монитор|відеоняня|видеоняня|зарядн|планшет|годинник',
      'часы|колонк|мікрофон|микрофон|пилосос|пылесос|холодильник|пральн|стиральн',
      "телевізор|телевизор|електрич|электрич|клавіатур|клавиатур|мишк|мышк|комп'ютерн",
      'компьютерн|ігров|игров|роутер|маршрутизатор|флешк|ssd|відеокарт|видеокарт',
      'процесор|процессор|смарт-годинник|смарт-часы|принтер|проектор|вебкамер|веб-камер',
    ),
  ],
]

/**
 * "Сумка для ноутбука" gives 'clothes', since 'сумк' is tried before the 'ноутбук' of 'tech'. A
 * null or empty name fits no pattern and gives 'all'.
 */
export const detectCardCategory = (name: string | null | undefined): CardCategory =>
  CATEGORY_PATTERNS.find(([, pattern]) => pattern.test(name ?? ''))?.[0] ?? 'all'

/** In the order in which the photos are shown and made. */
export const CATEGORY_PHOTO_SETS = {
  all: ['main', 'benefits', 'size', 'close', 'set', 'use'],
  tech: ['main', 'benefits', 'size', 'close', 'set', 'use'],
  clothes: ['model', 'main', 'close', 'flat', 'benefits', 'use'],
  beauty: ['main', 'size', 'close', 'benefits', 'flat', 'use'],
  home: ['main', 'use', 'size', 'close', 'set', 'benefits'],
  kids: ['main', 'set', 'benefits', 'size', 'close', 'use'],
  food: ['main', 'close', 'benefits', 'size', 'set', 'use'],
  sport: ['main', 'use', 'size', 'close', 'benefits', 'set'],
  tools: ['main', 'use', 'benefits', 'set', 'close', 'size'],
} as const satisfies Record<CardCategory, readonly string[]>
