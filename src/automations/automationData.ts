import { at } from '@/core/api/contract'
import { isRefusal } from '@/core/api/failures'
import { rereadKeys, thenRefreshed, turnedIn } from '@/core/api/freshReads'
import { refreshKeys, useRead } from '@/core/api/reads'
import { readOnce, sendJson } from '@/core/api/requests'
import { recordAt } from '@/core/api/sharedRecord'
import { useChoices } from '@/core/api/useChoices'
import { addedSince, keysOf } from '@/core/collections'
import type { ShopRecord } from '@/core/shop'
import { chooseInShop } from '@/shops/shopsData'
import type { RoutineAnswer } from './automationsContract'
import './automationsContract'
import type { PresetKey, PresetSettings, StandardAutomationsStatus } from './records'
import { type AutomationRuleRecord, ruleName, spelledVariables } from './rule'
import {
  isRoutineOn,
  type RoutineChoice,
  type RoutineKey,
  routineFields,
  routineRequest,
  SHOP_AUTOMATION_MAP,
} from './shopRoutines'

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

const withSpelledTexts = <Part extends { text?: string; title?: string }>(part: Part): Part => ({
  ...part,
  ...(part.text && { text: spelledVariables(part.text) }),
  ...(part.title && { title: spelledVariables(part.title) }),
})

export const savePreset = (key: PresetKey, settings: PresetSettings) =>
  sendJson('PATCH', at('/api/automations/standard/:key', { key }), withSpelledTexts(settings))

/** Names what is chosen, as `routineKey` and `ruleKey` do. */
export const presetKey = (key: PresetKey) => `preset:${key}`
export function switchPreset(key: PresetKey, enabled: boolean) {
  function change(known: StandardAutomationsStatus) {
    const preset = known.presets[key]
    return { ...known, presets: { ...known.presets, [key]: preset && { ...preset, on: enabled } } }
  }
  return turnedIn(STANDARD, change, sendJson('PATCH', at('/api/automations/standard/:key', { key }), { enabled }))
}

export const routineKey = (key: RoutineKey, shopId: number) => `routine:${key}:${shopId}`
const isRoutineOnNow = async (key: RoutineKey, id: number) =>
  (await readOnce('/api/shops')).shops.some((shop) => shop.id === id && isRoutineOn(shop, key))
export async function saveRoutine(key: RoutineKey, id: number, chosen: RoutineChoice) {
  // The address takes the switch with every setting: it goes as it stands now, since a colleague may have turned it.
  const enabled = chosen.enabled ?? (await isRoutineOnNow(key, id))
  const { address, body } = routineRequest(key, id, { ...chosen, enabled })
  return chooseInShop(id, routineFields(key, chosen), sendJson('PATCH', address, body))
}

/** For what is chosen of the shops' routines. What has one address goes together, in the order in which it was chosen. */
export function useRoutines(rules?: Parameters<typeof useChoices>[0]) {
  const { shown, choose, error } = useChoices(rules)
  const chosenOf = (key: RoutineKey, id: number) => shown<RoutineChoice>(routineKey(key, id), {})
  return {
    error,
    /** The shop as it was chosen last. */
    asChosen: (shop: ShopRecord): ShopRecord =>
      Object.assign({}, shop, ...keysOf(SHOP_AUTOMATION_MAP).map((key) => routineFields(key, chosenOf(key, shop.id)))),
    /** `hear` gets each answer; nothing, where it was lost. */
    change: (key: RoutineKey, { id }: ShopRecord, chosen: RoutineChoice, hear?: (answer?: RoutineAnswer) => void) =>
      choose(routineKey(key, id), { ...chosenOf(key, id), ...chosen }, (all) => saveRoutine(key, id, all).then(hear)),
  }
}

export const usePromStatuses = (isWanted: boolean) =>
  useRead(isWanted ? '/api/automation/prom-custom-statuses' : null).data?.shops

export const useBlackBox = () => useRead(BLACKBOX)
export async function saveBlackBox(settings: { on: boolean; key?: string }) {
  await sendJson('POST', BLACKBOX, settings)
  await refreshKeys(BLACKBOX)
}

export const useRules = () => useRead(RULES)

export const ruleKey = ({ id }: AutomationRuleRecord) => `rule:${id}`
/** Null deletes it. */
export function switchRule({ id = 0 }: AutomationRuleRecord, enabled: boolean | null) {
  const address = at('/api/automations/:id', { id })
  const write = enabled === null ? sendJson('DELETE', address) : sendJson('PATCH', address, { enabled })
  const turned = (rule: AutomationRuleRecord) => (enabled === null ? [] : { ...rule, enabled })
  return turnedIn(
    RULES,
    ({ rules }) => ({ rules: rules.flatMap((rule) => (rule.id === id ? turned(rule) : rule)) }),
    write,
  )
}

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
const RUNS = at('/api/automations/runs', { limit: MOST_RUNS })
export const useRuns = () => useRead(RUNS, { refreshInterval: 30_000 })
export const readRuns = async () => (await readOnce(RUNS)).runs
export const rereadRuns = () => rereadKeys(RULES)
export const retryRun = (id: number) =>
  thenRefreshed(sendJson('POST', at('/api/automations/runs/:id/retry', { id })), RULES, '/api/orders')

async function retryEach(ids: readonly number[]) {
  for (const id of ids)
    await sendJson('POST', at('/api/automations/runs/:id/retry', { id })).catch((problem) => {
      // It has been repeated meanwhile.
      if (!(isRefusal(problem) && problem.status === 409)) throw problem
    })
}
export const retryRuns = (ids: readonly number[]) => thenRefreshed(retryEach(ids), RULES, '/api/orders')
