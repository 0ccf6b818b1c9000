/*
 * Holds the two edits in which one choice forces changes elsewhere in the rule. withEvent brings
 * the reply condition and the actions into line with a new event, and withType builds an action of
 * another type. Both return new objects and leave their input as it was.
 */
import {
  type ActionType,
  type AutomationRuleRecord,
  DEFAULT_PAY_TEXT,
  isActionAllowed,
  type ReplyKind,
  type RuleActionRecord,
  type RuleEvent,
} from '../rule'

/** What each step of the editor is given. */
export interface StepProps {
  rule: AutomationRuleRecord
  onChange: (fields: Partial<AutomationRuleRecord>) => void
}

/** A buyer's reply is not answered in the chat, and only a wish to cancel may cancel. */
export function withEvent(
  rule: AutomationRuleRecord,
  event: RuleEvent,
  reply: ReplyKind | null = rule.conditions.reply ?? null,
): AutomationRuleRecord {
  const conditions = { ...rule.conditions, reply: event === 'reply' ? reply : null }
  // A chat action becomes a Telegram one with its text kept; a cancel action is dropped if the new
  // event and conditions don't allow it.
  const actions = rule.actions
    .map(
      (action): RuleActionRecord =>
        event === 'reply' && action.type === 'chat' ? { type: 'telegram', text: action.text } : action,
    )
    .filter(({ type }) => type !== 'cancel' || isActionAllowed(type, { event, conditions }))
  // Dropping a lone cancel action would leave the list empty, so a blank Telegram action takes its
  // place.
  return { ...rule, event, conditions, actions: actions.length > 0 ? actions : [{ type: 'telegram', text: '' }] }
}

export function withType(action: RuleActionRecord, type: ActionType): RuleActionRecord {
  if (type === 'pay') return { type, amount: 'rest', method: 'card', text: DEFAULT_PAY_TEXT }
  if (type === 'ttn') return { type }
  // The typed text and title survive a change of type, except a payment text, which was written
  // for a payment link. Options such as channel or amount are not carried over.
  return { type, text: action.type === 'pay' ? '' : (action.text ?? ''), title: action.title ?? '' }
}
