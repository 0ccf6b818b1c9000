import { useChoices } from '@/core/api/useChoices'
import { askFirst } from '@/core/askFirst'
import { pluralUk } from '@/core/format'
import { canDo } from '@/core/rights'
import { type ShopRecord, useShops } from '@/core/shop'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { presetKey, switchPreset, useRoutines, useStandardStatus } from '../automationData'
import { countSentByItself } from '../autoWaybill'
import { useMissedRuns } from '../missedRuns'
import { NotificationChannels } from '../NotificationChannels'
import { alertKey, setNotifyPref, useHasNotifyChannel, useNotifyPrefs } from '../notifyData'
import type { StandardAutomationsStatus, StandardPresetRecord } from '../records'
import { RUN_NAMES } from '../runNames'
import { activeShops } from '../shopRoutines'
import { BlackBoxSettings } from './BlackBoxSettings'
import { type NotifyItem, type PresetItem, STANDARD_AUTOMATIONS, type StandardItem } from './catalogue'
import { type ItemState, lackOf, presetState, shopState } from './itemStates'
import { PresetPanel, usePresetForm, WaybillSummary } from './PresetPanel'
import { ShopAutomationItem } from './ShopAutomationItem'
import { type ItemProps, StandardAutomationItem } from './StandardAutomationItem'

export function StandardAutomations({ mobile }: { mobile: boolean }) {
  const status = useStandardStatus()
  const { shops, error, mutate } = useShops()
  const read = {
    data: status.data && shops && { status: status.data, shops: activeShops(shops) },
    error: status.error ?? error,
    mutate: () => Promise.all([status.mutate(), mutate()]),
  }
  return <Loaded read={read}>{(known) => <Groups {...known} mobile={mobile} />}</Loaded>
}

interface Props {
  status: StandardAutomationsStatus
  shops: ShopRecord[]
  mobile: boolean
}

function Groups({ status, shops: stored, mobile }: Props) {
  const { shown } = useChoices()
  const { asChosen } = useRoutines()
  const shops = stored.map(asChosen)
  const { data: prefs, error: prefsError, mutate: rereadPrefs } = useNotifyPrefs()
  const hasChannel = useHasNotifyChannel()
  function stateOf(item: StandardItem): ItemState {
    const isDisabled = !canDo('settings')
    if (item.kind === 'preset') {
      const preset = status.presets[item.key]
      const known = preset && { ...preset, on: shown(presetKey(item.key), preset.on) }
      const state = presetState(known, item.needs, shops)
      return { ...state, isDisabled: isDisabled || state.isDisabled }
    }
    if (item.kind === 'notify') {
      const isOn = shown(alertKey(item.key), prefs !== undefined && prefs[item.key] !== false)
      return { isOn, lack: lackOf(shops, item.needs), isDisabled: isDisabled || !prefs }
    }
    const state = shopState(item, shops, status.builtin_7d)
    return { ...state, isDisabled: isDisabled || state.isDisabled }
  }
  const all = STANDARD_AUTOMATIONS.flatMap(({ items }) => items)
  const counts = [...Object.values(status.presets).map(({ done_7d }) => done_7d), ...Object.values(status.builtin_7d)]
  return (
    <>
      <div className="auto-counters">
        <Counter value={`${all.filter((item) => stateOf(item).isOn).length} з ${all.length}`} label="увімкнено" />
        <Counter value={counts.reduce((sum, count) => sum + count, 0)} label="дій за тиждень" />
        <Counter value={status.failed_7d} label="не вдалось" isBad={status.failed_7d > 0} />
      </div>
      {STANDARD_AUTOMATIONS.map(({ group, hint, items }) => (
        <Panel key={group} title={group} hint={hint}>
          {group === 'Мені' && <NotificationChannels mobile={mobile} />}
          {group === 'Мені' && !prefs && prefsError && (
            <ReadProblem tone="negative" onRetry={rereadPrefs}>
              Не вдалося дізнатися, які сповіщення ввімкнено.
            </ReadProblem>
          )}
          <ul className="auto-list">
            {items.map((item) => {
              const shared = { state: stateOf(item), mobile, nowhere: group === 'Мені' && hasChannel === false }
              if (item.kind === 'shop')
                return <ShopAutomationItem key={item.key} {...shared} item={item} shops={shops} />
              if (item.kind === 'notify') return <AlertItem key={item.key} {...shared} item={item} />
              return <PresetSwitch key={item.key} {...shared} item={item} preset={status.presets[item.key]} />
            })}
            {group === 'Замовлення' && <BlackBoxSettings />}
          </ul>
        </Panel>
      ))}
    </>
  )
}

const Counter = ({ value, label, isBad }: { value: string | number; label: string; isBad?: boolean }) => (
  <div className="kx-card" data-bad={isBad || undefined}>
    <b>{value}</b>
    {label}
  </div>
)

/** What is switched for all shops at once: an alert, or a preset. */
type SwitchProps = Pick<ItemProps, 'state' | 'mobile' | 'nowhere'>
const SWITCH_RULES = { otherwise: 'Не вдалося зберегти' }

function AlertItem({ item, ...shared }: SwitchProps & { item: NotifyItem }) {
  const { choose, error } = useChoices(SWITCH_RULES)
  const turn = (isOn: boolean) => choose(alertKey(item.key), isOn, (last) => setNotifyPref(item.key, last))
  return <StandardAutomationItem {...shared} item={item} error={error} onSwitch={turn} />
}

async function areWaybillsMeant(): Promise<boolean> {
  // Who can't be told how many decides all the same.
  const count = await countSentByItself().catch(() => null)
  const orders = pluralUk(count ?? 0, 'прийняте замовлення', 'прийняті замовлення', 'прийнятих замовлень')
  const which = count === null ? 'прийняті замовлення' : `${count} ${orders}`
  return count === 0 || askFirst({ title: `Створити ТТН і на ${which}, що чекають на неї?`, verb: 'Увімкнути' })
}

interface PresetProps extends SwitchProps {
  item: PresetItem
  /** None, when the server does not know it. */
  preset: StandardPresetRecord | undefined
}
function PresetSwitch({ item, preset, state, ...shared }: PresetProps) {
  const { choose, error } = useChoices(SWITCH_RULES)
  const settings = usePresetForm(item.key, preset)
  const missed = useMissedRuns()
  async function turn(enabled: boolean) {
    // Whoever has chosen how it is to work, and switches it on, wants it so: buyers would get the earlier text.
    if (enabled && item.key === 'auto_ttn' && !(await areWaybillsMeant())) return
    if (enabled && settings.isTyped && !(await settings.save())) return
    const isDone = await choose(presetKey(item.key), enabled, (last) => switchPreset(item.key, last))
    if (isDone && enabled) await missed.offer(RUN_NAMES[item.key])
  }
  return (
    <StandardAutomationItem
      {...shared}
      item={item}
      state={{ ...state, isDisabled: state.isDisabled || settings.isBusy }}
      error={error ?? settings.error}
      onSwitch={turn}
      summary={
        <>
          {preset && <WaybillSummary preset={preset} />}
          {settings.isTyped && <p>Зміни в «Налаштувати» ще не збережено.</p>}
        </>
      }
      panel={preset && <PresetPanel presetKey={item.key} settings={settings} />}
    />
  )
}
