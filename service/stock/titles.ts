/**
 * How the programs of sellers and suppliers title their columns, in Ukrainian, Russian and English. The first pattern that
 * fits any column wins, so the plain title stands before those that only contain it.
 */

const PRICE = 'ціна|цена|price'
/** «Валюта (Цена продажи)» and «Date sale price starts» are no sums, «Сума закупівлі» is none of one piece. */
const NO_SUM = 'валют|currency|дата|date|кіл|кол|к-|сум|загальн|общ|total'
const BOUGHT = 'закуп|куп[іо]в|покупк|вхід|вход|прих|постач|постав|purchase|buying|wholesale|supplier|cost'
/** Prices that only some buyers pay, or only at times. */
const RARE = 'стар|опт|гурт|дроп|дил|м[іи]н([іи]м|\\.)|акц|зниж|скид|промо|old|drop|sale|min|special|compare|promo|disc'
const title = (...parts: string[]) => new RegExp(parts.join(''))
const without = (...words: string[]) => `^(?!.*(${words.join('|')}))`

/** «Рекомендована ціна», but not «Рекомендований вік». */
export const RETAIL_TITLE =
  /^(?!сум|дата|кіл|кол|продаж[іи]).*(ррц|rrp|рекоменд.*ц[іе]н|ц[іе]н.*рекоменд|роздр|розд\.|розни[чц]|розн\.|retail)/

/** «Ціна», «Цена, грн», «Price (UAH)», «Regular price»: what the goods of this list cost. */
const PLAIN_PRICE = [
  title(without(NO_SUM, BOUGHT), `((нова|новая|new) (${PRICE})|(${PRICE}) (нова|новая|new))`),
  // Beside «Ціна без ПДВ» and «Ціна за упаковку»
  title(without(NO_SUM, BOUGHT, RARE), `(${PRICE}),? (([зс]|with|incl\\S*) (пдв|ндс|vat)|за (1|од|ед|шт))`),
  title(
    without(NO_SUM, BOUGHT, RARE),
    `(regular |unit )?(${PRICE})( (грн|uah|товар|за|в|per)[^,]*)?([ .]*[,:(/$€₴].*)?$`,
  ),
  title(without(NO_SUM, BOUGHT, RARE), `.*(${PRICE})`),
]

const COST_TITLES = [
  /^(?!сум|загальн|общ|.*(залиш|остат|прих|р[оа][зс]х)).*(соб[іи]варт|себестоим)/,
  title(without(NO_SUM), `(?=.*(${PRICE}|варт|стоим)).*(${BOUGHT}|обл[іи]к|уч[её]т)`),
  title(without(NO_SUM), '(закуп|вхідна|входная|(unit[ _])?cost)'),
]
/** Within a supplier's list: what the seller pays. */
export const SUPPLIER_PRICE_TITLES = [
  ...COST_TITLES,
  // Prom's «Оптова_ціна» holds several prices.
  /^(?!оптов\S*_|м[іи]н([іи]м|\.)).*(опт|дроп)/,
  ...PLAIN_PRICE,
  title(without(NO_SUM), `.*(${PRICE})`),
  /^(вартість|стоимость)/,
]

/** «Розмір (EU)» and «Обʼєм, мл», but not «Розмір упаковки» or «Зріст моделі». */
const UNIT = '([смд]?м|cm|мл|л|ml|гр?|g)(?![a-zа-яіїєґ])'
const MEASURE = `[ ,.]*((одяг|одежд|взутт|обув|товар|eu|ua|${UNIT}|\\(|/).*)?$`

/** What tells goods of one article apart in some lists; in others it only describes them, as the weight of a parcel. */
export const KIND_TITLE = /^(модель|model|вага|вес|weight|вік|возраст|age|довжина|длина|length|д[іи]аметр)/

/** What was there at first, has to be there at least, was sold or is only counted of the goods, is not in stock. */
const NO_STOCK =
  'поч[.а]|нач[.а]|м[іи]н[.іи]|критич|незниж|неснижа|резерв|продаж[іи]|продан|замов|заказ|фото|відгук|отзыв'

/** The narrower titles come first: «Ціна закупівлі» is a cost, «Назва групи» a category. */
export const PRODUCT_TITLES = {
  barcode: [/штрих|barcode|^ean|gtin/],
  sku: [
    /^(артикул|sku)$/,
    /^(артикул|sku)/,
    /^(article|part|catalog(ue)?)( ?(no|number|code|№)\.?)$|^article$|^номер (за|по) каталог|^каталожн\S* номер/,
    /^(?!батьк|родит|parent).*(артикул|sku$)|^арт\.?$/,
    /^код([ _]товар.*)?$/,
  ],
  category: [/^(?!номер|id|ідентиф).*(категор|груп|categor)/],
  name: [/номенклатур|найменуван|наименован/, /^назв.*(укр|ua)/, /^назв/, /^товар$|^name( ?\(.*\))?$|^title$/],
  size: [
    title('^(розміри?|размеры?|sizes?|р-р)', MEASURE),
    // 1C's.
    /^(характеристика|модиф[іи]кац[іи]я|вар[іи]ант)( (номенкл|товар).*)?$/,
    title('^(зріст|рост|ростовка)', MEASURE),
    title("^(об['’ʼ]?єм|объ[её]м|volume|фасування|фасовка|аромат|смак|вкус)", MEASURE),
  ],
  color: [/^(колір|цвет|colou?r)/, /^(відтінок|оттенок|shade)/],
  cost: COST_TITLES,
  qty: [
    // What is reserved belongs to orders that are still to be sent.
    /^(доступно|свободно|(доступн|вільн|свободн|available )\S* ?(кіл|кол|зал|ост|qty|quantity|stock))/,
    /^(?=.*(залиш|остат))(?!.*(сум|варт|стоим)).*(кін[це.]|коне[цч])/,
    // Beside a column for each warehouse.
    /^(залиш|остат)\S* (разом|всього|усього|загальн|итого|всего|общ)/,
    /^(кількість|количество|к-с?ть|кол-во)$/,
    /^(залишок|залишки|остаток|остатки)$/,
    title(
      without(NO_STOCK, ' [ву] (уп|ящ|короб|наб|компл|пач)'),
      '.*(кількість|количество|к-с?ть|кіл-с?ть|кол-во|^(кіл|кільк|кол)\\.)',
    ),
    title(without(NO_STOCK, 'сум|варт|стоим'), '.*(залиш(ок|ки|илось)|остат(ок|ки))'),
    /^(qty|quantity|(in )?stock|на складі|на складе)$/,
    /^(наявність|наличие)/,
  ],
  /** What a marketplace asks for a card, as in our own file of the stock, is no price of the goods. */
  price: [
    RETAIL_TITLE,
    title(without(NO_SUM, BOUGHT), `.*(${PRICE}).*продаж|^продаж(?![іи])|^selling price`),
    ...PLAIN_PRICE.map(({ source }) => title('^(?!(ціна|цена) (prom|пром|розетка|rozetka|епіцентр|kasta)$)', source)),
    /^sales? price$/,
    /^(ціна|цена) без (зниж|скид)/,
  ],
  cost_total: [
    /^(?=.*(залиш|остат))(?!.*(поч[.а]|нач[.а])).*(сум|варт|стоим)/,
    /^(сумм?а|вартість|стоимость|загальна (соб[іи])?варт|общая (себе)?стоим)(?!.* (за )?(1|од|ед|шт))/,
  ],
  pictures: [/фото|зображен|изображен|image|picture|галере/],
  description: [/^опис.*(укр|ua)/, /^(опис|описание|description)$/, /опис|description/],
} satisfies Record<string, readonly RegExp[]>
