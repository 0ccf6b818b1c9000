/*
 * Draws the phone's main menu from the user's permissions, the shared counters and the state of
 * the device. Most entries close the menu first and then switch the tab, open a sheet or leave an
 * impersonation. Logging out, the biometric lock, theme and currency are handled without closing
 * it. The sheets themselves are mounted elsewhere: the menu only puts their names into the shared
 * `sheets` state.
 */
import {
  Bell,
  Briefcase,
  ChartColumn,
  Headset,
  ListChecks,
  LockKeyhole,
  LogOut,
  type LucideIcon,
  Moon,
  Package,
  Sun,
  Tag,
  UserRound,
  Users,
  Wallet,
} from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useCurrency } from '@/core/currency'
import { removeKey, writeText } from '@/core/storage'
import { mayReload } from '@/core/unsaved'
import { BottomSheet } from '../BottomSheet'
import { Chip, SectionLabel, type Tone } from '../controls'
import { clearSupportUnread } from '../main/counters'
import { usePhone } from '../main/phoneContext'
import type { PlainSheet } from '../main/useSheets'
import { haptic } from '../native'
import { usePushPermission } from '../notifications/pushData'
import { isBiometricLockOn, useBiometry, verifyBiometric } from '../session/lock'
import { actedForEmail, leaveImpersonation, phoneLogout } from '../session/phoneSession'
import './menu.css'

export function PhoneMenu({ onClose }: { onClose: () => void }) {
  const { perm, user, tab, setTab, sheets, counters } = usePhone()
  const [pushPermission] = usePushPermission()
  const actedFor = actedForEmail()
  // Either permission is enough for the catalogue entry. The section label uses the same value, so
  // the two appear together.
  const maySell = perm.can('catalog') || perm.can('pos')

  // Builds a press handler and runs nothing by itself. The menu closes before the action, so a
  // sheet opened by the action is added to a state from which the menu is already gone.
  const leaving = (action: () => void) => () => {
    haptic()
    onClose()
    action()
  }
  // Takes only sheets that open without a subject, which is why `true` is the whole payload. A
  // sheet that needs a record cannot be passed here.
  const opening = (sheet: PlainSheet) => leaving(() => sheets.open(sheet, true))
  // The cached unread count is set to 0 at once, so the badge does not wait for the next poll,
  // which may be 30 seconds away.
  function openSupport() {
    void clearSupportUnread()
    sheets.open('support', true)
  }
  // Does not go through `leaving`, so the menu is still open if the user says no. `mayReload` is
  // asked only after a yes, and both must agree before the logout starts.
  function handleLogout() {
    haptic(true)
    if (confirm('Вийти з акаунта?') && mayReload()) phoneLogout()
  }

  // The conditions of the first two section labels repeat those of the entries under them. An
  // entry added with a new permission needs it in the label's condition too, or it can appear
  // without a heading. The settings label has no condition, because some of its entries are shown
  // to everyone.
  return (
    <BottomSheet isBare label="Меню" className="ph-menu" onClose={onClose}>
      {(perm.can('tasks') || maySell || perm.can('customers')) && <SectionLabel>Робота</SectionLabel>}
      {perm.can('tasks') && (
        <Entry icon={ListChecks} label="Задачі" isCurrent={tab === 'tasks'} onPress={leaving(() => setTab('tasks'))}>
          <Badge count={counters.tasks?.open} tone={counters.tasks?.overdue ? 'red' : 'accent'} />
        </Entry>
      )}
      {maySell && <Entry icon={Tag} label="Каталог і продаж у точці" onPress={opening('catalogue')} />}
      {perm.can('customers') && <Entry icon={Users} label="Покупці" onPress={opening('customers')} />}

      {(perm.canSeeBank || perm.act('finance')) && <SectionLabel>Гроші</SectionLabel>}
      {perm.act('finance') && (
        <Entry icon={ChartColumn} label="Фінанси" onPress={opening('finance')}>
          <small>прибуток і витрати</small>
        </Entry>
      )}
      {perm.canSeeBank && <Entry icon={Wallet} label="Баланси банків" onPress={opening('balances')} />}

      <SectionLabel>Налаштування</SectionLabel>
      {!perm.isSub && <Entry icon={Briefcase} label="ФОПи і автоматизація" onPress={opening('automation')} />}
      {perm.can('stock') && <Entry icon={Package} label="Налаштування складу" onPress={opening('stockSettings')} />}
      <Entry icon={Bell} label="Сповіщення" onPress={opening('notifications')}>
        {pushPermission && <OnOrOff isOn={pushPermission === 'granted'} />}
      </Entry>
      <LockEntry />
      <Entry icon={UserRound} label="Змінити пароль" onPress={opening('password')} />
      <ThemeAndCurrency />

      <hr className="ph-rule" />
      <Entry icon={Headset} label="Підтримка" onPress={leaving(openSupport)}>
        <Badge count={counters.supportUnread} tone="red" />
      </Entry>
      {user?.is_superadmin && (
        <Entry icon={UserRound} tone="accent" label="Адмін · Увійти як юзер" onPress={opening('impersonate')} />
      )}
      {actedFor && (
        <Entry icon={LogOut} tone="amber" label={`Ви як ${actedFor} · Вийти`} onPress={leaving(leaveImpersonation)} />
      )}
      <Entry icon={LogOut} tone="red" label="Вийти" onPress={handleLogout} />
    </BottomSheet>
  )
}

interface EntryProps {
  icon: LucideIcon
  label: string
  tone?: Tone
  isCurrent?: boolean
  onPress: () => void
  children?: ReactNode
}
/**
 * A given `tone` wins over the accent of the current entry, as the default applies only when none
 * is passed. `children` go to the right of the label, which is where badges and on/off texts sit.
 */
function Entry({
  icon: Icon,
  label,
  isCurrent,
  tone = isCurrent ? 'accent' : undefined,
  onPress,
  children,
}: EntryProps) {
  return (
    <button
      type="button"
      className={tone ? 'ph-menu-entry ph-ink' : 'ph-menu-entry'}
      data-tone={tone}
      aria-current={isCurrent ? 'page' : undefined}
      onClick={onPress}
    >
      <Icon size={20} strokeWidth={1.8} aria-hidden />
      <span className="ph-grow">{label}</span>
      {children}
    </button>
  )
}

/**
 * Zero and undefined both draw nothing, so a count that is still loading, or that the user may not
 * read, looks the same as no count.
 */
function Badge({ count, tone }: { count: number | undefined; tone: Tone }) {
  if (!count) return null
  return (
    <span className="ph-pill" data-tone={tone}>
      {count}
    </span>
  )
}

function OnOrOff({ isOn }: { isOn: boolean }) {
  if (!isOn) return <small>Вимкнено</small>
  return (
    <small className="ph-ink" data-tone="green">
      Увімкнено
    </small>
  )
}

/**
 * Draws nothing until `useBiometry` gives a label, so a device without biometry gets no entry. The
 * hooks stand before that early return because React needs them called in the same order on each
 * render.
 */
function LockEntry() {
  const label = useBiometry()?.label
  const [isOn, setOn] = useState(isBiometricLockOn)
  if (!label) return null
  // Switching on writes the flag only after the verification succeeds; a refusal or failure is
  // swallowed and leaves storage untouched. Switching off just removes the key.
  const handlePress = async () => {
    haptic()
    if (isOn) removeKey('kx_bio_lock')
    else
      await verifyBiometric(label).then(
        () => writeText('kx_bio_lock', '1'),
        () => {},
      )
    // Asks again instead of flipping the state: after a cancelled verification the entry still
    // says off, although it was pressed.
    setOn(isBiometricLockOn())
  }
  return (
    <Entry icon={LockKeyhole} label={`Вхід за ${label}`} onPress={handlePress}>
      <OnOrOff isOn={isOn} />
    </Entry>
  )
}

/**
 * One row with two pairs of chips. The theme comes from the phone context and the currency from
 * its own hook. Neither choice closes the menu, so the result can be seen and changed back at
 * once.
 */
function ThemeAndCurrency() {
  const { theme, setTheme } = usePhone()
  const { currency, setCurrency } = useCurrency()
  const Icon = theme === 'dark' ? Moon : Sun
  return (
    <div className="ph-menu-entry">
      <Icon size={20} strokeWidth={1.8} aria-hidden />
      <span className="ph-grow">Тема і валюта</span>
      <span className="ph-menu-pair">
        <Chip aria-label="Темна тема" isOn={theme === 'dark'} onPress={() => setTheme('dark')}>
          <Moon size={16} aria-hidden />
        </Chip>
        <Chip aria-label="Світла тема" isOn={theme === 'light'} onPress={() => setTheme('light')}>
          <Sun size={16} aria-hidden />
        </Chip>
      </span>
      <span className="ph-menu-pair">
        <Chip isOn={currency === 'UAH'} onPress={() => setCurrency('UAH')}>
          ₴
        </Chip>
        <Chip isOn={currency === 'USD'} onPress={() => setCurrency('USD')}>
          $
        </Chip>
      </span>
    </div>
  )
}
