/*
 * Shows beside the editor how the rule being typed would act on one of the shop's orders.
 * usePreview sends the rule after a pause and keeps the serialized rule next to the answer, so
 * that an answer can be told from one for an earlier form. PreviewColumn draws the order, the
 * verdict and one ActionPreview per action, matched to the answer by position. Texts not yet
 * answered are filled with sample values.
 */
import { Zap } from 'lucide-react'
import { useCallback } from 'react'
import { useLateAnswer } from '@/core/api/useLateAnswer'
import { formatUah } from '@/core/format'
import { previewRule } from '../automationData'
import { describeRule, fillSampleValues } from '../describe'
import { ChatBubblePreview } from '../parts/pieces'
import {
  type ActionType,
  type AutomationRuleRecord,
  actionText,
  RULE_ACTIONS,
  RULE_MARKETPLACE_LABELS,
  type RuleActionRecord,
  type RulePreview,
} from '../rule'
import { ACTION_ICONS } from './icons'

const PAUSE_MS = 400
const NO_PREVIEW = { message: 'Напишіть текст дії — покажу, як це виглядатиме на вашому замовленні.' }

/** The answer for an earlier form of the rule is dropped. Until the next one comes, the texts are the samples. */
function usePreview(rule: AutomationRuleRecord): RulePreview {
  // The string serves as the rule's identity: a re-render with equal content gives an equal
  // string, so ask stays the same function and gives no cause for a new request.
  const json = JSON.stringify(rule)
  const ask = useCallback(async () => {
    // A failed request becomes an ordinary answer with a hint as its message, so the column needs
    // no error state of its own.
    const preview: RulePreview = await previewRule(JSON.parse(json)).catch(() => NO_PREVIEW)
    return { json, preview }
  }, [json])
  const { answer: last } = useLateAnswer(ask, PAUSE_MS)
  // While the answer lags behind the typing, the last order and verdict stay on screen, but its
  // action texts are removed: they are matched by position and could land under an action since
  // removed or changed. Before the first answer everything is undefined and the column says it is
  // checking.
  return last?.json === json ? last.preview : { ...last?.preview, actions: undefined }
}

export function PreviewColumn({ rule }: { rule: AutomationRuleRecord }) {
  const { order, matches, why_not, message, actions } = usePreview(rule)
  return (
    <aside className="auto-box rule-preview">
      <h3 className="auto-caption">Перегляд на вашому замовленні</h3>
      {order ? (
        <p>
          {RULE_MARKETPLACE_LABELS[order.marketplace]} #{order.id} · {formatUah(order.price, { unit: 'грн' })} —{' '}
          <b data-matches={Boolean(matches)}>
            {matches ? 'підходить' : `не підходить${why_not ? `: ${why_not}` : ''}`}
          </b>
        </p>
      ) : (
        <p className="kx-hint">{message ?? 'Перевіряю…'}</p>
      )}
      {[...rule.actions.entries()].map(([position, action]) => (
        <ActionPreview key={position} action={action} filled={actions?.[position]?.text} />
      ))}
      <p>
        <b>Правило:</b> {describeRule(rule)}.
      </p>
      <p className="kx-hint">
        Перед дією Kordyx ще раз перевіряє замовлення: якщо посилку вже забрали чи статус змінився — нічого не надішле.
        Діє лише на замовлення, що зміняться після збереження.
      </p>
    </aside>
  )
}

/**
 * Actions that carry no text to the buyer or the user, described by a fixed phrase instead.
 */
const WITHOUT_TEXT: Partial<Record<ActionType, string>> = {
  ttn: 'як кнопка «Створити ТТН» у замовленні',
  cancel: 'скасую на майданчику',
}
function ActionPreview({ action, filled }: { action: RuleActionRecord; filled: string | undefined }) {
  const { type } = action
  // The server's text comes first, then the fixed phrase, then the action's own text with samples.
  // An empty string from the server counts as an answer and is not replaced.
  const text = filled ?? WITHOUT_TEXT[type] ?? fillSampleValues(actionText(action))
  // These three types reach the buyer as a message, so they are drawn as a chat bubble; the rest
  // become a line with icon and label.
  if (type === 'chat' || type === 'pay' || type === 'sms') return <ChatBubblePreview text={text} />
  const Icon = ACTION_ICONS[type] ?? Zap
  return (
    <p className="rule-deed">
      <Icon size={15} aria-hidden="true" />
      <span>
        <b>{RULE_ACTIONS[type]?.label ?? type}:</b> {text || '—'}
      </span>
    </p>
  )
}
