/*
 * Renders made-up records to HTML and checks the words that a reader of the sheet would see.
 * `text` strips a page down to its wording with bars between the pieces, and `CASES` changes
 * fields of `WAYBILL` and says which texts must then be there and which must not.
 */
import { expect, test } from 'vitest'
import type { ProductionDocumentRecord } from './documents'
import { DOCUMENT_KINDS, type DocumentKind } from './documents'
import { renderDocumentHtml } from './printDocument'

/**
 * The buyer's name holds each sign that gets escaped, and an apostrophe that has to stay. VAT and
 * discount are 0, so their lines must drop out of the totals.
 */
const WAYBILL: ProductionDocumentRecord = {
  id: 1,
  doc_type: 'waybill',
  number: '17',
  doc_date: '2026-03-05T10:00:00',
  seller: { name: 'ФОП Коваль', edrpou: '1234567890', iban: 'UA213223130000026007233566001' },
  buyer_name: 'Мар\'яна <b>Дім</b> & "Ко"',
  vat_percent: 0,
  items: [{ name: 'Чайник', qty: 1234.5, unit: 'шт', price: 10, sum: 12345 }],
  subtotal: 12345,
  vat: 0,
  discount: 0,
  total: 12345.5,
  total_words: 'Дванадцять тисяч',
}
/**
 * A run of tags and spaces shrinks to one bar: `<b>A</b> <i>B</i>` gives `|A|B|`. An expected text
 * with bars in it thus also proves that nothing stands between two pieces.
 */
const text = (document: ProductionDocumentRecord) =>
  renderDocumentHtml(document)
    .replace(/<style>.*<\/style>/s, '')
    .replace(/<[^>]+>/g, '|')
    .replace(/[|\s]*\|[|\s]*/g, '|')

/**
 * The two lists are the texts held and the texts absent. The last case casts a kind past its type:
 * it must still print, titled as an invoice, with a dash for each party.
 */
const CASES: [string, Partial<ProductionDocumentRecord>, string[], string[]][] = [
  [
    'a sales waybill',
    {},
    [
      'Видаткова накладна №17',
      'Видаткова накладна № 17|від 05.03.2026|',
      'код ЄДРПОУ/ІПН: 1234567890|р/р: UA213223130000026007233566001|',
      'Усього до сплати: 12 345,50 грн|Усього найменувань 1, на суму 12 345,50 грн|',
      `Відпустив(ла) ${'_'.repeat(16)}|Отримав(ла) ${'_'.repeat(16)}|`,
      "Мар'яна &lt;b&gt;Дім&lt;/b&gt; &amp; &quot;Ко&quot;",
    ],
    ['ПДВ', 'Знижка', 'претензій'],
  ],
  [
    'VAT and a discount',
    { vat: 2000, vat_percent: 20, discount: 5 },
    ['Без ПДВ: 12 345,00 грн|ПДВ 20%: 2 000,00 грн|Сума товарів: 12 345,00 грн|Знижка: 5,00 грн|Усього'],
    [],
  ],
  ['an act', { doc_type: 'act', note: 'Договір 5' }, ['претензій не має.|Договір 5|Виконавець ____'], []],
  [
    'an empty record of an unknown kind',
    { doc_type: 'other' as 'act', items: null, seller: null, buyer_name: null, doc_date: '', total_words: null },
    ['Рахунок-фактура № 17|від|Постачальник (одержувач коштів)|—|Платник|—|№|', 'найменувань 0', 'Керівник / ФОП ____'],
    ['р/р'],
  ],
]
// The kinds are taken from the table itself, so one that is added there is tested too.
test.each(Object.entries(DOCUMENT_KINDS))('a document of the kind %s has its own title', (kind, { title }) => {
  expect(text({ ...WAYBILL, doc_type: kind as DocumentKind })).toContain(title)
})
test.each(CASES)('%s', (_name, change, held, absent) => {
  const page = text({ ...WAYBILL, ...change })
  for (const one of held) expect(page).toContain(one)
  for (const one of absent) expect(page).not.toContain(one)
})
