/*
 * Draws one standard automation that is switched shop by shop, with a main switch for all of them
 * and a panel with a switch for each. Switching off by the main switch notes in user-scoped
 * storage which shops had it on, and switching on returns to those. Without such a note it turns
 * on all the shops that nothing blocks, asking first when several would begin to issue receipts. A
 * successful switch-on is followed by an offer about missed runs.
 */
import { userScopedKey } from '@/core/api/browserSession'
import { askFirst } from '@/core/askFirst'
import type { ShopRecord } from '@/core/shop'
import { readJson, writeJson } from '@/core/storage'
import { useCrmStatuses } from '@/orders/orderListData'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { LGToggle } from '@/ui_kit/LGToggle'
import { openList } from '@/ui_kit/openList'
import { usePromStatuses, useRoutines } from '../automationData'
import { useMissedRuns } from '../missedRuns'
import { OptionRow } from '../parts/pieces'
import { isRunning, RUN_NAMES } from '../runNames'
import {
  type AutoAcceptSettings,
  acceptMinutes,
  blockingText,
  isRoutineOn,
  type Requirement,
  type RoutineKey,
} from '../shopRoutines'
import type { ShopItem } from './catalogue'
import { acceptDelayText, carrierText } from './itemStates'
import { type ItemProps, StandardAutomationItem } from './StandardAutomationItem'

/**
 * The promise's value tells whether the change went through: switchOn looks for true among the
 * results, and switchOne goes on only after a truthy one.
 */
type SetRoutine = (key: RoutineKey, shop: ShopRecord, isOn: boolean) => Promise<unknown>

/**
 * The picked props are not read here but handed on to StandardAutomationItem as they are.
 */
interface Props extends Pick<ItemProps, 'state' | 'mobile' | 'nowhere'> {
  item: ShopItem
  shops: ShopRecord[]
}

/** Who turns it on again means those ФОПи that had it: the others may have been left out for a reason. */
const readSwitchedOff = () =>
  (readJson(userScopedKey('kx_routines_off')) ?? {}) as Partial<Record<RoutineKey, number[]>>
/**
 * Replaces the list of this routine and keeps those of the others. An empty list means there is
 * nothing to return to.
 */
const noteSwitchedOff = (key: RoutineKey, shops: readonly ShopRecord[]) =>
  writeJson(userScopedKey('kx_routines_off'), { ...readSwitchedOff(), [key]: shops.map(({ id }) => id) })

export function ShopAutomationItem({ item, shops, ...shared }: Props) {
  const { key, needs, sub } = item
  const isAccepting = key === 'auto_accept'
  // React needs hooks called on every render, so instead of a condition around them, both status
  // hooks are told whether this item is the accepting one.
  const promStatuses = usePromStatuses(isAccepting)
  const { statuses } = useCrmStatuses(isAccepting)
  const { change, error } = useRoutines({ otherwise: 'Не вдалося змінити' })

  const missed = useMissedRuns()
  const set: SetRoutine = (routine, shop, enabled) => change(routine, shop, { enabled })
  // For the main routine its sub-routine is offered too; for any other key, only that one. The
  // offers are awaited in turn, so the second starts after the first has finished. Routines
  // without a name in RUN_NAMES are skipped.
  async function offerMissed(routine = key) {
    const turned = routine === key ? [key, sub?.key] : [routine]
    for (const one of turned) if (one && isRunning(one)) await missed.offer(RUN_NAMES[one])
  }
  async function switchOff() {
    // Only shops where it is on are noted and changed. Noting all of them would make the next
    // switch-on reach shops that never had it.
    const on = shops.filter((shop) => isRoutineOn(shop, key))
    noteSwitchedOff(key, on)
    await Promise.all(on.map((shop) => set(key, shop, false)))
  }
  async function switchOn() {
    // Shops that lack a requirement are left out, even if the note names them.
    const open = shops.filter((shop) => !blockingText(shop, needs))
    const again = open.filter(({ id }) => readSwitchedOff()[key]?.includes(id))
    // With A, B and C open and A and B noted, only A and B are switched on, and no question is
    // asked. With no note all three are meant, and a routine that needs the fiscal register asks
    // first.
    const meant = again.length > 0 ? again : open
    // It may have been switched off by a colleague, for one ФОП alone: no receipt can be taken back.
    const isSure = again.length > 0 || open.length < 2 || !needs?.includes('fiscal')
    const question = {
      title: `Видавати чеки від усіх ФОПів: ${open.map(({ name }) => name).join(', ')}?`,
      text: 'Окремі ФОПи вмикаються в «Налаштувати».',
      verb: 'Увімкнути для всіх',
    }
    if (!isSure && !(await askFirst(question))) return
    // The shops are changed in parallel, and one success is enough to go on; the note is kept only
    // if none succeeded.
    const done = await Promise.all(meant.map((shop) => set(key, shop, true)))
    // After a failure he presses again, and means the same ones.
    if (!done.includes(true)) return
    // The note is used up: from now on the shops' own flags tell where it is on.
    noteSwitchedOff(key, [])
    await offerMissed()
  }
  // Serves the main routine and its sub-routine. Switching the sub-routine leaves the note alone,
  // since the note is about the main one.
  async function switchOne(routine: RoutineKey, shop: ShopRecord, isOn: boolean) {
    // From here on he chooses ФОП by ФОП.
    if (routine === key) noteSwitchedOff(key, [])
    if ((await set(routine, shop, isOn)) && isOn) await offerMissed(routine)
  }
  // The sub-routine's switch appears only while the main one is on in that shop. Accept settings
  // go straight to change without an enabled field, so choosing a time or a status doesn't touch
  // the switch.
  const rows = shops.map((shop) => (
    <div key={shop.id} className="auto-box">
      <ShopSwitch shop={shop} routine={{ key, needs, title: shop.name }} onSet={switchOne} />
      {isAccepting && (
        <AcceptSettings
          shop={shop}
          atProm={promStatuses?.[shop.id] ?? []}
          own={statuses}
          onChange={(settings) => change(key, shop, settings)}
        />
      )}
      {sub && isRoutineOn(shop, key) && <ShopSwitch isSub shop={shop} routine={sub} onSet={switchOne} />}
    </div>
  ))
  // A description without these placeholders stays as it is. Each replace fills only the first
  // occurrence, so a placeholder may stand once in a text.
  const desc = item.desc.replace('{хв}', acceptDelayText(shops)).replace('{перевізник}', carrierText(shops))
  // A single shop with no sub-routine and no accept settings gets no panel: the main switch
  // already does all there is to do.
  return (
    <StandardAutomationItem
      {...shared}
      item={{ ...item, desc }}
      error={error}
      onSwitch={(isOn) => (isOn ? switchOn() : switchOff())}
      panel={
        (shops.length > 1 || sub || isAccepting) && (
          <div className="auto-stack">
            <AccountFieldset>{rows}</AccountFieldset>
          </div>
        )
      }
    />
  )
}

interface SwitchProps {
  shop: ShopRecord
  routine: { key: RoutineKey; title: string; needs?: readonly Requirement[] }
  isSub?: boolean
  onSet: SetRoutine
}
/** A blocked shop can always be switched off. */
function ShopSwitch({ shop, routine: { key, title, needs }, isSub, onSet }: SwitchProps) {
  const isOn = isRoutineOn(shop, key)
  const block = isOn ? null : blockingText(shop, needs)
  return (
    <div className="auto-head" data-sub={isSub || undefined}>
      <div>
        {isSub ? title : <b>{title}</b>}
        {block && <span className="kx-hint"> · {block}</span>}
      </div>
      <LGToggle on={isOn} disabled={Boolean(block)} ariaLabel={title} onChange={(next) => onSet(key, shop, next)} />
    </div>
  )
}

/**
 * The values are minutes kept as strings for the segments and turned back into numbers on change:
 * '60' is reported as { minutes: 60 }.
 */
const AUTO_ACCEPT_MINUTES = [
  ['5', '5 хв'],
  ['10', '10'],
  ['15', '15'],
  ['20', '20'],
  ['30', '30'],
  ['60', '1 год'],
] as const
const PROM_STATUS = 'Після прийняття ставити в Prom статус'
const OWN_STATUS = 'Після прийняття ставити мій статус'

interface AcceptProps {
  shop: ShopRecord
  atProm: readonly { code: string; name: string }[]
  own: readonly { id: number; name: string }[]
  onChange: (settings: AutoAcceptSettings) => void
}
/**
 * Each control reports its own field alone. The empty option becomes null, which clears the
 * status, while a field left undefined would not be written: Number('') is 0, and 0 || null gives
 * null. A status list that is empty or still loading hides its row.
 */
const AcceptSettings = ({ shop, atProm, own, onChange }: AcceptProps) => (
  <div className="auto-stack auto-wide-captions">
    <OptionRow caption="Приймати, якщо ви не прийняли за">
      <GlassSeg<string>
        size="sm"
        options={AUTO_ACCEPT_MINUTES}
        value={String(acceptMinutes(shop))}
        onChange={(minutes) => onChange({ minutes: Number(minutes) })}
      />
    </OptionRow>
    {atProm.length > 0 && (
      <OptionRow caption={PROM_STATUS}>
        <select
          className="kx-input"
          aria-label={PROM_STATUS}
          value={shop.auto_accept_prom_status ?? ''}
          onKeyDown={openList}
          onChange={({ target }) => onChange({ prom_status: target.value || null })}
        >
          <option value="">Прийнято</option>
          {atProm.map(({ code, name }) => (
            <option key={code} value={code}>
              {name}
            </option>
          ))}
        </select>
      </OptionRow>
    )}
    {own.length > 0 && (
      <OptionRow caption={OWN_STATUS}>
        <select
          className="kx-input"
          aria-label={OWN_STATUS}
          value={shop.auto_accept_crm_status_id ?? ''}
          onKeyDown={openList}
          onChange={({ target }) => onChange({ crm_status_id: Number(target.value) || null })}
        >
          <option value="">Не ставити</option>
          {own.map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </select>
      </OptionRow>
    )}
  </div>
)
