import type { ReactNode } from 'react'
import { useCurrency } from '@/core/currency'
import { formatFixed } from '@/core/figures'
import { formatNumber, formatUah } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { useConnectedChannels } from '@/core/shop'
import { useStockMode } from '@/core/stockMode'
import { channelLabel } from '@/core/vocab/channels'
import { Toned } from '../pieces'
import type { StockFilterKey, StockListResponse, StockTotals } from '../stock'

interface Props {
  list: StockListResponse | undefined
  isMobile: boolean
  filter: string
  onFilter: (filter: StockFilterKey) => void
}

/** Where the goods stand, of which there is room for two. Some servers know only the prices at Prom and Rozetka. */
function pricedChannels(totals: StockTotals | undefined, connected: readonly string[]) {
  const told = totals?.value_by_channel ?? [
    { marketplace: 'prom', value: totals?.value_retail, dead_value: totals?.dead_value_retail },
    { marketplace: 'rozetka', value: totals?.value_rozetka, dead_value: undefined },
  ]
  return told.filter(({ marketplace }) => connected.includes(marketplace)).slice(0, 2)
}

const nameOf = (marketplace: string) => (marketplace === 'rozetka' ? 'Rozetka' : channelLabel(marketplace))

/** What is not known yet, or hidden from this person, is a dash and never 0. */
export function StockTiles({ list, isMobile, filter, onFilter }: Props) {
  const { fmt, unit, currency, rate } = useCurrency()
  const { isGiven } = useStockMode()
  const counts = list?.counts ?? {}
  const totals = list?.totals
  const seesCosts = list !== undefined && canSeeCosts()
  const count = (key: StockFilterKey) => (list ? (counts[key] ?? 0) : '—')
  const figure = (value = 0) => (list ? formatNumber(value) : '—')
  const atPrices = (sum = 0) => (!list ? '—' : isMobile ? fmt(sum) : `${fmt(sum)}\u00a0${unit}`)
  const priced = pricedChannels(totals, useConnectedChannels())
  const frozenAt = priced.find(({ dead_value }) => dead_value !== undefined)
  const frozen = formatUah(seesCosts ? totals?.dead_value_cost : null, { unit: isMobile ? '₴' : 'грн' })
  const choosing = (key: StockFilterKey) => ({ isOn: filter === key, onClick: () => onFilter(key) })

  return (
    <div className="stock-tiles">
      <Tile
        {...choosing('all')}
        label="Капітал в складі"
        hint="Показати всі товари"
        aside={!isMobile && list && `всього ${formatNumber(counts.all ?? list.total)} товарів`}
        figure={seesCosts ? `${fmt(totals?.value_cost)}\u00a0${unit}` : '—'}
      >
        <span>
          {isMobile ? 'собівартість' : 'собівартість складу'}
          {!isMobile && currency === 'USD' && rate > 0 && ` · курс НБУ ${formatFixed(rate, 2)}`}
        </span>
        <span className="stock-tile-prices">
          {isGiven && totals?.value_own !== undefined && (
            <span>
              за цінами продажу <b>{atPrices(totals.value_own)}</b>
            </span>
          )}
          {priced.map(({ marketplace, value }) => (
            <span key={marketplace}>
              {nameOf(marketplace)} <b>{atPrices(value)}</b>
            </span>
          ))}
        </span>
      </Tile>
      <Tile
        {...choosing('available')}
        label="В наявності"
        hint="Показати товари в наявності"
        figure={count('available')}
      >
        <span>
          товарів · <b>{figure(totals?.units)}</b> шт
        </span>
      </Tile>
      <Tile
        {...choosing('low')}
        label="Низький залишок"
        hint="Показати товари, що закінчуються"
        figure={<Toned tone={counts.low ? 'warning' : undefined}>{count('low')}</Toned>}
      >
        ≤5 шт, докупити
      </Tile>
      <Tile
        {...choosing('dead')}
        label="Мертвий стік"
        hint="Показати товари без продажів 30+ днів"
        aside={!isMobile && '30+ днів без продажу'}
        figure={<Toned tone={counts.dead ? 'negative' : undefined}>{count('dead')}</Toned>}
      >
        {isMobile ? (
          `30+ днів · ${frozen}`
        ) : (
          <>
            <span>
              заморожено <b>{frozen}</b> (собів.)
            </span>
            {frozenAt && (
              <span>
                ціни з {nameOf(frozenAt.marketplace)} <b>{formatUah(frozenAt.dead_value, { unit: 'грн' })}</b>
              </span>
            )}
          </>
        )}
      </Tile>
    </div>
  )
}

interface TileProps {
  label: string
  hint: string
  aside?: ReactNode
  figure: ReactNode
  isOn: boolean
  onClick: () => void
  children: ReactNode
}
const Tile = ({ label, hint, aside, figure, isOn, onClick, children }: TileProps) => (
  <button
    type="button"
    className={`kx-card kx-kpi kx-kpi-click stock-tile${isOn ? ' on' : ''}`}
    title={hint}
    aria-pressed={isOn}
    onClick={onClick}
  >
    <span className="kx-kpi-top">
      <span className="kx-kpi-label">{label}</span>
      {aside && <span className="kx-kpi-sub">{aside}</span>}
    </span>
    <span className="kx-kpi-num">{figure}</span>
    <span className="stock-tile-lines">{children}</span>
  </button>
)
