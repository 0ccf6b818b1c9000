/*
 * Draws the ads hub as a layer over the CRM, with one tab on screen at a time. The tab lives both
 * in state and in the address: a click goes through go and openTab, which write the address and
 * then the state, while Back, Forward or a changed hash goes through follow, which reads the
 * address into the state. The period, the toast and the project in the editor are held here and
 * handed to the tab bodies, so they outlive a change of tab.
 */
import { ChevronLeft } from 'lucide-react'
import {
  type ComponentType,
  lazy,
  Suspense,
  startTransition,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { keysOf } from '@/core/collections'
import type { ShellContext } from '@/core/shell'
import { useMayLeave } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { holdBodyClass } from '@/ui_kit/layers'
import { useCurrentInSight } from '@/ui_kit/useCurrentInSight'
import type { AdProjectRecord } from './adProject'
import { openAdsLook } from './adsLook'
import { Loading, PeriodSwitch } from './hub/parts'
import { ADS_HUB_TABS, type AdsHubTab, readAdsHubTab, type TabProps } from './hub/tabs'
import { useHubToast } from './hub/useHubToast'
import { LandingEditorHost } from './LandingEditorHost'
import { AdsHubOverview } from './overview/AdsHubOverview'
import './hub/hub.css'

/**
 * The overview comes with the hub itself; the other tabs are fetched when first shown, with
 * Suspense below covering the wait. The Record type makes a tab without a body a compile error.
 */
const BODIES: Record<AdsHubTab, ComponentType<TabProps>> = {
  overview: AdsHubOverview,
  products: lazy(() => import('./products/AdsHubProducts')),
  landings: lazy(() => import('./landings/AdsHubLandings')),
  creatives: lazy(() => import('./creatives/CreativesTab')),
  campaigns: lazy(() => import('./campaigns/CampaignsTab')),
  results: lazy(() => import('./results/AdsResultsTab')),
  settings: lazy(() => import('./settings/AdsHubSettings')),
}

function useTabInAddress() {
  const [tab, setTab] = useState(() => readAdsHubTab())
  const mayLeave = useMayLeave()
  // An effect event sees the latest tab and mayLeave when it runs, so the listeners below can be
  // attached once and still not work with old values.
  const follow = useEffectEvent(() => {
    // Any other address is the shell's, or that of a dialog over the hub.
    if (!location.hash.startsWith('#adshub')) return
    const next = readAdsHubTab()
    // A day's spend saves itself when its field is left. The tab on screen is set too: another may be on its way.
    if (next === tab || mayLeave()) setTab(next)
  })
  // Listens to both events, as the address may change by a step in the history or by a new hash.
  // The cleanup needs the same function object that was added, hence the constant.
  useEffect(() => {
    const handleStep = () => follow()
    window.addEventListener('popstate', handleStep)
    window.addEventListener('hashchange', handleStep)
    return () => {
      window.removeEventListener('popstate', handleStep)
      window.removeEventListener('hashchange', handleStep)
    }
  }, [])
  function openTab(next: AdsHubTab) {
    const hash = `#adshub/${next}`
    // With the shell's own entry: a reload under a dialog takes page and marketplace from it.
    // That of a layer which has led here is taken over: Back shall not stop at it.
    const { lgModal, under: _address, ...entry } = { ...history.state }
    // Clicking the open tab adds no entry, so Back does not have to pass it twice.
    if (location.hash !== hash) history[lgModal ? 'replaceState' : 'pushState'](entry, '', hash)
    // pushState and replaceState fire neither popstate nor hashchange, so the state has to be set
    // here too. As a transition it keeps the old tab visible while the code of the new one loads.
    startTransition(() => setTab(next))
  }
  return { tab, openTab }
}

export default function AdsHubScreen({ setPage, lastPage }: ShellContext) {
  const { tab, openTab } = useTabInAddress()
  const { notice, toast } = useHubToast()
  const [days, setDays] = useState(30)
  const [project, setProject] = useState<AdProjectRecord | null>(null)
  const layer = useRef<HTMLDivElement>(null)
  // The position is counted over the same keys, in the same order, as the buttons drawn below.
  const tabBar = useCurrentInSight(keysOf(ADS_HUB_TABS).indexOf(tab))

  // A layout effect runs before the browser paints, so the hub does not flash up without its look.
  // What holdBodyClass returns is the cleanup that runs when the hub closes.
  useLayoutEffect(() => {
    openAdsLook()
    return holdBodyClass('ah-open')
  }, [])

  // Used by the tab bar and by the bodies themselves. The layer is the scrolling element and stays
  // mounted between tabs, so without the reset a new tab would open at the old scroll position.
  function go(next: AdsHubTab) {
    openTab(next)
    layer.current?.scrollTo(0, 0)
  }

  const Body = BODIES[tab]
  // The portal puts the layer directly under body, while context from the shell still reaches it.
  // The status element stays in place even without a notice, because screen readers announce
  // changes inside a region they already know.
  return createPortal(
    <>
      <div ref={layer} className="ah ah-look">
        <div className="ah-page">
          <header className="ah-top">
            <h1>
              <i>kordyx</i> Ads Hub
            </h1>
            <Button icon={ChevronLeft} title="Назад у CRM" onClick={() => setPage(lastPage)}>
              CRM
            </Button>
            <nav ref={tabBar} aria-label="Ads Hub">
              {keysOf(ADS_HUB_TABS).map((key) => (
                <button key={key} type="button" aria-current={key === tab} onClick={() => go(key)}>
                  {ADS_HUB_TABS[key]}
                </button>
              ))}
            </nav>
          </header>
          <div className="ah-spread ah-place">
            <span className="ah-label" data-ink="accent">{`[ ADS HUB / ${ADS_HUB_TABS[tab].toUpperCase()} ]`}</span>
            {tab === 'overview' ? (
              <PeriodSwitch periods={[7, 30, 90]} value={days} onChange={setDays} />
            ) : (
              <span className="ah-label">Режим «Експорт» · запуск в Ads Manager за інструкцією</span>
            )}
          </div>
          <Suspense fallback={<Loading />}>
            <Body go={go} toast={toast} onOpenProject={setProject} days={days} />
          </Suspense>
        </div>
        <div role="status">
          {notice && (
            <p className="ah-toast" data-bad={notice.bad}>
              {notice.text}
            </p>
          )}
        </div>
      </div>
      <LandingEditorHost project={project} onClose={() => setProject(null)} />
    </>,
    document.body,
  )
}
