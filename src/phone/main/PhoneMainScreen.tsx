import { ScanLine, Truck } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { refreshKeys } from '@/core/api/reads'
import { whileBusy } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { readText, writeText } from '@/core/storage'
import { useDayTurns } from '@/core/useDayTurns'
import { closeTopLayer } from '@/ui_kit/layers'
import { useGoBack } from '../backButton'
import { RoundButton, StateNote } from '../controls'
import type { TappedNotification } from '../notifications/pushData'
import { routeNotification } from '../notifications/routeNotification'
import { OrdersTab } from '../orders_tab/OrdersTab'
import { SelectionBar } from '../orders_tab/SelectionBar'
import { useOrdersView } from '../orders_tab/useOrdersView'
import { useStockView } from '../stock_tab/useStockView'
import { ALL_CHATS, type TaskView } from '../vocab'
import { useCounters } from './counters'
import { HeroCard } from './HeroCard'
import { LaterSheets } from './LaterSheets'
import { ChatsTab, OverviewTab, StockTab, TasksTab } from './laterParts'
import { OfflineBanner } from './OfflineBanner'
import { PhoneTabBar } from './PhoneTabBar'
import { PullToRefresh } from './PullToRefresh'
import { type Phone, PhoneContext, type PhoneTab, usePhone } from './phoneContext'
import { chosenOf, type ShopChoice, type ShopEntries } from './shopChoice'
import { useSheets } from './useSheets'
import './main.css'

/** In the order in which a member is led to the first that he may see. */
const TAB_TITLES = { orders: 'Замовлення', overview: 'Огляд', chats: 'Чати', stock: 'Склад', tasks: 'Задачі' }
const TABS = Object.keys(TAB_TITLES) as PhoneTab[]
const TAB_READS = ['/api/orders', '/api/master-stock', '/api/kpi', '/api/sales', '/api/chats', '/api/tasks']
const SPINS_MS = 700

function refreshTabs() {
  void refreshKeys(...TAB_READS)
  return new Promise<void>((done) => setTimeout(done, SPINS_MS))
}

interface Props extends Pick<Phone, 'user' | 'perm' | 'theme' | 'setTheme'> {
  entries: ShopEntries
  notification: TappedNotification
  /** By the lock or the sign-in. */
  isCovered: boolean
}

export function PhoneMainScreen({ entries, notification, isCovered, ...session }: Props) {
  const { perm, user } = session
  // Its header and all lists speak of "today".
  useDayTurns()
  const [wantedTab, setTab] = useState<PhoneTab>('orders')
  const [choice, setChoice] = useState<ShopChoice>(() => ({
    shopId: entries[0].id,
    mp: undefined,
    isAll: readText('kx_all_mp') === '1',
    direction: [0, 0],
  }))
  const [period, setPeriod] = useState('30d')
  const [chatFilter, setChatFilter] = useState(ALL_CHATS)
  const [taskView, setTaskView] = useState<TaskView>('open')

  const openTab = [wantedTab, ...TABS].find(perm.can)
  const tab = openTab ?? wantedTab
  const { entry, marketplace } = chosenOf(entries, choice)
  const sheets = useSheets()
  const orders = useOrdersView(entry.id, marketplace, openTab === 'orders')
  const stock = useStockView()
  const counters = useCounters(perm, Boolean(sheets.shown.support))
  const views = { orders, stock, setChatFilter, setTaskView }
  function handleChoice(next: ShopChoice) {
    writeText('kx_all_mp', next.isAll ? '1' : '0')
    setChoice(next)
  }
  const everything = { ...choice, shopId: entries[0].id, isAll: true }
  const all = chosenOf(entries, everything)
  const isAllShown = all.entry === entry && all.marketplace === marketplace
  const showEverything = isAllShown ? undefined : () => handleChoice(everything)
  const chosen = { entry, marketplace, showEverything }
  const phone: Phone = { ...session, tab, setTab, ...chosen, ...views, sheets, counters }

  useGoBack(() => {
    if (isCovered) return false
    if (closeTopLayer()) return true
    if (orders.selection) orders.setSelection(null)
    else if (tab !== (TABS.find(perm.can) ?? tab)) setTab('orders')
    else return false
    return true
  })

  // Behind the lock or the sign-in it waits.
  const tapped = user && !isCovered && notification.tapped
  const handleTapped = useEffectEvent(() => {
    notification.onTaken()
    // Whoever comes back by it may also come back to a new build, and the reload for that would lose the tap.
    if (tapped) whileBusy(routeNotification(tapped, phone)).catch(() => {})
  })
  useEffect(() => {
    if (tapped) handleTapped()
  }, [tapped])

  return (
    <PhoneContext value={phone}>
      <div className="ph-main" inert={isCovered}>
        <Header />
        {tab !== 'chats' && tab !== 'stock' && <HeroCard entries={entries} choice={choice} onChange={handleChoice} />}
        <PullToRefresh key={tab} onRefresh={refreshTabs}>
          {openTab === 'overview' && <LazyPart part={OverviewTab} period={period} onPeriodChange={setPeriod} />}
          {openTab === 'orders' && <OrdersTab />}
          {openTab === 'chats' && <LazyPart part={ChatsTab} filter={chatFilter} onFilter={setChatFilter} />}
          {openTab === 'stock' && <LazyPart part={StockTab} />}
          {openTab === 'tasks' && <LazyPart part={TasksTab} view={taskView} onView={setTaskView} />}
          {!openTab && <StateNote>Немає доступу до цього розділу. Усе, що вам відкрито, є в меню.</StateNote>}
        </PullToRefresh>
        {orders.selection && <SelectionBar selection={orders.selection} />}
        <PhoneTabBar />
      </div>
      <LaterSheets />
      <OfflineBanner />
    </PhoneContext>
  )
}

function Header() {
  const { tab, sheets, perm } = usePhone()
  const today = new Date().toLocaleDateString('uk-UA', { weekday: 'long', day: 'numeric', month: 'long' })
  return (
    <header className="ph-head">
      <div className="ph-grow">
        <p>{today}</p>
        <h1>{TAB_TITLES[tab]}</h1>
      </div>
      {tab === 'stock' && (
        <>
          <RoundButton label="Товар у дорозі" onPress={() => sheets.open('incoming', true)}>
            <Truck size={19} aria-hidden />
          </RoundButton>
          {perm.act('stock_edit') && (
            <RoundButton label="Сканер приймання" onPress={() => sheets.open('scanIntake', true)}>
              <ScanLine size={19} aria-hidden />
            </RoundButton>
          )}
        </>
      )}
    </header>
  )
}
