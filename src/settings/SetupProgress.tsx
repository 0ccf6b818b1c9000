/*
 * Turns the shops and their connected channels into a checklist with a percentage. One marketplace
 * item comes from the channels, the rest from flags on the shop records, and the card vanishes
 * without shops or at 100%.
 */
import { Check } from 'lucide-react'
import { marketStep, type ShopRecord, useConnectedChannels, useShops } from '@/core/shop'
import { ProgressBar } from '@/ui_kit/charts/ProgressBar'
import './SetupProgress.css'

const SETUP_ITEMS: { label: string; isDoneBy: (shop: ShopRecord) => boolean }[] = [
  { label: 'Нова Пошта — для виписки ТТН', isDoneBy: (shop) => shop.has_np },
  { label: 'Telegram-сповіщення про замовлення', isDoneBy: (shop) => shop.has_telegram_bot },
  { label: 'Фіскалізація чеків', isDoneBy: (shop) => shop.has_fiscal },
  { label: 'SMS-розсилки клієнтам', isDoneBy: (shop) => shop.has_sms },
]

/** How far the account's connections are set up, over all its shops; gone once all is done. */
export function SetupProgress() {
  const { shops = [] } = useShops()
  const channels = useConnectedChannels()
  // One shop is enough to tick an item, and different shops may tick different ones: delivery set
  // up in one and SMS in another count as two.
  const items = [
    { label: `Маркетплейс підключено (${marketStep(channels)})`, isDone: channels.length > 0 },
    ...SETUP_ITEMS.map(({ label, isDoneBy }) => ({ label, isDone: shops.some(isDoneBy) })),
  ]
  // Items weigh the same: with five of them, two done give 40 and four give 80.
  const percent = Math.round((items.filter(({ isDone }) => isDone).length / items.length) * 100)
  if (shops.length === 0 || percent === 100) return null
  return (
    <section className="kx-card setup-progress">
      <header>
        <h3>Налаштування акаунта</h3>
        <b>{`${percent}%`}</b>
      </header>
      <ProgressBar pct={percent} color="rgb(var(--lg-accent))" />
      <ul>
        {items.map(({ label, isDone }) => (
          <li key={label} data-done={isDone || undefined}>
            <span>{isDone && <Check size={12} aria-label="Готово" />}</span>
            {label}
          </li>
        ))}
      </ul>
    </section>
  )
}
