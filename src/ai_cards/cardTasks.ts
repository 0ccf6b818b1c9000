/*
 * Holds the catalogue of pictures that can be made for a product: plain photos, tables and
 * posters, with the choices of shape and resolution. A row's `key` does double duty as its
 * identity, so the builder's state stores that text and firstState turns it back into a row
 * through taskOfKey. The helpers at the end take a row and a category, and tell whether the row is
 * offered there and which example picture goes with it. Both have to settle what the category
 * 'all' means, as no row lists it.
 */
import type { CardCategory } from './cardCategories'

/**
 * The same names stand in CATEGORY_PHOTO_SETS, where they are checked only as strings: a name
 * changed here has to be changed there by hand.
 */
type PhotoTask = 'main' | 'model' | 'use' | 'benefits' | 'size' | 'close' | 'set' | 'flat'

/** A kind of picture that the seller can ask for. */
export interface CardTask {
  /**
   * Set on the rows without a `group`. Those rows have no `ex`, so their example's name is built
   * from this; a row with neither would get a name ending in "undefined".
   */
  task?: PhotoTask
  /** None for a photo; a template is a table drawn in the browser. */
  group?: 'template' | 'poster'
  /**
   * Goes together with the group 'template'; the key of such a row is 'template:' and this name,
   * not a direction in words.
   */
  template?: 'grid' | 'specs'
  /** The direction for the image model, and the stored choice: changing it resets that choice. */
  key: string
  label: string
  desc: string
  /** Without them it is offered in every category. */
  cats?: readonly CardCategory[]
  /**
   * The poster rows set it, all to '4:5'. Photos and templates leave it out, so code that reads it
   * has to expect undefined.
   */
  aspect?: CardAspect
  /** The example's name, where it is the same in every category. */
  ex?: string
}

/**
 * Serves both as the type's source and as the check on stored choices: firstState keeps a stored
 * shape only if it is found here. Its fallback is a literal '1:1', so that entry has to stay, or a
 * restored card would hold a shape that is not in the list.
 */
export const CARD_ASPECTS = ['1:1', '4:5', '3:4', '9:16', '16:9'] as const
type CardAspect = (typeof CARD_ASPECTS)[number]
/**
 * firstState treats these the same way, with '2K' as its fallback: a stored '8K' would come back
 * as '2K'.
 */
export const CARD_RESOLUTIONS = ['1K', '2K', '4K'] as const

/**
 * The type demands at least one row, because firstState takes the first one when no stored key
 * fits. Putting another row on top therefore changes the default choice. Keys have to differ from
 * each other, since a lookup stops at the first match.
 */
export const CARD_TASKS: readonly [CardTask, ...CardTask[]] = [
  {
    task: 'main',
    key: 'Hero packshot on pure white background',
    label: 'Головне фото',
    desc: 'Чисте фото на білому, без тексту. Перше фото для Prom і Розетки.',
  },
  {
    task: 'model',
    key: 'On-model shot: the garment worn by an adult model, full body, natural standing pose, plain light studio backdrop, fit, length and fabric drape clearly visible, modest non-erotic pose, no text, no prices.',
    label: 'На моделі',
    desc: 'Одяг на людині: видно посадку й довжину. Для одягу на Розетці модель бажана.',
    cats: ['clothes'],
  },
  {
    task: 'use',
    key: 'Lifestyle scene: the product in real use by a typical buyer in the most natural setting for this exact product type, so the buyer can picture using it; realistic scale, the product is the clear focus, if a child appears show only hands, no face, no text, no prices.',
    label: 'У використанні',
    desc: 'Товар у справі там, де ним реально користуються. Сцену ШІ підбирає під товар.',
  },
  {
    task: 'benefits',
    key: 'Infographic with benefit callouts',
    label: 'Переваги',
    desc: 'Товар і підписи з характеристик. Лише те, що є в описі товару.',
  },
  {
    task: 'size',
    key: 'Scale reference shot: show the true size of the product. A compact product is held naturally in a realistic adult hand; a larger product stands next to a familiar everyday object or a person. Use dimensions from the product data if present, never invent them. Correct finger anatomy, no prices.',
    label: 'Розмір',
    desc: 'Товар у руці або поруч зі звичною річчю, щоб одразу було видно розмір.',
  },
  {
    task: 'close',
    key: 'Macro detail close-up',
    label: 'Зблизька',
    desc: 'Матеріал, шов, текстура чи важлива деталь великим планом.',
  },
  {
    task: 'set',
    key: 'What is in the box: everything included with the product neatly laid out on a light background from above, evenly spaced, short Ukrainian labels with quantities, only items stated in the product data; if the contents are not stated, show only the product itself with no labels and no invented accessories, no prices.',
    label: 'Що в комплекті',
    desc: 'Усе, що отримає покупець, акуратно розкладено. Лише те, що є в описі.',
    cats: ['tech', 'home', 'kids', 'food', 'sport', 'tools'],
  },
  {
    task: 'flat',
    key: 'Top-down flat lay: precise overhead composition with the product as the anchor and a few small unbranded props that clearly are not part of the product, clean spacing, natural contact shadows, calm surface, no text, no prices.',
    label: 'Розкладка зверху',
    desc: 'Вигляд зверху разом із кількома предметами, що пасують до товару.',
    cats: ['clothes', 'beauty'],
  },
  {
    group: 'template',
    template: 'grid',
    key: 'template:grid',
    label: 'Таблиця розмірів',
    desc: 'Таблиця з ваших цифр, без ШІ й безкоштовно. Для одягу на Розетці таблиця розмірів обовʼязкова.',
    cats: ['clothes'],
    ex: 't-grid',
  },
  {
    group: 'template',
    template: 'specs',
    key: 'template:specs',
    label: 'Характеристики',
    desc: 'Таблиця характеристик із вашого опису, без ШІ й безкоштовно. Текст можна виправити.',
    ex: 't-specs',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'WB Poster Style',
    label: 'Яскравий постер',
    desc: 'Великий заголовок, товар і вигоди.',
    ex: 's-poster',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Ad poster, Minimal style: soft light warm-grey seamless studio backdrop with gentle gradient and matte floor, product placed lower center with soft contact shadow; small uppercase kicker and bold dark headline at the top, 3 short benefit lines, lots of empty space, Apple-like premium, no price',
    label: 'Мінімал',
    desc: 'Світлий студійний фон, тонкий заголовок і 3 переваги.',
    ex: 's-p-minimal',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Ad poster, Advertising style: dark charcoal studio backdrop, warm directional light from upper left, light smoke haze; big white bold headline at top, orange (#FF8A00) accent benefit chips, cinematic premium product ad, no price',
    label: 'Контрастний',
    desc: 'Темний фон із теплим світлом, великий заголовок і помаранчеві плашки.',
    ex: 's-p-adcreative',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Ad poster, Dark tech style: pure black studio, single soft spotlight cone onto glossy floor, faint cool blue haze; white headline, electric blue (#4DA3FF) accents, thin-line spec callouts pointing to product features, no price',
    label: 'Темний техно',
    desc: 'Чорна студія з прожектором і виносками до деталей.',
    cats: ['tech', 'tools'],
    ex: 's-p-dark',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Ad poster, Street style: grungy urban poster wall with torn blank paper, black-and-white photocopy texture and bright orange spray paint strokes; huge bold condensed black headline, orange sticker-like benefit labels, gritty high contrast, no people, no price',
    label: 'Вуличний',
    desc: 'Стіна з плакатами й помаранчевий спрей: зухвало й помітно.',
    cats: ['clothes', 'sport', 'tech'],
    ex: 's-p-street',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Ad poster, Typography style: very light grey paper texture backdrop; one giant bold typographic word filling the top half, small product below it with soft floor shadow, short subtitle and 3 benefits in clean editorial layout, no price',
    label: 'Велике слово',
    desc: 'Одне велике слово на пів кадру, товар під ним.',
    ex: 's-p-typography',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Fabric wave: a luxurious silk wave flowing around the product with believable folds, tension and motion, in a color that complements the product, the product stays fully visible, no text, no prices.',
    label: 'Хвиля тканини',
    desc: 'Товар у хвилях шовку: настрій для реклами.',
    cats: ['clothes', 'beauty'],
    ex: 'l-fabric',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Water splash: a high-speed studio moment where clear water rises into an elegant crown around the product on a soft pastel backdrop, believable fluid, water does not hide or deform the product, no text, no prices.',
    label: 'Сплеск води',
    desc: 'Корона з води навколо товару.',
    cats: ['beauty', 'food'],
    ex: 'l-water',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Premium still: the product on a dark polished stone plinth, soft premium lighting with a gentle glow and elegant reflections, deep neutral background, no text, no prices.',
    label: 'Темний подіум',
    desc: 'Темний камінь і мʼяке сяйво.',
    cats: ['beauty', 'tech', 'food'],
    ex: 'l-luxury',
  },
  {
    group: 'poster',
    aspect: '4:5',
    key: 'Color pop: a controlled burst of bold color forms derived from the product palette, layered paper and sculptural shapes with clear depth around the product, the product is upright and unobstructed, no text, no prices.',
    label: 'Яскраві форми',
    desc: 'Сміливі кольорові форми навколо товару.',
    cats: ['kids', 'clothes', 'food'],
    ex: 'l-colorpop',
  },
]

/**
 * The match is exact, so even a changed comma in a key makes a stored choice unknown. It then
 * gives undefined, and firstState falls back to the first row and also resets the shape to '1:1'.
 * Taking `unknown` lets stored values be passed in unchecked.
 */
export const taskOfKey = (key: unknown) => CARD_TASKS.find((row) => row.key === key)

/**
 * A row's own `ex` wins and ignores the category. Otherwise the name is put together from the
 * category and the task: 'size' in 'home' gives "n-home-size".
 */
export function cardExampleName({ ex, task }: CardTask, category: CardCategory): string {
  // Used for 'all' alone, which has no examples of its own under this naming. 'model' and 'flat'
  // are not offered for 'tech', so their example is taken from 'clothes', which offers both.
  const standIn = task === 'model' || task === 'flat' ? 'clothes' : 'tech'
  // For 'all', 'main' becomes "n-tech-main" and 'model' becomes "n-clothes-model"; for 'beauty',
  // 'flat' becomes "n-beauty-flat".
  return ex ?? `n-${category === 'all' ? standIn : category}-${task}`
}

/**
 * 'all' is judged as 'tech'. A product of no known category is thus offered 'set', whose list has
 * 'tech', but not 'model' or the size table, which are for 'clothes' only. This agrees with
 * CATEGORY_PHOTO_SETS, where 'all' and 'tech' have the same photos. Only a missing `cats` means
 * everywhere: an empty list would hide the row in every category.
 */
export const isTaskShown = ({ cats }: CardTask, category: CardCategory) =>
  !cats || cats.includes(category === 'all' ? 'tech' : category)
