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
import { useChoices } from '@/core/api/useChoices'
import { playClickTick } from '@/core/sound'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { LGToggle } from '@/ui_kit/LGToggle'
import { alertKey, setNotifyPref } from '../notifyData'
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
  const { shown, choose, error } = useChoices()
  function flip(key: NotifyKey, isOn: boolean) {
    playClickTick()
    void choose(alertKey(key), isOn, (last) => setNotifyPref(key, last))
  }
  return (
    <AccountFieldset>
      {TELEGRAM_ALERT_EVENTS.map(([key, icon, title, hint]) => {
        const isOn = shown(alertKey(key), Boolean(prefs[key]))
        return (
          <label key={key} htmlFor={id + key} className="auto-head">
            <ItemIconBox icon={icon} isOn={isOn} />
            <div>
              <b>{title}</b>
              <p className="kx-hint">{hint}</p>
            </div>
            <LGToggle id={id + key} on={isOn} ariaLabel={title} onChange={(next) => flip(key, next)} />
          </label>
        )
      })}
      <ErrorNote error={error} />
    </AccountFieldset>
  )
}
