import { Search, Users } from 'lucide-react'
import { useEffect, useState } from 'react'
import { keysOf } from '@/core/collections'
import { decimalComma, formatNumber } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { readText, removeKey } from '@/core/storage'
import { useDebounced } from '@/core/useDebounced'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { ExportCsvButton } from '@/ui_kit/ExportCsvButton'
import { Loaded } from '@/ui_kit/Loaded'
import { Paging } from '@/ui_kit/Paging'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import type { Sort } from '@/ui_kit/sorting'
import { useSelection } from '@/ui_kit/useSelection'
import type { CustomerStatsSummary } from './customer'
import { CUSTOMERS_A_PAGE, customersExportAddress, useCustomerList, useCustomerSummary } from './customerData'
import { type Choices, CustomerFilterRows } from './customers/CustomerFilterRows'
import { CustomerPhoneCard, CustomersTable } from './customers/CustomerList'
import { CustomerTiles } from './customers/CustomerTiles'
import { SelectionBar } from './customers/SelectionBar'
import './crm.css'
import './customers/customers.css'

const setupHints = loadable(() => import('@/assistant/SetupHints'))
const customerCardDialog = loadable(() => import('./CustomerCardDialog'))

const REPEAT_KEY = 'customers_open_with_repeat_filter'
const isRepeatAsked = () => readText(REPEAT_KEY) === '1'

const summaryLine = ({ total_customers: all, repeat_customers: repeat, repeat_pct }: CustomerStatsSummary) =>
  `База ${formatNumber(all, 0)} покупців · ${formatNumber(repeat, 0)} повторних (${decimalComma(repeat_pct)}%)`

const ALL_BUYERS: Choices = { isRepeatOnly: false, marketplace: 'all', lifecycle: null, presetTag: null }

export default function CustomersScreen() {
  const isMobile = useIsMobile()
  const [search, setSearch] = useState('')
  const [choices, setChoices] = useState<Choices>(() => ({ ...ALL_BUYERS, isRepeatOnly: isRepeatAsked() }))
  const [sort, setSort] = useState<Sort>({ key: 'last_order_at', direction: 'desc' })
  const [openId, setOpenId] = useState<number | null>(null)
  const selection = useSelection<number>()
  const filters = { ...choices, q: useDebounced(search.trim(), 220) }

  const isNarrowed = keysOf(ALL_BUYERS).some((key) => choices[key] !== ALL_BUYERS[key])

  // Another search, filter or sorting is read from its first page.
  const view = JSON.stringify([filters, sort])
  const [turned, setTurned] = useState({ view, page: 1 })
  if (turned.view !== view) setTurned({ view, page: 1 })
  const page = turned.view === view ? turned.page : 1

  useEffect(() => {
    if (isRepeatAsked()) removeKey(REPEAT_KEY)
  }, [])

  const summary = useCustomerSummary()
  const list = useCustomerList(filters, sort, page)
  const { data: answer, isStale } = list
  const rows = answer?.items ?? []
  const currentRows = isStale ? [] : rows

  return (
    <Screen className="buyers">
      <ScreenHeader
        title="Покупці"
        subtitle={summary.data ? summaryLine(summary.data) : !summary.error && 'Завантаження…'}
      >
        <ExportCsvButton
          url={customersExportAddress(filters)}
          size="md"
          title="Експортувати покупців із поточними фільтрами"
        />
      </ScreenHeader>
      {summary.error && !summary.data ? (
        <ReadProblem tone="negative" onRetry={summary.mutate}>
          Не вдалося завантажити підсумки бази.
        </ReadProblem>
      ) : (
        <CustomerTiles summary={summary.data} />
      )}
      <CustomerFilterRows
        search={search}
        choices={choices}
        summary={summary.data}
        onSearch={setSearch}
        onChoose={(change) => setChoices({ ...choices, ...change })}
        onSelectPage={() => selection.set(currentRows.map(({ id }) => id))}
      />
      <ReservedPlace name="customers">
        <LazyPart part={setupHints} section="customers" />
      </ReservedPlace>
      <Loaded
        read={list}
        isEmpty={() => rows.length === 0}
        empty={
          <EmptyState icon={Users} title="Покупців не знайдено">
            {filters.q && isNarrowed && (
              <Button icon={Search} onClick={() => setChoices(ALL_BUYERS)}>
                Шукати серед усіх покупців
              </Button>
            )}
          </EmptyState>
        }
      >
        {() =>
          isMobile ? (
            <ul className="buyer-cards" aria-label="Покупці" inert={isStale}>
              {rows.map((customer) => (
                <CustomerPhoneCard
                  key={customer.id}
                  customer={customer}
                  isTicked={selection.has(customer.id)}
                  onTick={selection.toggle}
                  onOpen={setOpenId}
                />
              ))}
            </ul>
          ) : (
            <CustomersTable
              rows={rows}
              sort={sort}
              selection={selection}
              isStale={isStale}
              onSort={setSort}
              onOpen={setOpenId}
            />
          )
        }
      </Loaded>
      {answer?.items && (
        <Paging
          page={page}
          total={answer.total ?? 0}
          pageSize={CUSTOMERS_A_PAGE}
          onPage={(next) => setTurned({ view, page: next })}
        />
      )}
      {selection.selected.size > 0 && <SelectionBar selection={selection} rows={currentRows} />}
      {openId !== null && (
        <LazyPart key={openId} part={customerCardDialog} customerId={openId} onClose={() => setOpenId(null)} />
      )}
    </Screen>
  )
}
