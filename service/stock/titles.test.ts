import { expect, test } from 'vitest'
import { splitTable } from './columns'
import { PRODUCT_TITLES } from './titles'

/** What each column is to be taken for stands before its title; the others are for nobody. */
test.each([
  ['KeyCRM', 'sku:Артикул;name:Назва;qty:Кількість;cost:Ціна купівлі;price:Ціна;barcode:Штрихкод'],
  [
    'Prom',
    'sku:Код_товару;Назва_позиції;name:Назва_позиції_укр;Опис;description:Опис_укр;price:Ціна;Валюта;Мінімальний_обсяг_замовлення;Оптова_ціна;pictures:Посилання_зображення;Наявність;qty:Кількість;Номер_групи;category:Назва_групи;Ідентифікатор_товару;Знижка;Термін_дії_знижки_від;Ціна_від;barcode:Код_маркування_(GTIN)',
  ],
  [
    'Horoshop',
    'Родительский артикул;sku:Артикул;name:Название (UA);Название (RU);Старая цена;price:Цена;cost:Закупочная цена;Валюта;qty:Количество;Наличие;pictures:Фото;description:Описание товара (UA)',
  ],
  [
    'WooCommerce',
    'ID;Type;sku:SKU;barcode:GTIN, UPC, EAN, or ISBN;name:Name;Short description;description:Description;Date sale price starts;Date sale price ends;In stock?;qty:Stock;Sale price;price:Regular price;category:Categories;pictures:Images;Parent',
  ],
  [
    'МойСклад',
    'category:Группы;Код;name:Наименование;sku:Артикул;Минимальная цена;Валюта (Цена продажи);price:Цена: Цена продажи;Валюта (Закупочная цена);cost:Закупочная цена;barcode:Штрихкод EAN13;qty:Остаток',
  ],
  ['1C', 'name:Номенклатура;sku:Артикул;Початковий залишок;qty:Кінцевий залишок;cost:Собівартість;price:Ціна'],
  ['a list with dates', 'sku:Артикул;name:Назва;Дата закупівлі;Закуплено, шт;cost:Ціна закупівлі;price:Ціна, грн'],
  ['prices for some', 'sku:Артикул;name:Назва;Акційна ціна;Ціна дропшип;Мінімальна ціна;price:Ціна за шт'],
  ['Russian', 'sku:Код;name:Товар;cost:Цена покупки;price:Цена;qty:Остаток'],
  ['costs in other words', 'sku:Артикул;name:Товар;cost:Входящая цена;price:Цена'],
  ['English', 'sku:SKU;name:Name;cost:Purchase price;price:Price;qty:Qty'],
  ['English, of a supplier', 'sku:Article;name:Name;price:Price;qty:Stock'],
  ['car parts', 'sku:Номер за каталогом;Виробник;description:Опис;cost:Вхідна ціна;qty:Залишок'],
  ['car parts in English', 'sku:Part number;name:Name;price:Price'],
  ['English, wholesale', 'sku:SKU;name:Title;cost:Wholesale price;price:Retail price;qty:In stock'],
  ['English, unit prices', 'sku:SKU;name:Name;cost:Unit cost;price:Unit price;qty:Quantity'],
  [
    'towels',
    'sku:Артикул;name:Назва;size:Розмір, см;Розмір упаковки;Кількість в наборі;Кількість в упаковці;qty:Залишок;price:Ціна',
  ],
  ['cosmetics', 'sku:Артикул;name:Назва;color:Відтінок;size:Обʼєм, мл;Вага, кг;qty:Кількість'],
  ['clothes that somebody wears', 'sku:Артикул;name:Назва;Розмір моделі;Зріст моделі, см;size:Зріст, см;qty:Кількість'],
  ['goods with a warranty', 'sku:Артикул;name:Назва;Розмір гарантії;Обʼєм двигуна;size:Обʼєм л.;qty:Кількість'],
  ['several warehouses', 'sku:Артикул;name:Назва;Залишок Київ;Залишок Львів;qty:Залишок разом;price:Ціна'],
  ['two currencies', 'sku:Артикул;name:Назва;Ціна $;Курс;price:Ціна грн'],
  ['two currencies, one of them unnamed', 'sku:Артикул;name:Назва;Ціна, USD;price:Ціна'],
  ['dollars alone', 'sku:Артикул;name:Назва;price:Ціна, $'],
  ['new prices beside the old', 'sku:Артикул;name:Назва;Ціна;price:Нова ціна'],
  ['new prices in other words', 'sku:Артикул;name:Назва;Ціна;price:Ціна нова'],
  ['prices with VAT and without', 'sku:Артикул;name:Назва;Ціна без ПДВ;price:Ціна з ПДВ;qty:На складі'],
  ['prices of packs and of pieces', 'sku:Артикул;name:Назва;Ціна за уп.;price:Ціна за шт'],
  ['named properties', 'sku:Артикул;name:Назва;size:Характеристика:Розмір;color:Характеристика:Колір'],
  ['least and present pieces', 'sku:Артикул;name:Назва;Мінімальний залишок;qty:Залишки;Мін. ціна;price:Макс. ціна'],
  ['what the stock is worth', 'sku:Артикул;name:Назва;cost_total:Залишки, сума;qty:Залишилось'],
  ['sold and present pieces', 'sku:Артикул;name:Назва;Кількість продажів;qty:Кількість'],
  ['prices by channel', 'sku:Артикул;name:Назва;Ціна Prom;Ціна Rozetka;price:Ціна сайт'],
  ['prices with a discount and without', 'sku:Артикул;name:Назва;Ціна зі знижкою;price:Ціна без знижки'],
  ['only costs', 'sku:Артикул;name:Назва;cost:Buying price'],
])('the columns of %s', (_system, marked) => {
  const columns = marked.split(';').map((title) => /^(?:([a-z_]+):)?(.*)$/.exec(title)?.slice(1) ?? [])
  const header = columns.map(([, title = '']) => title)
  const found = splitTable([header, header.map(() => '1')], PRODUCT_TITLES).columns
  expect(Object.fromEntries(Object.entries(found).map(([field, place]) => [field, header[place]]))).toEqual(
    Object.fromEntries(columns.flatMap(([field, title]) => (field ? [[field, title]] : []))),
  )
})

test('a column that tells lines of one article apart is that of their sizes, else it only describes them', () => {
  const sizeIn = (lines: string[], before?: string) => {
    const table = ['Артикул;Назва;Вага, кг;Модель', ...lines].map((line) => line.split(';'))
    const { header, columns } = splitTable(table, PRODUCT_TITLES, () => before)
    return header[columns.size ?? -1]
  }
  expect(sizeIn(['CH-1;Чохол;0,1;iPhone 13', 'CH-1;Чохол;0,1;iPhone 14'])).toBe('Модель')
  expect(sizeIn(['CH-1;Чохол;0,1;iPhone 13', 'CH-2;Чохол;0,2;iPhone 14'])).toBeUndefined()
  expect(sizeIn(['PR-1;Протеїн;1;A', 'PR-1;Протеїн;2;A', 'PR-1;Протеїн;1;B'])).toBe('Вага, кг · Модель')
  expect(sizeIn(['PR-1;Протеїн;1;A', 'PR-1;Протеїн;2;A'], 'Модель')).toBe('Модель')
  // The names say it.
  expect(sizeIn(['CH-1;Чохол S;0,1;A1', 'CH-1;Чохол M;0,2;A1'])).toBeUndefined()
})
