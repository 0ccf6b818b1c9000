import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loading } from '@/ui_kit/Loaded'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { MarketAnalysisReport } from './market/MarketAnalysisReport'
import { MarketRunHistory } from './market/MarketRunHistory'
import { MarketScanProgress } from './market/MarketScanProgress'
import { cancelRun, startRun, useMarketRuns } from './market/marketData'
import { type StartChoices, StartForm } from './market/StartForm'
import { MarketTrendsCard, NicheDiscoveryCard } from './market/trendCards'
import { handedAddress, marketOfAddress, NOT_A_CATEGORY, ROZETKA_RUN_SIZE } from './marketRun'
import './market/market.css'

export default function MarketAnalysisScreen() {
  const runs = useMarketRuns()
  const [choices, setChoices] = useState<StartChoices>({ market: 'prom', category: null, address: '', size: 150 })
  const [chosenId, setChosenId] = useState<number | null>(null)
  const { write, isBusy, error, setError } = useWrite({ otherwise: 'помилка' })
  const reportArea = useRef<HTMLDivElement>(null)
  const followedId = useRef<number | null>(null)

  const { items = [], queued = [] } = runs.data ?? {}
  const running = items.find(({ status }) => status === 'running')
  const firstReportId = items.find(({ status }) => status === 'success')?.id ?? null
  // A report that was opened while its run went on is read anew when the run ends.
  const reportKey = `${chosenId} ${chosenId === running?.id}`
  if (chosenId === null && firstReportId !== null) setChosenId(firstReportId)

  function openReport(id: number) {
    setChosenId(id)
    requestAnimationFrame(() => reportArea.current?.scrollIntoView({ behavior: 'smooth', block: 'start' }))
  }

  function startMarketAnalysis(given: string) {
    const address = given.trim()
    const market = marketOfAddress(address)
    setChoices((shown) => ({ ...shown, address }))
    if (!market) return setError(NOT_A_CATEGORY)
    void write(async () => {
      const reusedId = await startRun(address, market === 'rozetka' ? ROZETKA_RUN_SIZE : choices.size)
      // What was chosen meanwhile stays.
      setChoices((shown) =>
        shown.address === address ? { ...shown, address: '', category: reusedId ? shown.category : null } : shown,
      )
      if (reusedId) openReport(reusedId)
    })
  }

  const takeHandedAddress = useEffectEvent(() => {
    const address = handedAddress(location.hash)
    if (!address) return
    // Else a reload or Back would start it again.
    history.replaceState(history.state, '', '#market')
    startMarketAnalysis(address)
  })
  useEffect(() => {
    const take = () => takeHandedAddress()
    take()
    window.addEventListener('hashchange', take)
    return () => window.removeEventListener('hashchange', take)
  }, [])

  const follow = useEffectEvent(() => {
    if (running) followedId.current = running.id
    const ended = running ? undefined : items.find(({ id }) => id === followedId.current)
    if (!ended) return
    followedId.current = null
    if (ended.status === 'success') openReport(ended.id)
    else setError(`Аналіз «${ended.category_name}» не вдався${ended.error ? `: ${ended.error}` : ''}`)
  })
  useEffect(() => {
    if (runs.data) follow()
  }, [runs.data])

  function handleCancel(id: number) {
    if (!confirm('Скасувати поточний аналіз?')) return
    followedId.current = null
    void write(() => cancelRun(id), { key: 'cancel' })
  }
  function handleTrend(address: string) {
    window.scrollTo({ top: 0, behavior: 'smooth' })
    startMarketAnalysis(address)
  }
  function handleChoice(change: Partial<StartChoices>) {
    setChoices({ ...choices, ...change })
    setError(null)
  }

  return (
    <Screen className="prd">
      <ScreenHeader
        title="Аналіз ринку"
        subtitle="Оберіть категорію Prom або Розетки — побачиш топ продавців, ходові товари і ціни."
      />
      <MarketTrendsCard onStart={handleTrend} />
      <NicheDiscoveryCard />
      <StartForm
        choices={choices}
        isRunning={Boolean(running)}
        isBusy={isBusy}
        onChange={handleChoice}
        onStart={() => startMarketAnalysis(choices.address)}
      >
        <ErrorNote error={error} />
        {!running && queued.length > 0 && (
          <Loading
            text={`Запускаємо аналіз — стартує за кілька секунд${queued.length > 1 ? ` · у черзі ${queued.length}` : ''}`}
          />
        )}
        {running && <MarketScanProgress run={running} onCancel={() => handleCancel(running.id)} />}
      </StartForm>
      <div className="prd-market">
        <MarketRunHistory
          runs={runs}
          chosenId={chosenId}
          onChoose={openReport}
          onDeleted={(id) => setChosenId((chosen) => (chosen === id ? null : chosen))}
        />
        <div ref={reportArea} className="prd-stack prd-report">
          {chosenId === null ? (
            <p className="kx-card kx-waiting">Вибери аналіз зі списку зліва або запусти новий</p>
          ) : (
            <MarketAnalysisReport key={reportKey} runId={chosenId} />
          )}
        </div>
      </div>
    </Screen>
  )
}
