import { useWrite } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { type ShopRecord, useShops } from '@/core/shop'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { saveStandardPreset, useStandardStatus } from '../automationData'
import { NotificationChannels } from '../NotificationChannels'
import { setNotifyPref, useHasNotifyChannel, useNotifyPrefs } from '../notifyData'
import type { StandardAutomationsStatus } from '../records'
import { activeShops } from '../shopRoutines'
import { BlackBoxSettings } from './BlackBoxSettings'
import { STANDARD_AUTOMATIONS, type StandardItem } from './catalogue'
import { type ItemState, presetState, shopState } from './itemStates'
import { PresetPanel, WaybillSummary } from './PresetPanel'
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

function Groups({ status, shops, mobile }: Props) {
  const { data: prefs, error: prefsError, mutate: rereadPrefs } = useNotifyPrefs()
  const hasChannel = useHasNotifyChannel()
  function stateOf(item: StandardItem): ItemState {
    const isDisabled = !canDo('settings')
    if (item.kind === 'preset') return { ...presetState(status.presets[item.key]), isDisabled }
    if (item.kind === 'notify')
      return { isOn: prefs !== undefined && prefs[item.key] !== false, isDisabled: isDisabled || !prefs }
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
              return <AccountItem key={item.key} {...shared} item={item} presets={status.presets} />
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

interface AccountItemProps extends Pick<ItemProps, 'state' | 'mobile' | 'nowhere'> {
  item: Exclude<StandardItem, { kind: 'shop' }>
  presets: StandardAutomationsStatus['presets']
}
/** What is switched for all shops at once: a preset or an alert. */
function AccountItem({ item, presets, ...shared }: AccountItemProps) {
  const { write, error } = useWrite({ otherwise: 'Не вдалося зберегти' })
  const save = (enabled: boolean) =>
    item.kind === 'preset' ? saveStandardPreset(item.key, { enabled }) : setNotifyPref(item.key, enabled)
  const preset = item.kind === 'preset' && presets[item.key]
  return (
    <StandardAutomationItem
      {...shared}
      item={item}
      error={error}
      onSwitch={(isOn) => write(() => save(isOn), { isChoice: true })}
      summary={preset && <WaybillSummary preset={preset} />}
      panel={item.kind === 'preset' && preset && <PresetPanel presetKey={item.key} preset={preset} />}
    />
  )
}
