/*
 * Assembles the goods analytics for one marketplace and window. The report is read once as a
 * whole; filter, search and sort then work on its records here, and the first rows of the result
 * go to the table or the cards. This component owns the view, the sort, the ticks and the opened
 * ids, and passes them down with callbacks in one context. A marketplace without a catalogue gets
 * a notice instead.
 */
import { PackageSearch } from 'lucide-react'
import { useDeferredValue, useMemo, useState } from 'react'
import { byStatus, errorText } from '@/core/api/failures'
import { chooseLast } from '@/core/api/useChoices'
import { useHandoff } from '@/core/handoff'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo } from '@/core/rights'
import { useAfterSync } from '@/core/useAfterSync'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { EmptyState } from '@/ui_kit/EmptyState'
import { FloatingToast, useFloatingToast } from '@/ui_kit/FloatingToast'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import type { Sort } from '@/ui_kit/sorting'
import { useSelection } from '@/ui_kit/useSelection'
import { insightFinder, listedProducts, type ProductDecisionRecord, windowLabel } from '../decision'
import { AiInsightsPanel } from './AiInsightsPanel'
import { refreshAnalytics, refreshOnOrder, saveOnOrder, useDecisions, useInsights } from './analyticsData'
import { DecisionKpis } from './DecisionKpis'
import { DecisionCard, DecisionTable } from './DecisionList'
import { onOrderKey, type RowContext } from './decisionCells'
import { ExtensionBar } from './ExtensionBar'
import { FilterBar, type View } from './FilterBar'
import { TopProductsByFop } from './TopProductsByFop'

/**
 * This and the window below are drawn through LazyPart, and only once an id has been set for them.
 */
const productCard = loadable(() => import('../ProductTimelineCard'))
const competitorsModal = loadable(() => import('../competitors/PromCompetitorsModal'))
/**
 * Bounds how many rows are drawn, not how many are found: with 500 found, 120 are drawn and the
 * foot names both numbers.
 */
const MOST_ROWS = 120

interface Props {
  marketplace: string
  windowDays: number
}
/**
 * The choice is made in a component without hooks, so none of the reads in Analytics start for
 * 'epicentr', and its hooks keep their order.
 */
export const ProductAnalyticsTab = (props: Props) =>
  props.marketplace === 'epicentr' ? <NoCatalogue /> : <Analytics {...props} />

function Analytics({ marketplace, windowDays }: Props) {
  const isNarrow = useIsMobile(900)
  const [view, setView] = useState<View>({ filter: 'all', search: '', isByShop: false })
  const [sort, setSort] = useState<Sort>({ key: 'revenue_30d', direction: 'desc' })
  const [toast, setToast] = useFloatingToast()
  // An id, with null for closed. The drawing code compares with null, so an id of 0 would count as
  // open.
  const [openedId, setOpenedId] = useState<number | null>(null)
  // The whole pair of value and setter is handed to the product card. It is held here because the
  // card is unmounted on closing; the period chosen in it thus lasts to the next product.
  const cardPeriod = useState(90)
  const [comparedId, setComparedId] = useState<number | null>(null)
  const selection = useSelection<number>()
  // An empty key changes nothing. A real one also clears the search, or leftover text would narrow
  // the goods that the other screen meant to show.
  useHandoff('apply-filter:products', ({ key }) => key && setView((shown) => ({ ...shown, filter: key, search: '' })))

  useAfterSync(refreshAnalytics)
  const report = useDecisions(marketplace, windowDays)
  const insights = useInsights(marketplace, windowDays).data?.insights
  // Rows call the finder several times in one drawing, so it is built once for each answer with
  // insights and not on each render.
  const findInsightForProduct = useMemo(() => insightFinder(insights), [insights])
  const all = report.data?.items
  // Thousands of products: the next letter must not wait until they are looked through.
  const search = useDeferredValue(view.search)
  // Runs again only when the records, the filter, the deferred text or the sort change. Until the
  // first answer there are no records, and the result is an empty list.
  const found = useMemo(
    () => (all ? listedProducts(all, view.filter, search, sort) : []),
    [all, view.filter, search, sort],
  )
  const rows = found.slice(0, MOST_ROWS)
  // All three must hold: the filter of ending discounts, the marketplace 'prom' and the right to
  // change prices. Otherwise the rows get no ticks and the bar is gone, though this line does not
  // clear what was ticked.
  const isSelecting = view.filter === 'discount_ending' && marketplace === 'prom' && canDo('prices')
  // Trimmed for the messages only, so blanks count as no search there. It comes from the deferred
  // text, which keeps the count and the quoted words in step with the drawn rows.
  const searched = search.trim()

  // Passes the wish to `chooseLast` under the key that NameCell reads, together with the save, the
  // way to tell a problem and the refresh.
  function handleOnOrder(item: ProductDecisionRecord, isOn: boolean) {
    // Uses the value it is called with and not the `isOn` of the click, so the message agrees with
    // what was sent.
    async function save(on: boolean) {
      await saveOnOrder(item, [marketplace, windowDays], on)
      const msg = on ? 'Позначено «Під замовлення» — не буде в «Що докупити»' : 'Позначку «Під замовлення» знято'
      setToast({ ok: true, msg })
    }
    const tell = (problem: unknown) => setToast({ ok: false, msg: errorText(problem, byStatus) })
    void chooseLast(onOrderKey(item), isOn, save, tell, refreshOnOrder)
  }
  // A new object on each render. Cards are not redrawn for that alone, since they compare a text
  // of what they show.
  const context: RowContext = {
    marketplace,
    period: windowLabel(windowDays),
    selection: isSelecting ? selection : undefined,
    findInsightForProduct,
    onOpen: ({ product_id }) => setOpenedId(product_id),
    onCompetitors: ({ product_id }) => setComparedId(product_id),
    onChooseOnOrder: handleOnOrder,
  }

  // The order of the checks matters: first no goods at all, then none under the filter, then none
  // for the search, and only then rows.
  function list() {
    if (!report.data?.items.length)
      return (
        <EmptyState
          icon={PackageSearch}
          title="Товарів поки немає"
          text="Вони зʼявляться тут після синхронізації з маркетплейсом."
        />
      )
    if (rows.length === 0 && !searched) return <EmptyState icon={PackageSearch} title="Таких товарів немає" />
    // The status line above the list already says that nothing was found, so only a way out is
    // offered: the same search among all goods. Under the filter 'all' the expression is false and
    // React draws nothing.
    if (rows.length === 0)
      return (
        view.filter !== 'all' && (
          <Button className="prd-search-all" onClick={() => setView({ ...view, filter: 'all' })}>
            Шукати серед усіх
          </Button>
        )
      )
    if (!isNarrow) return <DecisionTable rows={rows} sort={sort} onSort={setSort} context={context} />
    // The key by product id lets React keep the memoised cards when sorting changes their order.
    return rows.map((item) => <DecisionCard key={item.product_id} item={item} context={context} />)
  }

  return (
    <Loaded read={report} loading={<ProductsAnalyticsLoader />} failedText="Помилка завантаження">
      {({ kpi, items }) => (
        <>
          <DecisionKpis kpi={kpi} isNarrow={isNarrow} />
          <ReservedPlace name={`products:${marketplace}`}>
            <AiInsightsPanel marketplace={marketplace} windowDays={windowDays} items={items} />
          </ReservedPlace>
          <FilterBar items={items} view={view} onChange={setView} />
          {view.isByShop ? (
            <TopProductsByFop windowDays={windowDays} topN={10} />
          ) : (
            <>
              {searched && (
                <small role="status">
                  {found.length > 0 ? `Знайдено товарів: ${found.length}` : `Нічого не знайдено за «${searched}»`}
                </small>
              )}
              {list()}
              {found.length > rows.length && (
                <small className="prd-foot">
                  Показано топ-{rows.length} із {found.length}. Звузь пошуком чи фільтром, щоб побачити решту.
                </small>
              )}
            </>
          )}
          {isSelecting && <ExtensionBar items={items} rows={rows} selection={selection} />}
          {openedId !== null && (
            <LazyPart
              part={productCard}
              detail={{ id: openedId, marketplace }}
              period={cardPeriod}
              onClose={() => setOpenedId(null)}
            />
          )}
          {comparedId !== null && (
            <LazyPart
              part={competitorsModal}
              productId={comparedId}
              marketplace={marketplace}
              onClose={() => setComparedId(null)}
            />
          )}
          <FloatingToast toast={toast} onClose={() => setToast(null)} />
        </>
      )}
    </Loaded>
  )
}

/**
 * Negative delays start the squares partway through their animation, 10/7 of a second apart:
 * square 0 at 0 s, square 1 at about -1.43 s, square 6 at about -8.57 s.
 */
const ProductsAnalyticsLoader = () => (
  <div className="prd-loader" role="status">
    <div aria-hidden="true">
      {[0, 1, 2, 3, 4, 5, 6].map((square) => (
        <i key={square} className="kx-loader-sq" style={{ animationDelay: `${(-10 / 7) * square}s` }} />
      ))}
    </div>
    <h3>Будуємо аналітику товарів…</h3>
    <small>
      Перший раз після оновлення сторінки це може зайняти <b>до 30 секунд</b> — рахуємо продажі, ціни конкурентів і
      прибуток по всіх товарах. Далі вкладка відкривається майже миттєво.
    </small>
  </div>
)

const NoCatalogue = () => (
  <Panel title="Аналітика товарів для Епіцентра недоступна">
    <p>
      Через Merchant API Епіцентра ми отримуємо тільки <b>замовлення, статуси і ТТН</b>. Каталог товарів, ціни й залишки
      на Епіцентрі ведуться через окремий <b>XML-фід</b> на твоєму сайті — Kordyx не читає їх з Епіцентру, тому
      KPI/ABC/конкурентів по них рахувати нема з чого.
    </p>
    <small>Замовлення Епіцентра дивись у вкладці «Замовлення».</small>
  </Panel>
)
