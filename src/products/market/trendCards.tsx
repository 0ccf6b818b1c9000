/*
 * Renders two cards that suggest what to analyse: current trends per marketplace, and the user's
 * own categories worth watching. Each reads its own feed and shows a waiting card until it
 * arrives. A trend can be sent to the caller as an address to start an analysis from, while a
 * niche row only links out to the marketplaces. The niche card can also ask for a recount, whose
 * answer comes back through the same read that feeds the card.
 */
import { Target, TrendingUp } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { formatUah } from '@/core/format'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded, Loading } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { Pill, type Tone } from '@/ui_kit/Pill'
import { Toolbar } from '@/ui_kit/Screen'
import { type Market, type Niche, promSearchUrl, rozetkaSearchUrl, type TrendCategory } from '../marketRun'
import { FoldCard, OutLink } from '../pieces'
import { recomputeNiches, useMarketTrends, useNiches } from './marketData'

/**
 * Keyed by marketplace, so the text for an empty feed is found by the chosen tab.
 */
const NO_TRENDS = {
  prom: 'Поки даних немає',
  rozetka: 'Розетка зараз недоступна (Cloudflare). Спробу зробимо при наступному рефреші.',
}
/**
 * Maps a badge type to the props spread onto the pill: a ready tone, or a colour where a softer
 * mix is wanted. The neutral type has no entry; spreading undefined adds no props, so that pill
 * keeps its default look.
 */
const BADGES: Record<string, { tone: Tone } | { color: string }> = {
  growth: { tone: 'positive' },
  growth_soft: { color: 'color-mix(in srgb, var(--positive) 70%, var(--text-3))' },
  new: { tone: 'accent' },
  decline: { tone: 'negative' },
}

/**
 * A sum of 0 shows as a dash.
 */
const hryvnias = (sum: number) => (sum ? formatUah(sum) : '—')
/**
 * Counts products across all categories: two categories with 5 and 3 products give 8. A
 * marketplace missing from the feed counts as 0.
 */
const productsIn = (categories: readonly TrendCategory[] = []) => categories.flatMap(({ products }) => products).length
const waiting = (text: string) => (
  <div className="kx-card prd-awaited">
    <Loading text={text} />
  </div>
)

/**
 * The chosen tab is kept outside the loaded part, so it does not depend on the feed being there. A
 * marketplace with no categories, or missing from the feed, shows its explanation in place of
 * tiles.
 */
export function MarketTrendsCard({ onStart }: { onStart: (address: string) => void }) {
  const [market, setMarket] = useState<Market>('prom')
  // On the Rozetka tab the category's own address is used if it has one. Otherwise a Prom search
  // address is built from the search term, or from the category name where the term is missing or
  // empty. On the Prom tab an address in the trend is not used.
  const handleStart = ({ url, search_term, category }: TrendCategory) =>
    onStart((market === 'rozetka' && url) || promSearchUrl(search_term || category))
  return (
    <Loaded read={useMarketTrends()} loading={waiting('Сканую тренди Prom + Розетка…')}>
      {(feed) => {
        // These totals cover every product in the feed, while a tile lists at most three, so they
        // can exceed what is on screen. The caption leaves Rozetka out when its total is 0.
        const [atProm, atRozetka] = [productsIn(feed.prom), productsIn(feed.rozetka)]
        const tabs = [
          ['prom', `Prom · ${atProm}`],
          ['rozetka', `Розетка · ${atRozetka}`],
        ] as const
        return (
          <FoldCard
            isWorded
            icon={TrendingUp}
            title="Тренди ринку зараз"
            caption={`${atProm} топ-товарів Prom${atRozetka ? ` · ${atRozetka} Розетка` : ''} — куди зараз заходить попит`}
          >
            <Toolbar>
              <GlassSeg size="sm" ariaLabel="Тренди маркетплейсу" options={tabs} value={market} onChange={setMarket} />
            </Toolbar>
            {!feed[market]?.length && <small>{NO_TRENDS[market]}</small>}
            <div className="prd-grid">
              {feed[market]?.map((trend) => (
                <TrendTile key={trend.category} trend={trend} onStart={() => handleStart(trend)} />
              ))}
            </div>
          </FoldCard>
        )
      }}
    </Loaded>
  )
}

/**
 * The starting action comes in already bound to this trend, so the tile needs to know nothing of
 * marketplaces or addresses.
 */
const TrendTile = ({ trend, onStart }: { trend: TrendCategory; onStart: () => void }) => (
  <div className="prd-box">
    <div className="prd-inline">
      <b className="prd-clip">{trend.category}</b>
      <button type="button" className="kx-op-link prd-end" onClick={onStart}>
        Аналіз →
      </button>
    </div>
    <ol className="prd-rows">
      {trend.products.slice(0, 3).map(({ name, url, price }, place) => (
        <li key={url} className="prd-row">
          <small>{place + 1}</small>
          <div className="prd-main">
            <OutLink url={url} title={name} className="prd-clip">
              {name}
            </OutLink>
          </div>
          <b>{hryvnias(price)}</b>
        </li>
      ))}
    </ol>
  </div>
)

/**
 * An empty feed shows its hint as a note, or nothing at all without a hint; the recount button is
 * then absent too. The no-break spaces in the title keep the dot and the count from wrapping away
 * from the last word.
 */
export function NicheDiscoveryCard() {
  // No result is kept here: recomputeNiches stores the fresh feed under the key that useNiches
  // reads, and the list is drawn again from there.
  const { write, isBusy } = useWrite({ notice: 'Не перераховано' })
  return (
    <Loaded read={useNiches()} loading={waiting('Збираю твої категорії…')}>
      {({ empty, hint, niches }) =>
        empty ? (
          hint && <Note>{hint}</Note>
        ) : (
          <FoldCard
            isWorded
            icon={Target}
            title={`Твої категорії для контролю\u00a0·\u00a0${niches.length}`}
            caption="Де ти набираєш обороти або вже в топі — стеж за конкурентами і тенденціями"
          >
            <ul className="prd-rows">
              {niches.map((niche) => (
                <NicheRow key={niche.name} {...niche} />
              ))}
            </ul>
            <Toolbar>
              <Button kind="ghost" isBusy={isBusy} busyLabel="⏳ Оновлюю…" onClick={() => write(recomputeNiches)}>
                ↻ Перерахувати
              </Button>
            </Toolbar>
          </FoldCard>
        )
      }
    </Loaded>
  )
}

/**
 * Each link prefers the address given by the server and otherwise searches by the term, or by the
 * name if the term is empty. The || matters here, as it also passes over empty strings, which ??
 * would keep. Revenue is shown only above 0.
 */
const NicheRow = ({
  name,
  badge,
  badge_type,
  revenue_30d,
  why_for_user,
  prom_url,
  rozetka_url,
  search_term,
}: Niche) => (
  <li className="prd-row">
    <div className="prd-main">
      <div className="prd-inline">
        <b>{name}</b>
        <Pill {...BADGES[badge_type]}>{badge}</Pill>
        {revenue_30d > 0 && <small>{hryvnias(revenue_30d)}/30д</small>}
      </div>
      <small>{why_for_user}</small>
    </div>
    <div className="prd-side">
      <OutLink url={prom_url || promSearchUrl(search_term || name)}>Prom ↗</OutLink>
      <OutLink url={rozetka_url || rozetkaSearchUrl(search_term || name)}>Розетка ↗</OutLink>
    </div>
  </li>
)
