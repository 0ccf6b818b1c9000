import { declareGaps, type Gaps } from '@/core/api/contract'
import type {
  AutomationRunRecord,
  BlackBoxSettingsRecord,
  NotifyPrefs,
  PresetSettings,
  StandardAutomationsStatus,
  StandardPresetRecord,
  TelegramLink,
  TelegramStatus,
} from './records'
import type { AutomationRuleRecord, RuleActionRecord, RulePreview } from './rule'
import type { AutoAcceptSettings } from './shopRoutines'

export interface RoutineAnswer {
  /** How many orders were there already, and are left alone. */
  seeded?: number | null
}
export interface RoutineSwitch<More = unknown> {
  body: { enabled: boolean } & More
  answer: RoutineAnswer
}

declare module '@/core/api/contract' {
  interface Contract {
    'GET /api/automations': { answer: { rules: AutomationRuleRecord[] } }
    'POST /api/automations': { body: AutomationRuleRecord }
    'PATCH /api/automations/:id': { body: Partial<AutomationRuleRecord> }
    'DELETE /api/automations/:id': object
    'POST /api/automations/preview': { body: AutomationRuleRecord; answer: RulePreview }
    'GET /api/automations/standard': { answer: StandardAutomationsStatus }
    'PATCH /api/automations/standard/:key': { body: PresetSettings & { enabled?: boolean } }
    'GET /api/automations/runs': { query: { limit: number }; answer: { runs: AutomationRunRecord[] } }
    'POST /api/automations/runs/:id/retry': object

    'PATCH /api/shops/:id/automation/delivery': RoutineSwitch<{ marketplace?: string }>
    'PATCH /api/shops/:id/automation/delivery-receipt': RoutineSwitch
    'PATCH /api/shops/:id/automation/ttn-status': RoutineSwitch
    'PATCH /api/shops/:id/automation/defer-return': RoutineSwitch
    'PATCH /api/shops/:id/automation/auto-accept': RoutineSwitch<AutoAcceptSettings>
    'GET /api/automation/prom-custom-statuses': {
      answer: { shops: Record<number, { code: string; name: string }[]> }
    }
    'GET /api/blackbox/settings': { answer: BlackBoxSettingsRecord }
    'POST /api/blackbox/settings': { body: { on: boolean; key?: string } }

    'GET /api/notify/prefs': { answer: NotifyPrefs }
    'POST /api/notify/prefs': { body: NotifyPrefs }
    'POST /api/notify/test': { answer: { bot?: { username?: string } | null } }
    'GET /api/me/telegram': { answer: TelegramStatus }
    'PATCH /api/me/telegram': { body: { telegram_chat_id: string | null } }
    'PATCH /api/me/telegram/chats/:id': { body: { user: number } }
    'POST /api/me/telegram/link': { answer: TelegramLink }
  }
}

/** What a rule leaves open is as usual. */
const WAYBILL = { payer: undefined, weight_mode: undefined, declared: undefined, description: undefined }
const ACTION: Gaps<RuleActionRecord> = {
  ...WAYBILL,
  text: undefined,
  title: undefined,
  priority: undefined,
  amount: undefined,
  method: undefined,
  channel: undefined,
}
const PRESET: StandardPresetRecord = {
  on: false,
  done_7d: 0,
  pending: 0,
  next_run_at: null,
  failed_7d: 0,
  percent: 30,
  filters: {},
  ttn: WAYBILL,
}

declareGaps({
  'GET /api/automations': { rules: [{ name: '', conditions: {}, actions: [ACTION], fired_7d: 0 }] },
  'POST /api/automations/preview': { why_not: '' },
  'GET /api/automations/standard': {
    // Of the presets that are there; one that the server does not know stays away.
    presets: ({ presets }) => Object.fromEntries(Object.keys(presets ?? {}).map((key) => [key, PRESET])),
    builtin_7d: {},
    failed_7d: 0,
  },
  'GET /api/automations/runs': { runs: [{ rule: '', detail: '', finished_at: null }] },
  'GET /api/automation/prom-custom-statuses': { shops: {} },
  'GET /api/blackbox/settings': { on: false, has_key: false, key_mask: '', add_url: '' },
  'GET /api/me/telegram': { telegram_chat_id: null, chats: 0, connected: [{ name: '', user: null }], push_devices: 0 },
})
