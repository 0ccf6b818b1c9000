/*
 * Builds the overview: reads the feeds for the chosen period and marketplace, decides which cards
 * have a place and lays them out in a grid. Period, marketplace and navigation belong to the shell
 * and come as props. Figures the user may not see are worked out first as `hid`, which goes both
 * into the reading of the feeds and into the cards. A card that is left out gives up its cell, and
 * the layout is computed from the cards that remain.
 */
import type { ReactNode } from 'react'
import { useCurrency } from '@/core/currency'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useIsDrawn } from '@/core/loading/useIsDrawn'
import { hiddenFields } from '@/core/rights'
import type { ShellContext } from '@/core/shell'
import { useAfterSync } from '@/core/useAfterSync'
import { useLastKnown } from '@/core/useLastKnown'
import { channelLabel } from '@/core/vocab/channels'
import { PeriodPicker } from '@/ui_kit/PeriodPicker'
import { ReservedPlace } from '@/ui_kit/ReservedPlace'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { TelegramChannelCard } from '@/ui_kit/TelegramChannelCard'
import { CrossMarketplacePanel } from './goods/CrossMarketplacePanel'
import { HitsCard } from './goods/HitsCard'
import { RunningOutCard } from './goods/RunningOutCard'
import { hiddenFiguresOf } from './kpi'
import { FopsCard } from './overview/FopsCard'
import { type CardKey, layoutOverviewGrid, useBreakpoint } from './overview/grid'
import { secondaryKpis } from './overview/headline'
import { MainKpiCard } from './overview/MainKpiCard'
import { MarketplacesCard } from './overview/MarketplacesCard'
import { refreshOverview, useOverviewFeeds } from './overview/overviewData'
import { periodWords, previousWords, sinceWords } from './overview/periods'
import { SecondaryKpiTiles } from './overview/SecondaryKpiTiles'
import { WhereMoneyGoesCard } from './overview/WhereMoneyGoesCard'
import { BuyoutCard } from './parcels/BuyoutCard'
import { MoneyInTransitCard } from './parcels/MoneyInTransitCard'
import { MoneyChartCard } from './salesChart/MoneyChartCard'
import './overview/overview.css'

/**
 * Loaded apart from this screen, and declared outside the component so that a render doesn't make
 * a new loadable. The hints are the fallback of the checklist.
 */
const onboardingChecklist = loadable(() => import('@/assistant/OnboardingChecklist'))
const setupHints = loadable(() => import('@/assistant/SetupHints'))

/** One line of what is missing in the setup. */
const HINT = 34

export default function OverviewScreen({ marketplace, period, setPeriod, setPage, hasPage }: ShellContext) {
  const hid = hiddenFiguresOf(hiddenFields())
  const tier = useBreakpoint()
  const { uiPrefs } = useCurrency()
  // What isn't named here stays in `feeds` and goes straight to single cards, such as `cash` to
  // the transit card.
  const { kpi, daily, series, buyout, byShop, isMultiShop, ...feeds } = useOverviewFeeds(period, marketplace, hid)
  // An error counts as well as data: otherwise a failed read of the figures would keep the
  // checklist away for good.
  const isDrawn = useIsDrawn(Boolean(kpi.data ?? kpi.error))
  useAfterSync(refreshOverview)

  const isMobile = tier === 'sm'
  const isAll = marketplace === 'all'
  const mktLabel = isAll ? 'Усі майданчики' : channelLabel(marketplace)
  const pages = { onNavigate: setPage, hasPage }
  const comparison = { period, prevWords: previousWords(period, kpi.data) }
  const tiles = secondaryKpis(kpi.data, hid)
  // While the figures load the card keeps its place; a revenue of 0, or an error without data,
  // takes it away.
  const hasRevenue = kpi.data ? Boolean(kpi.data.revenue) : !kpi.error
  // With one marketplace chosen there is no count to give: the figures then cover that one alone
  // and would say nothing of how many there are.
  const markets = useLastKnown('markets', isAll ? kpi.data?.by_marketplace.length : undefined)
  // `Number(undefined)` is NaN and NaN > 1 is false, so an unknown count leaves the card out; a
  // count of 1 does too, as there is nothing to compare.
  const hasMarkets = isAll && Number(markets) > 1
  // While the shops load, the card holds its place; it goes once the data lists fewer than two.
  const hasShops = isMultiShop && (!byShop.data || byShop.data.shops.length > 1)

  // The `Record` type asks for an entry for each `CardKey`, so a new key can't be forgotten here.
  // The order of the entries has no meaning: places come from the layout.
  const cards: Record<CardKey, ReactNode> = {
    main: <MainKpiCard kpi={kpi} daily={daily} hid={hid} {...comparison} {...pages} />,
    helpers: tiles.length > 0 && <SecondaryKpiTiles keys={tiles} kpi={kpi} {...comparison} />,
    chart: <MoneyChartCard daily={daily} series={series} hid={hid} isMobile={isMobile} />,
    money: !hid.revenue && hasRevenue && <WhereMoneyGoesCard kpi={kpi} hid={hid} {...pages} />,
    buyout: <BuyoutCard buyout={buyout} isAll={isAll} mktLabel={mktLabel} />,
    transit: !hid.revenue && <MoneyInTransitCard buyout={buyout} cash={feeds.cash} {...pages} />,
    markets: hasMarkets && <MarketplacesCard kpi={kpi} buyout={buyout.data} hid={hid} isMobile={isMobile} />,
    shops: hasShops && <FopsCard byShop={byShop} hid={hid} isMobile={isMobile} />,
    hits: <HitsCard rev={feeds.top} prof={feeds.topByProfit} abc={feeds.abc} hid={hid} {...pages} />,
    low: <RunningOutCard low={feeds.low} stockValue={feeds.stockValue} hid={hid} {...pages} />,
    cross: <CrossMarketplacePanel period={period} marketplace={marketplace} />,
  }
  // A falsy entry gets no cell. An element counts as present even if it renders nothing, so the
  // condition for leaving a card out belongs in `cards`, not inside the card.
  const cells = layoutOverviewGrid((key) => Boolean(cards[key]), tier)
  // Stale figures may belong to the period chosen before, so the heading doesn't take its words
  // from them.
  const words = periodWords(period, kpi.isStale ? undefined : kpi.data)

  // Each cell reserves its place under its own card's name, so heights aren't mixed up when the
  // set of cards or their order changes. `data-tier` hands the styles the same breakpoint that the
  // layout used.
  return (
    <Screen className="ov-root" data-tier={tier}>
      <ScreenHeader title="Огляд" subtitle={`${mktLabel} · ${words}${sinceWords(uiPrefs?.analytics_since)}`}>
        <div id="ov-period" tabIndex={-1}>
          <PeriodPicker value={period} onChange={setPeriod} />
        </div>
      </ScreenHeader>
      <ReservedPlace name="overview" usual={HINT}>
        {isDrawn && (
          <LazyPart part={onboardingChecklist} fallback={<LazyPart part={setupHints} section="overview" />} />
        )}
      </ReservedPlace>
      <TelegramChannelCard />
      <div className="ov-grid">
        {cells.map(({ key, span }) => (
          // Its figures come one after the other: no card moves when its neighbour's are there.
          <ReservedPlace
            key={key}
            name={`overview:${key}`}
            className="ov-cell"
            data-card={key}
            style={{ gridColumn: `span ${span}` }}
          >
            {cards[key]}
          </ReservedPlace>
        ))}
      </div>
    </Screen>
  )
}
