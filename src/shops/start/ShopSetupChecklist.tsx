/*
 * Shows how far a shop's setup has come, as a count, a bar and a list of rows with hints for those
 * not done. It reads the shop and the name from its props and the onboarding state from a hook. It
 * stays hidden while that state is unknown, while the onboarding itself still leads the seller,
 * and once the shop has both a market and has_np.
 */
import { Check, Circle } from 'lucide-react'
import { onboardingProgress } from '@/assistant/onboarding'
import { useOnboarding } from '@/assistant/onboardingData'
import { shownAddress } from '@/core/outside'
import { channelsOfShop, marketStep, type ShopRecord } from '@/core/shop'
import { CARRIERS } from '@/core/vocab/carriers'
import './setup.css'

interface Props {
  /** null while it is being made. */
  shop: ShopRecord | null
  /**
   * Judged apart from the shop, so this row can be ticked while shop is still null.
   */
  name: string
}

/** What a shop still lacks for orders, waybills and alerts to come by themselves. */
export function ShopSetupChecklist({ shop, name }: Props) {
  const { data: onboarding, error } = useOnboarding()
  const progress = onboarding && onboardingProgress(onboarding)
  // With 2 of 5 onboarding steps done an eligible seller is still led and this list stays away; at
  // 5 of 5 it may appear.
  const isLed = onboarding?.eligible && progress && progress.done < progress.total
  const channels = shop ? channelsOfShop(shop) : []
  const hasMarket = channels.length > 0
  // Until that is known the list would come and go.
  const isKnown = Boolean(onboarding || error)
  // When onboarding failed to load, error makes it known and the list can show. The name and the
  // sender alone do not keep the list up: a market and has_np are enough to hide it.
  if (!isKnown || isLed || (hasMarket && shop?.has_np)) return null

  // The has_np flags are undefined while there is no shop, which counts as not done. Labels serve
  // as React keys below, so they must differ.
  const items = [
    { label: 'Назва ФОПа', isDone: name.trim() !== '' },
    {
      label: marketStep(channels),
      isDone: hasMarket,
      hint: 'Токен Prom чи Розетки — нижче, у картках майданчиків',
    },
    {
      label: 'Нова Пошта ключ',
      isDone: shop?.has_np,
      hint: `${shownAddress(CARRIERS.nova_poshta.cabinet)} → Налаштування → API ключ`,
    },
    { label: 'Відправник НП', isDone: shop?.has_np_sender, hint: 'Кнопка «Відправник» у картці НП' },
  ]
  // With the name and a market in place this is 2 of 4, and the bar is 50% wide.
  const done = items.filter(({ isDone }) => isDone).length
  return (
    <section className="setup-box" aria-label="Налаштування ФОПа">
      <header>
        <h3>Налаштування ФОПа</h3>
        <span className="kx-tnum" data-complete={done === items.length}>
          <b>{done}</b> / {items.length}
        </span>
      </header>
      <p>Заповни всі поля — після цього замовлення, ТТН і алерти підтягнуться автоматично</p>
      <div className="setup-bar" data-complete={done === items.length}>
        <div style={{ width: `${(done / items.length) * 100}%` }} />
      </div>
      <ul>
        {items.map(({ label, isDone, hint }) => (
          <li key={label} data-done={Boolean(isDone)}>
            {isDone ? <Check size={15} strokeWidth={2.6} /> : <Circle size={15} strokeWidth={1.8} />}
            <span>
              <b>{label}</b>
              {!isDone && hint && ` · ${hint}`}
            </span>
          </li>
        ))}
      </ul>
    </section>
  )
}
