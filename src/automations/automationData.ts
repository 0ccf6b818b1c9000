import { at } from '@/core/api/contract'
import { rereadKeys, thenRefreshed } from '@/core/api/freshReads'
import { recordAt } from '@/core/api/ownWrites'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { addedSince } from '@/core/collections'
import type { ShopRecord } from '@/core/shop'
import './automationsContract'
import type { PresetKey, PresetSettings, StandardAutomationsStatus } from './records'
import { type AutomationRuleRecord, ruleName, spelledVariables } from './rule'
import {
  type AutoAcceptSettings,
  acceptFields,
  isRoutineOn,
  type RoutineKey,
  routineRequest,
  SHOP_AUTOMATION_MAP,
} from './shopRoutines'
import { writeAtOnce } from './writeAtOnce'

const RULES = '/api/automations'
const STANDARD = '/api/automations/standard'
const BLACKBOX = '/api/blackbox/settings'

export const useStandardStatus = () => useRead(STANDARD)

export const settingsOf = ({ text, delay, percent, filters, ttn }: PresetSettings = {}): PresetSettings => ({
  text,
  delay,
  percent,
  filters,
  ttn,
})
export const presetSettings = (key: PresetKey) => ({
  ...recordAt(STANDARD, ({ presets }) => presets[key] && settingsOf(presets[key])),
  key: `preset:${key}`,
})

export const withSpelledTexts = <Part extends { text?: string; title?: string }>(part: Part): Part => ({
  ...part,
  ...(part.text && { text: spelledVariables(part.text) }),
  ...(part.title && { title: spelledVariables(part.title) }),
})

export const savePreset = (key: PresetKey, settings: PresetSettings) =>
  sendJson('PATCH', at('/api/automations/standard/:key', { key }), withSpelledTexts(settings))

export function switchPreset(key: PresetKey, enabled: boolean) {
  function change(known: StandardAutomationsStatus) {
    const preset = known.presets[key]
    return { ...known, presets: { ...known.presets, [key]: preset && { ...preset, on: enabled } } }
  }
  return writeAtOnce(STANDARD, change, { thing: `preset:${key}` }, () =>
    sendJson('PATCH', at('/api/automations/standard/:key', { key }), { enabled }),
  )
}

const withShop = (id: number, fields: Partial<ShopRecord>) => (known: { shops: ShopRecord[] }) => ({
  ...known,
  shops: known.shops.map((shop) => (shop.id === id ? { ...shop, ...fields } : shop)),
})

export function setShopAutomation(key: RoutineKey, shopId: number, isOn: boolean) {
  const { address, body } = routineRequest(key, shopId, isOn)
  const change = withShop(shopId, { [SHOP_AUTOMATION_MAP[key].flag]: isOn })
  return writeAtOnce('/api/shops', change, { thing: `routine:${key}:${shopId}` }, () =>
    sendJson('PATCH', address, body),
  )
}

/** The address takes the switch as well: it goes as it stands now, since a colleague may have turned it. */
export function setAutoAccept(shopId: number, settings: AutoAcceptSettings) {
  const choice = { thing: `routine:auto_accept:${shopId}`, part: Object.keys(settings).join() }
  return writeAtOnce('/api/shops', withShop(shopId, acceptFields(settings)), choice, async () => {
    const { shops } = await readOnce('/api/shops')
    const enabled = shops.some((shop) => shop.id === shopId && isRoutineOn(shop, 'auto_accept'))
    return sendJson('PATCH', at('/api/shops/:id/automation/auto-accept', { id: shopId }), { enabled, ...settings })
  })
}

export const usePromStatuses = (isWanted: boolean) =>
  useRead(isWanted ? '/api/automation/prom-custom-statuses' : null).data?.shops

export const useBlackBox = () => useRead(BLACKBOX)
export async function saveBlackBox(settings: { on: boolean; key?: string }) {
  await sendJson('POST', BLACKBOX, settings)
  await refreshKeys(BLACKBOX)
}

export const useRules = () => useRead(RULES)

export const switchRule = ({ id = 0 }: AutomationRuleRecord, enabled: boolean) =>
  writeAtOnce(
    RULES,
    ({ rules }) => ({ rules: rules.map((rule) => (rule.id === id ? { ...rule, enabled } : rule)) }),
    { thing: `rule:${id}` },
    () => sendJson('PATCH', at('/api/automations/:id', { id }), { enabled }),
  )
export const deleteRule = ({ id = 0 }: AutomationRuleRecord) =>
  writeAtOnce(
    RULES,
    ({ rules }) => ({ rules: rules.filter((rule) => rule.id !== id) }),
    { thing: `rule:${id}` },
    () => sendJson('DELETE', at('/api/automations/:id', { id })),
  )

export const ruleIn = (id: number) => ({
  ...recordAt(RULES, ({ rules }) => rules.find((rule) => rule.id === id)),
  key: `${RULES}#${id}`,
})

export const withSpelledActions = (rule: AutomationRuleRecord) => ({
  ...rule,
  actions: rule.actions.map(withSpelledTexts),
})

/** As it is stored. */
export const finished = (rule: AutomationRuleRecord, enabled: boolean): AutomationRuleRecord => ({
  ...withSpelledActions(rule),
  name: ruleName(rule),
  enabled,
})
/** Its editor closes over a list that has it. */
export const makeRule = (rule: AutomationRuleRecord) => thenRefreshed(sendJson('POST', RULES, rule), RULES)
export async function saveRule(rule: AutomationRuleRecord, { enabled }: Partial<AutomationRuleRecord>) {
  const address = at('/api/automations/:id', { id: rule.id ?? 0 })
  await sendJson('PATCH', address, rule)
  // The server need not switch a rule by its whole record.
  if (enabled !== undefined) await sendJson('PATCH', address, { enabled })
}

/** Whether this new rule is there, although the answer to its making was lost. */
export async function isRuleMade(rule: AutomationRuleRecord, before: readonly AutomationRuleRecord[] | undefined) {
  const { rules } = await readOnce(RULES)
  return addedSince(before, rules).some(({ name, event }) => name === ruleName(rule) && event === rule.event)
}

export const previewRule = (rule: AutomationRuleRecord) =>
  sendJson('POST', '/api/automations/preview', { ...withSpelledActions(rule), name: rule.name || 'Правило' })

/** The log has no pages. */
export const MOST_RUNS = 200
export const useRuns = () => useRead(at('/api/automations/runs', { limit: MOST_RUNS }), { refreshInterval: 30_000 })
export const rereadRuns = () => rereadKeys(RULES)
export const retryRun = (id: number) =>
  thenRefreshed(sendJson('POST', at('/api/automations/runs/:id/retry', { id })), RULES, '/api/orders')
