/*
 * Lists the shop's own rules with controls to edit, delete and switch them, and offers ready
 * examples while there are none. Switching and deleting are one operation: a choice stored under
 * the rule's key, where true and false mean on and off and null means deleted. The list is drawn
 * from the server data with those choices laid over it, so a row follows the choice and not just
 * the last read. Creating and editing are handed to the parent through onEdit.
 */
import { Pencil, Plus, Trash2, Zap } from 'lucide-react'
import { offerBack } from '@/core/api/offerBack'
import { useChoices } from '@/core/api/useChoices'
import { canDo } from '@/core/rights'
import { useConnectedChannels } from '@/core/shop'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { IconButton } from '@/ui_kit/IconButton'
import { LGToggle } from '@/ui_kit/LGToggle'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { Pill } from '@/ui_kit/Pill'
import { makeRule, ruleKey, switchRule, type useRules } from '../automationData'
import { describeRule } from '../describe'
import { useMissedRuns } from '../missedRuns'
import { ItemIconBox } from '../parts/pieces'
import type { AutomationRuleRecord } from '../rule'
import { examplesFor, NEW_RULE } from './examples'
import { EVENT_ICONS } from './icons'

interface Props {
  read: ReturnType<typeof useRules>
  mobile: boolean
  onEdit: (rule: AutomationRuleRecord) => void
}

export default function MyRules({ read, mobile, onEdit }: Props) {
  const { shown, choose, error } = useChoices({ otherwise: 'Не вдалося змінити' })
  const missed = useMissedRuns()
  // Resolves to whether the choice went through, which remove relies on before it offers an undo.
  // The callback sends the value it is handed as last, not isOn, because a later choice for the
  // same rule may have replaced the first.
  async function turn(rule: AutomationRuleRecord, isOn: boolean | null) {
    const isDone = await choose(ruleKey(rule), isOn, (last) => switchRule(rule, last))
    // Asked only after a successful switch-on; false and null both skip it.
    if (isDone && isOn) await missed.offer(rule.name, describeRule(rule))
    return isDone
  }
  async function remove(rule: AutomationRuleRecord) {
    // The id and the weekly counter belong to the deleted record, so they are dropped and the undo
    // makes a new rule from the rest. The enabled flag is the one shown in the list, so a rule
    // deleted while off comes back off.
    const { id: _, fired_7d: __, ...again } = rule
    if (await turn(rule, null)) offerBack({ done: `Правило «${rule.name}» видалено`, back: () => makeRule(again) })
  }
  // Stays undefined until the read has data, so a list still loading is not mistaken for an empty
  // one. flatMap drops and rewrites in one pass: an empty array removes the rule, an object keeps
  // it with the chosen state.
  const rules = read.data?.rules.flatMap((rule) => {
    const enabled = shown<boolean | null>(ruleKey(rule), rule.enabled)
    return enabled === null ? [] : { ...rule, enabled }
  })
  // Without the 'settings' right, creating, deleting and switching are disabled, while opening a
  // rule stays possible; RuleEditor bars saving by the same right.
  const isLocked = !canDo('settings')
  const create = (
    <Button icon={Plus} kind="primary" disabled={isLocked} onClick={() => onEdit(NEW_RULE)}>
      {mobile ? 'Створити' : 'Створити правило'}
    </Button>
  )
  // The name, the pencil and the description all open the editor. The description is taken out of
  // the tab order so that keyboard users don't meet the same action once more.
  const rowOf = (rule: AutomationRuleRecord) => (
    <li key={rule.id} className="auto-item" aria-label={rule.name} data-rule-off={!rule.enabled || undefined}>
      <ItemIconBox icon={EVENT_ICONS[rule.event] ?? Zap} isOn={rule.enabled} />
      <div className="auto-title">
        <button type="button" className="auto-plain" onClick={() => onEdit(rule)}>
          <b>{rule.name}</b>
        </button>
        {rule.enabled ? (
          <Pill tone="positive">Працює{rule.fired_7d ? ` · ${rule.fired_7d} за тиждень` : ''}</Pill>
        ) : (
          <Pill>Вимкнено</Pill>
        )}
      </div>
      <div className="auto-controls">
        <IconButton icon={Pencil} title="Редагувати" onClick={() => onEdit(rule)} />
        <IconButton icon={Trash2} title="Видалити" disabled={isLocked} onClick={() => remove(rule)} />
        <LGToggle on={rule.enabled} disabled={isLocked} ariaLabel={rule.name} onChange={(isOn) => turn(rule, isOn)} />
      </div>
      <button type="button" className="auto-plain auto-desc" tabIndex={-1} onClick={() => onEdit(rule)}>
        {describeRule(rule)}
      </button>
    </li>
  )
  return (
    <Panel
      title="Мої правила"
      actions={create}
      hint="Своє правило «коли — що зробити», якщо в «Готових» немає потрібного: напр. «відмова від 1000 грн → задача передзвонити»."
    >
      <ErrorNote error={error} />
      <Loaded read={{ ...read, data: rules }} empty={<Examples onEdit={onEdit} />}>
        {(rules) => <ul className="auto-list">{rules.map(rowOf)}</ul>}
      </Loaded>
    </Panel>
  )
}

/**
 * A click saves nothing: it opens the editor with the example filled in. An example has no id, so
 * saving it there makes a new rule.
 */
const Examples = ({ onEdit }: Pick<Props, 'onEdit'>) => (
  <AccountFieldset>
    <p className="kx-hint">Поки немає власних правил. Почніть з прикладу — його можна змінити перед збереженням:</p>
    <div className="auto-examples">
      {examplesFor(useConnectedChannels()).map(({ title, rule }) => (
        <button key={title} type="button" onClick={() => onEdit(rule)}>
          <Plus size={14} />
          {title}
        </button>
      ))}
    </div>
  </AccountFieldset>
)
