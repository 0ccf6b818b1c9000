import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canDo, NO_SETTINGS_TEXT } from '@/core/rights'
import { useIsMobile } from '@/core/useIsMobile'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Screen, ScreenHeader } from '@/ui_kit/Screen'
import { useRules } from './automationData'
import type { AutomationRuleRecord } from './rule'
import { StandardAutomations } from './standard/StandardAutomations'
import './automations.css'

const myRules = loadable(() => import('./rules/MyRules'))
const runsLog = loadable(() => import('./log/AutomationRunsLog'))
const ruleEditor = loadable(() => import('./rules/RuleEditor'))

const TABS = [
  ['standard', 'Готові'],
  ['rules', 'Мої правила'],
  ['log', 'Журнал'],
] as const
const SUBTITLE =
  'Увімкніть потрібне — і Kordyx сам писатиме покупцям, прийматиме замовлення, створюватиме ТТН і нагадуватиме вам про важливе.'

export default function AutomationsScreen() {
  const mobile = useIsMobile(768)
  const [tab, setTab] = useState<(typeof TABS)[number][0]>('standard')
  const [edited, setEdited] = useState<AutomationRuleRecord | null>(null)
  const rules = useRules()
  return (
    <Screen className="auto-screen">
      <ScreenHeader title="Автоматизації" subtitle={canDo('settings') ? !mobile && SUBTITLE : NO_SETTINGS_TEXT}>
        <GlassSeg size="sm" ariaLabel="Розділ" options={TABS} value={tab} onChange={setTab} />
      </ScreenHeader>
      {tab === 'standard' && <StandardAutomations mobile={mobile} />}
      {tab === 'rules' && <LazyPart part={myRules} read={rules} mobile={mobile} onEdit={setEdited} />}
      {tab === 'log' && <LazyPart part={runsLog} />}
      {edited && <LazyPart part={ruleEditor} initial={edited} mobile={mobile} onClose={() => setEdited(null)} />}
    </Screen>
  )
}
