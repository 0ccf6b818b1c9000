/*
 * Lets the user pick the event that starts a rule and, when that event is 'reply', what kind of
 * answer the rule waits for. Both controls send their pick through withEvent, so the conditions
 * and actions that depend on the event change in the same edit. No state is kept here: the rule
 * comes in as a prop and a whole changed rule goes out through onChange.
 */
import { keysOf, optionsOf } from '@/core/collections'
import { ChooseOne, OptionRow } from '../parts/pieces'
import { REPLY_KINDS, type ReplyKind, RULE_EVENTS, type RuleEvent } from '../rule'
import { type StepProps, withEvent } from './edits'

const REPLY_NOTE =
  'Покупець написав у чат замовлення (Prom, Розетка, Telegram) — ШІ читає розмову й визначає, чого він хоче. Лише замовлення за останні 14 днів, ще не відправлені. Сумнівне — вважаю питанням, а не скасуванням. Просить скасувати вже відправлене — поставлю вам задачу.'
/**
 * Pairs of key and chip label. At render a null pair goes in front for "any reply", which is also
 * what a rule without a reply condition shows.
 */
const REPLIES = keysOf(REPLY_KINDS).map((key) => [key, REPLY_KINDS[key].chip] as const)

export const EventStep = ({ rule, onChange }: StepProps) => (
  <>
    <select
      className="lg-input"
      aria-label="Подія"
      value={rule.event}
      onChange={({ target }) => onChange(withEvent(rule, target.value as RuleEvent))}
    >
      {optionsOf(RULE_EVENTS).map(([key, label]) => (
        <option key={key} value={key}>
          {label.charAt(0).toUpperCase() + label.slice(1)}
        </option>
      ))}
    </select>
    {rule.event === 'reply' && (
      <OptionRow caption="Що відповів" note={REPLY_NOTE}>
        <ChooseOne<ReplyKind | null>
          options={[[null, 'Будь-що'], ...REPLIES]}
          value={rule.conditions.reply ?? null}
          onChange={(kind) => onChange(withEvent(rule, 'reply', kind))}
        />
      </OptionRow>
    )}
  </>
)
