import type { Hue, Shape } from './pictures'

const good = (
  sku: string,
  name: string,
  price: number,
  /** What one piece was bought for; some sellers never enter it. */
  cost: number | null,
  kg: number,
  shape: Shape,
  hue: Hue,
  /** How often it is bought. */
  weight = 2,
) => ({ sku, name, price, cost, kg, shape, hue, weight })

/** `shop`: which of the seller's ФОПи sells them. */
const CATEGORIES = [
  {
    shop: 1,
    category: 'Посуд і кухня',
    goods: [
      good('TK-450', 'Термокухоль «Карпати» 450 мл, нержавіюча сталь', 549, 262, 0.4, 'thermos', 158, 5),
      good('TK-450-W', 'Термокухоль «Карпати» 450 мл, білий', 549, 262, 0.4, 'thermos', 'white', 3),
      good('NZH-6', 'Набір кухонних ножів 6 предметів на підставці', 1299, 640, 1.6, 'knifeBlock', 215, 2),
      good('DSH-38', 'Дошка обробна бамбукова 38×25 см', 349, 148, 0.9, 'board', 32, 3),
      good('GRL-28', 'Сковорода-гриль чавунна 28 см', 1150, 612, 3.2, 'pan', 'black', 2),
      good('KNT-3', 'Контейнери для їжі скляні, набір 3 шт', 689, 371, 1.9, 'containers', 190, 3),
      good('ZVR-800', 'Заварник скляний з фільтром 800 мл', 459, 214, 0.6, 'teapot', 28, 2),
      good('RSH-LN', 'Рушник кухонний лляний 45×70 см', 189, 82, 0.1, 'towel', 14, 3),
      good('FRM-12', 'Форма для випічки силіконова на 12 кексів', 229, 94, 0.3, 'muffinTray', 350, 2),
    ],
  },
  {
    shop: 1,
    category: 'Текстиль і дім',
    goods: [
      good('PLD-150', 'Плед флісовий 150×200 см, графіт', 599, 268, 1.1, 'blanket', 'graphite', 4),
      good('PSTL-15', 'Постільна білизна бязь, полуторна «Волошки»', 1190, 655, 1.8, 'bed', 230, 3),
      good('PDSH-M', 'Подушка ортопедична з ефектом памʼяті 60×40 см', 899, 428, 1.0, 'pillow', 200, 2),
      good('SVCH-L', 'Свічка соєва «Лаванда» у склі 200 г', 279, 104, 0.4, 'candle', 270, 3),
      good('ORG-KS', 'Органайзер для косметики акриловий', 429, 186, 0.8, 'organiser', 320, 2),
      good('KSH-45', 'Кошик для білизни плетений 45 л', 749, 355, 1.4, 'basket', 35, 1),
      good('KLM-50', 'Килимок для ванної мікрофібра 50×80 см', 319, 139, 0.5, 'rug', 175, 2),
    ],
  },
  {
    shop: 2,
    category: 'Гаджети й зарядки',
    goods: [
      good('PB-20000', 'Павербанк 20000 мАг, швидка зарядка 22,5 Вт', 1249, 702, 0.45, 'battery', 215, 6),
      good('PB-10000', 'Павербанк 10000 мАг з бездротовою зарядкою', 999, 548, 0.25, 'wirelessBattery', 160, 4),
      good('KBL-C2', 'Кабель USB-C – USB-C 100 Вт, 2 м, у обплетенні', 299, 92, 0.08, 'cable', 200, 5),
      good('GAN-65', 'Зарядний пристрій GaN 65 Вт, 3 порти', 1099, 561, 0.15, 'charger', 220, 3),
      good('TWS-7', 'Навушники бездротові з шумозаглушенням', 1799, 934, 0.1, 'headphones', 250, 3),
      good('HUB-7', 'Перехідник-хаб USB-C 7 в 1', 999, 476, 0.1, 'hub', 'graphite', 2),
      good('TRM-AV', 'Тримач для телефона в авто магнітний', 329, 108, 0.12, 'holder', 'black', 3),
      good('CHL-15', 'Чохол силіконовий для iPhone 15, мʼятний', 249, 58, 0.05, 'phoneCase', 155, 4),
      good('SKL-A55', 'Захисне скло для Samsung Galaxy A55', 149, 27, 0.04, 'glass', 212, 4),
      good('SOCK-16', 'Смарт-розетка Wi-Fi 16 А з лічильником', 449, 206, 0.12, 'socket', 130, 2),
    ],
  },
  {
    shop: 2,
    category: 'Світло й звук',
    goods: [
      good('LHT-1000', 'Ліхтар налобний акумуляторний 1000 лм', 499, 228, 0.15, 'headlamp', 45, 5),
      good('LMP-AK', 'Лампа настільна LED з акумулятором, 3 режими', 849, 417, 0.7, 'lamp', 38, 5),
      good('GRL-10', 'Гірлянда LED на батарейках 10 м, тепле світло', 259, 88, 0.2, 'garland', 50, 3),
      good('KLN-20', 'Колонка портативна 20 Вт, захист IPX7', 1399, 718, 0.6, 'speaker', 5, 2),
      good('MSH-T', 'Миша бездротова безшумна', 449, 196, 0.1, 'mouse', 220, 2),
    ],
  },
  {
    shop: 2,
    category: 'Інструмент і авто',
    goods: [
      good('VKR-32', 'Набір викруток 32 в 1 у кейсі', 399, 168, 0.4, 'screwdrivers', 20, 3),
      good('KMP-12', 'Компресор автомобільний з манометром, 12 В', 1290, 688, 1.3, 'compressor', 0, 2),
      good('TRS-5', 'Трос буксирувальний 5 т, 5 м, з гаками', 379, 171, 0.9, 'rope', 30, 2),
      good('UNV-25', 'Універсальний ніж складаний 25 функцій', 549, null, 0.25, 'pocketKnife', 5, 2),
    ],
  },
  {
    shop: 3,
    category: 'Дитячі товари',
    goods: [
      good('PZL-UA', 'Пазл деревʼяний «Карта України»', 389, 165, 0.5, 'puzzle', 48, 5),
      good('KNS-100', 'Конструктор деревʼяний 100 деталей', 649, 298, 1.2, 'blocks', 25, 3),
      good('BZB-40', 'Бізіборд «Хатинка» 40×30 см', 1150, 590, 1.6, 'house', 190, 2),
      good('RKZ-LS', 'Рюкзак дитячий «Лисичка»', 599, 274, 0.4, 'backpack', 22, 3),
      good('LTK-8', 'Набір для піску «Море» 8 предметів', 289, 117, 0.6, 'bucket', 195, 1),
      good('FRB-24', 'Фарби акварельні медові 24 кольори', 219, 96, 0.3, 'paints', 340, 3),
      good('MTN-K', 'Лялька-мотанка «Берегиня» ручної роботи', 790, null, 0.3, 'doll', 355, 1),
    ],
  },
  {
    shop: 3,
    category: 'Одяг',
    goods: [
      good('VSH-S', 'Вишиванка жіноча лляна «Полтава», S', 1690, 860, 0.3, 'embroidered', 'white', 2),
      good('VSH-M', 'Вишиванка жіноча лляна «Полтава», M', 1690, 860, 0.3, 'embroidered', 'white', 3),
      good('HUD-M', 'Худі оверсайз з начосом, чорне, M', 1150, 572, 0.7, 'hoodie', 'black', 4),
      good('HUD-L', 'Худі оверсайз з начосом, чорне, L', 1150, 572, 0.75, 'hoodie', 'black', 4),
      good('FTB-L', 'Футболка бавовняна чоловіча, хакі, L', 449, 186, 0.2, 'shirt', 'khaki', 3),
      good('SHK-3', 'Шкарпетки теплі вовняні, 3 пари', 329, 138, 0.2, 'sock', 15, 5),
      good('SHP-V', 'Шапка вʼязана з відворотом, теракот', 389, 152, 0.1, 'hat', 18, 3),
      good('RKV-S', 'Рукавиці зимові сенсорні', 299, 121, 0.1, 'glove', 230, 3),
    ],
  },
  {
    shop: 3,
    category: 'Спорт і догляд',
    goods: [
      good('YGA-6', 'Килимок для йоги TPE 6 мм, бузковий', 749, 361, 1.0, 'mat', 275, 3),
      good('ESP-5', 'Еспандери-стрічки, набір 5 шт у чохлі', 349, 118, 0.3, 'bands', 330, 3),
      good('PLS-1', 'Пляшка для води 1 л з мотиваційною шкалою', 289, 106, 0.2, 'bottle', 185, 3),
      good('KRM-75', 'Крем для рук з олією ши 75 мл', 159, 61, 0.1, 'tube', 335, 3),
      good('OLV-50', 'Олія для волосся арганова 50 мл', 289, 124, 0.1, 'dropper', 35, 2),
      good('LZH-50', 'Лежак для кота плюшевий 50 см', 689, 322, 0.9, 'petBed', 28, 2),
      good('NSH-SV', 'Нашийник світловий для собаки, USB', 329, 133, 0.1, 'collar', 130, 2),
    ],
  },
]

export type DemoGood = (typeof GOODS)[number]
export const GOODS = CATEGORIES.flatMap(({ goods, ...place }) => goods.map((one) => ({ ...one, ...place })))
/** Bestsellers that have run out, and what is left of them: the last orders sell what isn't there. */
export const SOLD_OUT: Readonly<Record<string, number>> = { 'PB-20000': 1, 'HUD-L': 0, 'SVCH-L': 1, 'LMP-AK': 2 }

export const goodPicture = (sku: string) => `/api/pictures/${encodeURIComponent(sku)}.webp`
/** Older data folders have the same addresses with another ending. */
export const isPictureOf = (sku: string, address: string) =>
  address.replace(/\.\w+$/, '') === `/api/pictures/${encodeURIComponent(sku)}`
