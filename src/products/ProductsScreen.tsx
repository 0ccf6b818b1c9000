import { useEffect, useState } from 'react'
import { ProductSelectionModalHost } from '@/catalogue/ProductSelectionModalHost'
import { useKordyxEvent } from '@/core/events'
import { awaitedHandoff } from '@/core/handoff'
import { canDo } from '@/core/rights'
import type { ShellContext } from '@/core/shell'
import { readText, removeKey, writeText } from '@/core/storage'
import { useIsMobile } from '@/core/useIsMobile'
import { channelLabel, isChannel } from '@/core/vocab/channels'
import { Button } from '@/ui_kit/Button'
import { ExportCsvButton } from '@/ui_kit/ExportCsvButton'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { PeriodPicker } from '@/ui_kit/PeriodPicker'
import { Screen, ScreenHeader, Toolbar } from '@/ui_kit/Screen'
import { productsExportUrl } from './analytics/analyticsData'
import { ProductAnalyticsTab } from './analytics/ProductAnalyticsTab'
import { SeasonalityPanel } from './analytics/SeasonalityPanel'
import { CompetitorWatchList } from './competitors/CompetitorWatchList'
import { periodOfWindow, windowOfPeriod, windowText } from './decision'
import './analytics/analytics.css'

const TABS = [
  ['analytics', 'Аналітика'],
  ['watch', 'Мої відстеження'],
] as const
type Tab = (typeof TABS)[number][0]

function storedWindow() {
  const days = Number.parseInt(readText('kordyx_products_window') ?? '', 10)
  return days > 0 ? days : 30
}
const firstTab = (): Tab =>
  readText('kx_products_tab') === 'watch' && !awaitedHandoff('apply-filter:products') ? 'watch' : 'analytics'

function marketName(marketplace: string, isPhone: boolean) {
  if (marketplace === 'prom') return isPhone ? 'Prom' : 'Prom.ua'
  if (isChannel(marketplace)) return channelLabel(marketplace)
  return isPhone ? 'Розетка' : 'Rozetka'
}

export default function ProductsScreen({ marketplace }: ShellContext) {
  const isPhone = useIsMobile()
  const [windowDays, setWindowDays] = useState(storedWindow)
  const [tab, setTab] = useState(firstTab)
  const [isChoosing, setChoosing] = useState(false)
  useEffect(() => removeKey('kx_products_view'), [])
  useKordyxEvent('apply-filter:products', () => setTab('analytics'))

  function handlePeriod(period: string) {
    const days = windowOfPeriod(period)
    if (days === null) return
    setWindowDays(days)
    writeText('kordyx_products_window', String(days))
  }
  function handleTab(chosen: Tab) {
    setTab(chosen)
    writeText('kx_products_tab', chosen)
  }
  const picker = (
    <PeriodPicker
      value={periodOfWindow(windowDays)}
      onChange={handlePeriod}
      note="Сторінка завжди показує останні дні: стільки, скільки ви оберете, включно із сьогодні."
    />
  )

  return (
    <Screen className="prd">
      <ScreenHeader
        title={isPhone ? 'Товари' : 'Аналітика товарів'}
        subtitle={`${marketName(marketplace, isPhone)} · ${windowText(windowDays)}`}
      >
        {canDo('stock_edit') && (
          <Button title="Які товари маркетплейсів показувати в Kordyx" onClick={() => setChoosing(true)}>
            Керувати товарами
          </Button>
        )}
        {!isPhone && (
          <>
            <ExportCsvButton
              url={productsExportUrl(marketplace)}
              size="md"
              title="Експортувати всі товари маркету в CSV"
            />
            <small className="prd-divided">Вікно</small>
            {picker}
          </>
        )}
      </ScreenHeader>
      <Toolbar>
        {isPhone && picker}
        <GlassSeg size="sm" ariaLabel="Розділ" options={TABS} value={tab} onChange={handleTab} />
      </Toolbar>
      {tab === 'watch' ? (
        <CompetitorWatchList />
      ) : (
        <>
          <SeasonalityPanel />
          <ProductAnalyticsTab key={marketplace} marketplace={marketplace} windowDays={windowDays} />
        </>
      )}
      <ProductSelectionModalHost open={isChoosing} onClose={() => setChoosing(false)} />
    </Screen>
  )
}
