import {
  ArrowRight,
  Check,
  CircleCheck,
  Clock3,
  LoaderCircle,
  type LucideIcon,
  Package,
  ShoppingBag,
  Store,
} from 'lucide-react'
import { useOnboarding } from '@/assistant/onboardingData'
import { type FirstSyncInfo, sendEvent } from '@/core/events'
import { formatNumber } from '@/core/format'
import { useCoversPage } from '@/core/pageCover'
import type { PageKey } from '@/core/shell'
import { BrandLogo } from '@/ui_kit/BrandLogo'
import { BrandSign } from '@/ui_kit/BrandMark'
import { Button } from '@/ui_kit/Button'
import { StartScreen } from './start/StartScreen'
import { useRunningSyncs } from './start/startData'
import { useRising } from './start/useRising'

const EVERY = 4_000

interface Props {
  info: FirstSyncInfo
  onDone: (page?: PageKey) => void
}
/** The first orders and products of a new shop, while they arrive: in place of whatever page is open. */
export default function FirstSyncProgress({ info, onDone }: Props) {
  useCoversPage()
  const onboarding = useOnboarding(EVERY).data
  const { orders = 0, products = 0 } = onboarding?.context ?? {}
  const running = useRunningSyncs(EVERY)
  const isRunning = (kind: 'orders' | 'products') => running.some(({ entity }) => entity.includes(kind))
  const toOverview = () => onDone('overview')

  if (info.module)
    return (
      <StartScreen className="start-middle">
        <section className="start-card start-arrivals">
          <h1>Магазин створено</h1>
          <p>
            Залишився модуль для {info.label}: напишіть у підтримку «Потрібен модуль OpenCart» — надішлемо файл і
            допоможемо встановити. Після встановлення замовлення й скасування з сайту надходитимуть самі.
          </p>
          <div className="start-ways">
            <Button size="lg" kind="primary" onClick={() => sendEvent('open-support')}>
              Написати в підтримку
            </Button>
            <Button size="lg" onClick={toOverview}>
              Далі, на Огляд
            </Button>
          </div>
        </section>
      </StartScreen>
    )

  const label = info.label || 'майданчика'
  const isFast = info.mkt === 'prom' || info.mkt === 'rozetka'
  const isComplete = orders > 0 && !isRunning('orders') && !isRunning('products')
  return (
    <StartScreen className="start-middle">
      <section className="start-card start-arrivals">
        <p className="start-connected">
          <CircleCheck size={17} strokeWidth={2.1} />
          {label} підключено
        </p>
        <h1>{orders > 0 ? 'Ось ваші замовлення' : 'Тягнемо замовлення й товари…'}</h1>
        <p>
          {isFast
            ? 'Перші замовлення й товари — за хвилину-дві. Історія за рік докачується у фоні 15–30 хвилин, працювати можна вже зараз.'
            : `Замовлення з ${label} зʼявляться протягом 15 хвилин — прийдуть самі. Працювати можна вже зараз.`}
        </p>
        <div className="start-flow" aria-hidden="true">
          <BrandLogo brand={info.mkt} icon={Store} size={44} radius={13} />
          <div className="start-bar" data-complete={isComplete} />
          <BrandSign size={44} />
        </div>
        <dl className="start-counts">
          <Arriving icon={ShoppingBag} name="Замовлення" count={onboarding && orders} isRunning={isRunning('orders')} />
          <Arriving icon={Package} name="Товари" count={onboarding && products} isRunning={isRunning('products')} />
        </dl>
        <div className="start-ways">
          <Button size="lg" kind="primary" onClick={() => onDone('orders')}>
            {orders > 0 ? 'Відкрити замовлення' : 'Перейти до замовлень'}
            <ArrowRight size={16} strokeWidth={2} />
          </Button>
          <Button size="lg" onClick={toOverview}>
            На Огляд
          </Button>
        </div>
      </section>
    </StartScreen>
  )
}

interface ArrivingProps {
  icon: LucideIcon
  name: string
  /** None before the first answer. */
  count: number | undefined
  isRunning: boolean
}
function Arriving({ icon: Icon, name, count, isRunning }: ArrivingProps) {
  const shown = useRising(count ?? 0)
  const state = isRunning ? 'running' : count ? 'here' : 'waiting'
  return (
    <div>
      <dt>
        <Icon size={18} strokeWidth={1.8} />
        {name}
      </dt>
      <dd>
        <b className="kx-tnum">{formatNumber(count && shown, 0)}</b>
        <span data-state={state}>
          {state === 'running' && <LoaderCircle size={14} strokeWidth={2.2} className="kx-spin" />}
          {state === 'here' && <Check size={14} strokeWidth={2.4} />}
          {state === 'waiting' && <Clock3 size={14} strokeWidth={2} />}
          {{ running: 'тягнемо…', here: 'уже є', waiting: 'чекаємо' }[state]}
        </span>
      </dd>
    </div>
  )
}
