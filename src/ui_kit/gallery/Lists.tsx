/*
 * Puts a whole list screen together: header, figures, search, and a table that can be sorted,
 * selected from and opened. The search text narrows the goods, the result goes through Loaded as
 * if it had been fetched, and the table draws the rows it gets back. Selection and the opened row
 * are kept up here, because the header shows them too. Further panels show Loaded without an
 * answer and with an error, and an empty state.
 */
import { PackageOpen, Plus } from 'lucide-react'
import { useState } from 'react'
import { formatNumber } from '@/core/format'
import { Button } from '../Button'
import { type Column, DataTable } from '../DataTable'
import { EmptyState } from '../EmptyState'
import { KpiCard } from '../KpiCard'
import { Loaded } from '../Loaded'
import { Panel } from '../Panel'
import { Pill } from '../Pill'
import { ScreenHeader, Tiles, Toolbar } from '../Screen'
import { SearchBox } from '../SearchBox'
import { useSelection } from '../useSelection'
import { Section, Show } from './Show'

/**
 * The figures below are written by hand and have to change with this list. The footer's 227 is 42
 * + 3 + 0 + 118 + 64, and the value of 60 226 is the sum of `left` times `price`. The null adds
 * nothing to either: it marks goods whose stock isn't counted, unlike 0, which means sold out.
 */
const GOODS = [
  { sku: 'MUG-01', name: 'Чашка керамічна, 350 мл', left: 42, price: 249 },
  { sku: 'LMP-07', name: 'Лампа настільна', left: 3, price: 1290 },
  { sku: 'HD-BLK', name: 'Худі чорне', left: 0, price: 1040 },
  { sku: 'GRL-10', name: 'Ґірлянда, 10 м', left: 118, price: 319 },
  { sku: 'TOY-22', name: 'Іграшка мʼяка', left: null, price: 389 },
  { sku: 'CBL-02', name: 'Кабель USB-C', left: 64, price: 129 },
]
type Good = (typeof GOODS)[number]

function StockPill({ left }: Pick<Good, 'left'>) {
  // Has to come before the comparison with 5: in JavaScript null counts as 0 there and would pass
  // for low stock.
  if (left === null) return <Pill>Без обліку</Pill>
  // Zero is below 5 as well, so it must be caught before the next line.
  if (left === 0) return <Pill tone="negative">Немає</Pill>
  // 3 is low, while 5 itself already counts as enough.
  return left < 5 ? <Pill tone="warning">Закінчується</Pill> : <Pill tone="positive">Є</Pill>
}

const COLUMNS: Column<Good>[] = [
  { key: 'name', title: 'Товар', cell: ({ name }) => name, sortBy: ({ name }) => name, foot: 'Разом' },
  { key: 'sku', title: 'Артикул', cell: ({ sku }) => <small className="kx-mono">{sku}</small>, isWideOnly: true },
  { key: 'state', title: 'Стан', cell: ({ left }) => <StockPill left={left} />, isWideOnly: true },
  {
    key: 'left',
    title: 'Залишок',
    align: 'right',
    cell: ({ left }) => formatNumber(left),
    // Sorts by the raw number, not the text in the cell: as text, '118' would come before '42'. It
    // gives null for goods that aren't counted.
    sortBy: ({ left }) => left,
    foot: 227,
  },
  {
    key: 'price',
    title: 'Ціна',
    align: 'right',
    cell: ({ price }) => `${formatNumber(price)} грн`,
    // The cell adds the currency, so sorting needs the bare price.
    sortBy: ({ price }) => price,
  },
]
/**
 * Neither data nor an error, which is how Loaded is shown a read still under way. The other
 * samples spread it and add the one field that they need.
 */
const NO_ANSWER = { data: undefined, mutate: () => {} }

export default function Lists() {
  const [search, setSearch] = useState('')
  const [opened, setOpened] = useState<Good>()
  // Holds the same strings that `rowKey` returns, the article numbers, so these must be unique.
  const selection = useSelection<string>()
  // Looks in the name alone and ignores case, so 'usb' finds the cable. An empty search matches
  // every row.
  const found = GOODS.filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()))
  return (
    <Section title="Списки">
      <ScreenHeader title="Склад" subtitle={`Обрано: ${selection.selected.size} · відкрито: ${opened?.sku ?? '—'}`}>
        <Button kind="danger">Видалити</Button>
        <Button icon={Plus} kind="primary">
          Новий товар
        </Button>
      </ScreenHeader>
      <Tiles>
        <KpiCard size="sm" label="Товарів" value="6" sub="у всіх магазинах" />
        <KpiCard size="sm" label="Вартість" value="60 226 грн" sub="за цінами продажу" />
        <KpiCard size="sm" label="Закінчується" value="1" sub="менше 5 шт." />
      </Tiles>
      <Toolbar>
        <SearchBox label="Пошук товару" placeholder="назва товару…" value={search} onChange={setSearch} />
        <select className="lg-input" aria-label="Категорія">
          <option>Усі категорії</option>
        </select>
      </Toolbar>
      <Loaded read={{ ...NO_ANSWER, data: found }} empty="Нічого не знайшли">
        {(rows) => (
          <DataTable
            label="Товари"
            columns={COLUMNS}
            rows={rows}
            rowKey={({ sku }) => sku}
            rowLabel={({ sku }) => sku}
            selection={selection}
            onOpen={setOpened}
            pageSize={4}
          />
        )}
      </Loaded>
      <Show name="Panel, Loaded" wide>
        <Panel title="Чекаємо">
          <Loaded read={NO_ANSWER}>{() => null}</Loaded>
        </Panel>
        <Panel title="Не вийшло">
          <Loaded read={{ ...NO_ANSWER, error: new Error('Сервер не відповідає') }}>{() => null}</Loaded>
        </Panel>
        <Panel title="Порожньо">
          <EmptyState
            icon={PackageOpen}
            title="Товарів поки немає"
            text="Вони зʼявляться після першої синхронізації."
          />
        </Panel>
      </Show>
    </Section>
  )
}
