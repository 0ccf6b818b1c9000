import { memo, useState, useTransition } from 'react'
import { at } from '@/core/api/contract'
import { LazyPart } from '@/core/loading/LazyPart'
import { canDo } from '@/core/rights'
import { useIsMobile } from '@/core/useIsMobile'
import { DELIVERY_CHOICES } from '@/core/vocab/delivery'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { GlassGridSegment } from '@/ui_kit/GlassGridSegment'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { SearchBox } from '@/ui_kit/SearchBox'
import { FilterSelect } from '../list/FilterSelect'
import {
  changed,
  chooseStatus,
  type OrderFilters,
  PACKED_CHOICES,
  type PackedFilter,
  receiptsQuery,
  searchFor,
  statusTabs,
  tabsWithoutTable,
  toggleAttention,
  toggleCounted,
} from '../list/filters'
import type { UpdateFilters } from '../list/useOrdersState'
import { type CrmStatusRecord, type CustomStatusRecord, RECEIPT_DAYS } from '../order'
import { receiptSpanText, useAwaitingReceipts } from '../orderListData'
import { bulkReceiptsButton } from '../screenParts'

/** What the filter row and the phone's sheet are given alike. */
export interface FilterProps {
  marketplace: string
  filters: OrderFilters
  update: UpdateFilters
  customStatuses: readonly CustomStatusRecord[]
  /** Its columns have filters of their own. */
  hasTable: boolean
  crmStatuses: readonly CrmStatusRecord[]
  /** An order of the page has one: they exist, also before they are read. */
  hasCrmStatuses: boolean
  /** Some shop has a fiscal register. */
  hasFiscal: boolean
  awaitingCount: number
  /** None before the first answer of the list. */
  returnsCount?: number
  days: number
}

type Controls = Pick<FilterProps, 'filters' | 'update'>

/** The letter appears at once; the screen around it follows as soon as it can. */
export function SearchField({ filters, update }: Controls) {
  const [typed, setTyped] = useState(filters.search)
  const [isFollowing, startFollowing] = useTransition()
  return (
    <SearchBox
      className="ord-search"
      placeholder="пошук за номером, ім'ям, телефоном…"
      label="Пошук замовлень"
      aria-busy={isFollowing}
      value={isFollowing ? typed : filters.search}
      onChange={(text) => {
        setTyped(text)
        startFollowing(() => update((now) => searchFor(now, text)))
      }}
    />
  )
}

interface TabsProps extends Pick<FilterProps, 'marketplace' | 'customStatuses' | 'hasTable' | 'update'> {
  /** Empty while something else than a status is shown. */
  status: string
}
/** Apart from the other filters: it measures itself, which typing a search must not pay for. */
export const StatusTabs = memo(function StatusTabs({
  marketplace,
  customStatuses,
  hasTable,
  status,
  update,
}: TabsProps) {
  const options = hasTable
    ? statusTabs(marketplace, customStatuses)
    : tabsWithoutTable(marketplace, customStatuses, status)
  const choose = (key = 'all') => update((now) => chooseStatus(now, key))
  return (
    <div className="ord-tabs" data-gb="orders-status">
      {/* Prom knows any number of a seller's own statuses: a finger moves the row, a mouse needs to see them all. */}
      {useIsMobile(640) ? (
        <GlassSeg size="sm" ariaLabel="Статус" options={options} value={status} onChange={choose} />
      ) : (
        <GlassGridSegment
          ariaLabel="Статус"
          items={options.map(([key, label]) => ({ key, label }))}
          activeIndex={options.findIndex(([key]) => key === status)}
          onSelect={(index) => choose(options[index]?.[0])}
        />
      )}
    </div>
  )
})

/** While orders wait for a receipt, the chosen delivery waits as well. */
export function DeliverySelect({ filters, update, allLabel }: Controls & { allLabel: string }) {
  return (
    <FilterSelect
      label="Доставка"
      anchor="orders-delivery"
      value={filters.awaitingFiscal ? 'all' : filters.delivery}
      disabled={filters.awaitingFiscal}
      options={[['all', allLabel], ...DELIVERY_CHOICES]}
      onChange={(delivery) => update((now) => changed(now, { delivery }))}
    />
  )
}

interface CrmProps extends Controls, Pick<FilterProps, 'crmStatuses' | 'hasCrmStatuses'> {
  allLabel: string
}
export function CrmStatusFilter({ filters, update, crmStatuses, hasCrmStatuses, allLabel }: CrmProps) {
  // Coming after the first rows, it would wrap the filters and push the table down.
  if (crmStatuses.length === 0 && !hasCrmStatuses) return null
  return (
    <FilterSelect
      label="Внутрішній статус"
      value={String(filters.crmStatus ?? 'all')}
      options={[['all', allLabel], ...crmStatuses.map(({ id, name }) => [String(id), name] as const)]}
      onChange={(id) => update((now) => changed(now, { crmStatus: id === 'all' ? null : Number(id) }))}
    />
  )
}

const PACKED_HINT = 'Позначка складу «Запаковано»'
const PACKED: readonly (readonly [PackedFilter, string])[] = [
  ['all', 'Упаковка: усі'],
  ['yes', 'Запаковані'],
  ['no', 'Не запаковані'],
]
export function PackedSelect({ filters, update }: Controls) {
  return (
    <FilterSelect
      label="Запаковано"
      title={PACKED_HINT}
      value={filters.packed}
      options={PACKED}
      onChange={(packed) => update((now) => changed(now, { packed: packed as PackedFilter }))}
    />
  )
}
export function PackedSegment({ filters, update }: Controls) {
  return (
    <div title={PACKED_HINT}>
      <GlassSeg
        size="sm"
        ariaLabel="Запаковано"
        options={PACKED_CHOICES}
        value={filters.packed}
        onChange={(packed) => update((now) => changed(now, { packed }))}
      />
    </div>
  )
}

interface ChipProps {
  label: string
  count?: number
  /** Told after the count: what it is limited to. */
  within?: string
  title: string
  anchor?: string
  isOn: boolean
  onClick: () => void
}
function Chip({ label, count = 0, within = '', title, anchor, isOn, onClick }: ChipProps) {
  return (
    <ChoiceChip isOn={isOn} title={title} data-gb={anchor} onClick={onClick}>
      {label}
      {count > 0 && ` · ${count} ${within}`.trimEnd()}
    </ChoiceChip>
  )
}

export function AwaitingChip({ filters, update, hasFiscal, awaitingCount, days }: FilterProps) {
  if (!hasFiscal) return null
  return (
    <Chip
      label="Чекають чек"
      count={awaitingCount}
      within={receiptSpanText(filters.period, days)}
      anchor="orders-awaiting"
      title="Доставлені замовлення, на які ще не виписано фіскальний чек"
      isOn={filters.awaitingFiscal}
      onClick={() => update((now) => toggleCounted(now, 'awaitingFiscal'))}
    />
  )
}

/** The filter keeps to the period, and what has waited for longer is not to be forgotten. */
export function OlderReceipts({ marketplace, filters, update, awaitingCount, days }: FilterProps) {
  const isBounded = filters.awaitingFiscal && days < RECEIPT_DAYS && !filters.period.startsWith('r:')
  const older = useAwaitingReceipts(marketplace, 'all', RECEIPT_DAYS, isBounded) - awaitingCount
  if (!isBounded || older <= 0) return null
  return (
    <ChoiceChip
      isOn={false}
      title="Показати й ті, що чекають чек довше за вибраний період"
      onClick={() => update((now) => changed(now, { period: 'all' }))}
    >
      ще {older} раніше
    </ChoiceChip>
  )
}

export function LowBuyoutChip({ marketplace, filters, update }: FilterProps) {
  if (marketplace !== 'rozetka' && marketplace !== 'all') return null
  return (
    <Chip
      label="Низький викуп"
      title="Замовлення Розетки від покупців з низьким викупом — частіше відмовляються, ніж забирають. Краще взяти передоплату"
      isOn={filters.attention === 'risky_buyer'}
      onClick={() => update((now) => toggleAttention(now, 'risky_buyer'))}
    />
  )
}

export function BulkReceipts({ marketplace, filters }: FilterProps) {
  if (!filters.awaitingFiscal || !canDo('receipts')) return null
  return <LazyPart part={bulkReceiptsButton} listUrl={at('/api/orders/list', receiptsQuery(filters, marketplace))} />
}

export function ReturnsChip({ filters, update, returnsCount }: FilterProps) {
  if (returnsCount === undefined) return null
  return (
    <Chip
      label="Повернення"
      count={returnsCount}
      title="Скасовані замовлення, посилки яких уже передані перевізнику: товар ще не повернувся на склад — підтвердьте, коли заберете посилку"
      isOn={filters.returnsOnly}
      onClick={() => update((now) => toggleCounted(now, 'returnsOnly'))}
    />
  )
}
