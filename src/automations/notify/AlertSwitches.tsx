import {
  ChartColumn,
  type LucideIcon,
  MessagesSquare,
  PackageOpen,
  RefreshCwOff,
  ShoppingBag,
  Sunrise,
  Wallet,
} from 'lucide-react'
import { useId } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { playClickTick } from '@/core/sound'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { setNotifyPref } from '../notifyData'
import { ItemIconBox } from '../parts/pieces'
import type { NotifyKey, NotifyPrefs } from '../records'

const TELEGRAM_ALERT_EVENTS: [key: NotifyKey, icon: LucideIcon, title: string, hint: string][] = [
  ['notify_new_orders', ShoppingBag, 'Нові замовлення', 'Миттєво коли приходить замовлення'],
  ['notify_new_chat_messages', MessagesSquare, 'Нові повідомлення у чаті', 'Коли клієнт пише на Prom/Розетка'],
  ['notify_out_of_stock', PackageOpen, 'Товар закінчився', 'Коли залишок став 0'],
  ['notify_low_stock_digest', Sunrise, 'Дайджест низьких залишків', 'Щодня о 9:00 — що закінчується'],
  ['notify_daily_report', ChartColumn, 'Денний звіт', 'Щодня о 20:00 — підсумки дня'],
  ['notify_sync_errors', RefreshCwOff, 'Помилки синхронізації', 'Коли синк впав з помилкою'],
  ['notify_low_balance', Wallet, 'Мало грошей на балансі Розетки', 'Баланс для комісій закінчується'],
]

export function AlertSwitches({ prefs }: { prefs: NotifyPrefs }) {
  const id = useId()
  const { write, error } = useWrite()
  function flip(key: NotifyKey, isOn: boolean) {
    playClickTick()
    void write(() => setNotifyPref(key, isOn), { key, isChoice: true })
  }
  return (
    <AccountFieldset>
      {TELEGRAM_ALERT_EVENTS.map(([key, icon, title, hint]) => (
        <label key={key} htmlFor={id + key} className="auto-head">
          <ItemIconBox icon={icon} isOn={Boolean(prefs[key])} />
          <div>
            <b>{title}</b>
            <p className="kx-hint">{hint}</p>
          </div>
          <LGToggle id={id + key} on={Boolean(prefs[key])} ariaLabel={title} onChange={(isOn) => flip(key, isOn)} />
        </label>
      ))}
      <ErrorNote error={error} />
    </AccountFieldset>
  )
}
