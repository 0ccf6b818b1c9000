/*
 * Holds the dialog in which a rule is created or changed. The draft lives in one state object; the
 * four steps and the preview read it, and the steps send partial fields back through onChange.
 * Saving goes through save, which wraps saveOver in useWrite: a rule without an id is created, one
 * with an id is saved over the stored one. Both save buttons use this path and differ only in the
 * enabled value they pass. After an existing rule is switched on, missed runs are offered once the
 * dialog has closed.
 */
import { Plus, Zap } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { isSameValue } from '@/core/merged'
import { canDo } from '@/core/rights'
import { AccountFieldset } from '@/ui_kit/AccountFieldset'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { saveForm } from '@/ui_kit/saveForm'
import { finished, isRuleMade, makeRule, ruleIn, saveRule, useRules, withSpelledActions } from '../automationData'
import { describeAction, describeRule } from '../describe'
import { useMissedRuns } from '../missedRuns'
import { type AutomationRuleRecord, MOST_ACTIONS, missingText } from '../rule'
import { ConditionsStep } from './ConditionsStep'
import { EventStep } from './EventStep'
import { PreviewColumn } from './PreviewColumn'
import { RuleActionBlock } from './RuleActionBlock'
import { TimingStep } from './TimingStep'
import './editor.css'

interface Props {
  initial: AutomationRuleRecord
  mobile: boolean
  onClose: () => void
}

/**
 * Fields whose value reads best as part of the whole rule's sentence.
 */
const DESCRIBED = ['event', 'conditions', 'delay']
/**
 * Labels for saveForm, worded like the editor's own steps where there is one.
 */
const FIELD_NAMES = {
  name: 'Назва правила',
  event: 'Коли із замовленням стається',
  conditions: 'Для яких замовлень',
  actions: 'Що зробити',
  delay: 'Коли саме',
  delay_hours: 'Через скільки годин',
  still: 'Лише якщо нічого не змінилося',
  work_hours: 'Лише в робочий час',
  work_from: 'Робочий час від',
  work_to: 'Робочий час до',
}

export default function RuleEditor({ initial, mobile, onClose }: Props) {
  // Only the first value of initial counts; later changes of the prop do not touch a draft being
  // typed.
  const [rule, setRule] = useState(initial)
  const { write, isBusy, error, failure, forgetFailure } = useWrite({
    otherwise: 'Не вдалося зберегти',
    staysBusy: true,
  })
  // The rule list as it was when the dialog opened. State freezes it, although the hook runs on
  // each render; a fresh list would already contain a rule just made, and isRuleMade would have
  // nothing to tell it from.
  const [before] = useState(useRules().data?.rules)
  const missed = useMissedRuns()
  // The check runs on the spelled form of the actions, not the raw draft. Null means nothing is
  // missing; otherwise the text is shown in the footer, unless a save error takes its place.
  const missing = missingText(withSpelledActions(rule).actions)
  const cannotSave = isBusy || missing !== null || !canDo('settings')
  const mainLabel = mobile || rule.name.trim() ? 'Увімкнути' : 'Зберегти й увімкнути'

  // An edit clears the last save error, as that was about an earlier draft. The fields are merged
  // into the rule of the current render, so two calls in one handler would lose the first. Fields
  // that belong together must come in one call, as TimingStep does with work_from and work_to.
  function onChange(fields: Partial<AutomationRuleRecord>) {
    forgetFailure()
    setRule({ ...rule, ...fields })
  }
  function saveOver(enabled: boolean): Promise<unknown> {
    const typed = finished(rule, enabled)
    // A new rule has no stored version to be reconciled with, so it skips saveForm.
    if (!rule.id) return makeRule(typed)
    // Puts a field's value into words for saveForm. Actions are described one by one and joined;
    // for the event, conditions or delay that one value is put into the current draft and the
    // whole rule is described. Other fields return undefined and get no wording here.
    function textOf(field: string, value: unknown) {
      if (field === 'actions') return (value as AutomationRuleRecord['actions']).map(describeAction).join(' · ')
      return DESCRIBED.includes(field) ? describeRule({ ...rule, [field]: value }) : undefined
    }
    // Each of the two buttons says whether it is on, whatever a colleague has chosen since.
    const opened = { ...initial, enabled: !enabled }
    return saveForm(ruleIn(rule.id), { opened, typed, names: FIELD_NAMES, textOf }, saveRule)
  }
  async function save(enabled: boolean, close: () => void) {
    // Remembers a positive look: once the rule has been found, ||= does not ask again.
    let isMade = false
    // A change can be sent twice; a new rule would then exist twice, and write to every buyer twice.
    const look = async () => (isMade ||= await isRuleMade(rule, before))
    // Leaves the dialog open when the write failed, unless the reread found the new rule after
    // all: the answer may be lost although the server did the work. Existing rules pass no reread,
    // as sending them twice changes nothing more.
    if (!(await write(() => saveOver(enabled), { reread: rule.id ? undefined : look })) && !isMade) return
    close()
    // Needs a stored rule that was off when opened: a new rule, or one that was already on, skips
    // the offer. The name is the one it was opened with, while the description follows the edited
    // draft.
    if (rule.id && enabled && !initial.enabled) await missed.offer(initial.name, describeRule(rule))
  }
  return (
    <Dialog
      icon={Zap}
      title={initial.id ? 'Редагувати правило' : 'Нове правило'}
      subtitle="Коли подія → для яких замовлень → що зробити → коли саме"
      maxWidth={1060}
      fullscreen={mobile}
      isBusy={isBusy}
      isDirty={!isSameValue(rule, initial)}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body rule-editor">
            <div className="auto-stack">
              <AccountFieldset>
                <input
                  className="lg-input"
                  aria-label="Назва правила"
                  maxLength={120}
                  placeholder="Назва правила, напр. «Велика відмова — передзвонити»"
                  value={rule.name}
                  onChange={({ target }) => onChange({ name: target.value })}
                />
                <ol className="rule-steps">
                  <EditorStep title="Коли із замовленням стається">
                    <EventStep rule={rule} onChange={onChange} />
                  </EditorStep>
                  <EditorStep title="Для яких замовлень">
                    <ConditionsStep rule={rule} onChange={onChange} />
                  </EditorStep>
                  <EditorStep title="Що зробити">
                    {[...rule.actions.keys()].map((position) => (
                      <RuleActionBlock key={position} position={position} rule={rule} onChange={onChange} />
                    ))}
                    {rule.actions.length < MOST_ACTIONS && (
                      <div>
                        <button
                          type="button"
                          className="kx-chip"
                          onClick={() => onChange({ actions: [...rule.actions, { type: 'task', title: '' }] })}
                        >
                          <Plus size={13} />
                          Ще одна дія
                        </button>
                      </div>
                    )}
                  </EditorStep>
                  <EditorStep title="Коли саме">
                    <TimingStep rule={rule} onChange={onChange} />
                  </EditorStep>
                </ol>
              </AccountFieldset>
            </div>
            <PreviewColumn rule={rule} />
          </div>
          <DialogFooter className="rule-foot">
            {error && <p role="alert">{isOffline(failure) ? 'Немає звʼязку — спробуйте ще раз' : error}</p>}
            {!error && missing && <p>{missing}</p>}
            <Button size="lg" onClick={close}>
              Скасувати
            </Button>
            <Button size="lg" disabled={cannotSave} onClick={() => save(false, close)}>
              {mobile ? 'Вимкненим' : 'Зберегти вимкненим'}
            </Button>
            <Button size="lg" kind="primary" disabled={cannotSave} onClick={() => save(true, close)}>
              {isBusy ? 'Зберігаю…' : mainLabel}
            </Button>
          </DialogFooter>
        </>
      )}
    </Dialog>
  )
}

/**
 * A list item, because the steps sit in an ordered list and take their order from it.
 */
const EditorStep = ({ title, children }: { title: string; children: ReactNode }) => (
  <li className="auto-stack">
    <h3>{title}</h3>
    {children}
  </li>
)
