/*
 * Edits one action of a rule: its type, its text and the options special to that type. The block
 * knows its action by position in rule.actions, and each edit sends a new actions array through
 * onChange. A change of type goes through withType, which builds a fresh action, while other edits
 * merge fields into the present one. The rule's event decides which types are offered, which
 * variables the text may use and whether a warning is shown.
 */
import { Trash2, Zap } from 'lucide-react'
import { keysOf, optionsOf } from '@/core/collections'
import { atFirstClick } from '@/core/doublePress'
import { useConnectedChannels } from '@/core/shop'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { IconButton } from '@/ui_kit/IconButton'
import { Note } from '@/ui_kit/Note'
import { hasCustomWaybillOptions } from '../describe'
import { WaybillOptionsBlock } from '../options/WaybillOptionsBlock'
import { PAY_VARIABLES, TEMPLATE_VARIABLES, type Variable, VariableTextArea } from '../parts/VariableTextArea'
import { type ActionType, isActionAllowed, RULE_ACTIONS, type RuleActionRecord, SMS_CHANNELS } from '../rule'
import { type StepProps, withType } from './edits'
import { hasOrderChats } from './examples'
import { ACTION_ICONS } from './icons'
import { PayActionOptions } from './PayActionOptions'

/**
 * Types without an entry show no hint. For 'ttn' the hint gives way to a warning when the event
 * does not allow it, and 'pay' has its own notes in PayActionOptions.
 */
const NOTES: Partial<Record<ActionType, string>> = {
  chat: 'У чат замовлення на маркетплейсі. Без SMS, не частіше 1 разу на добу.',
  sms: 'Через SMS-сервіс ФОПа (TurboSMS або SMS-fly — Налаштування → ФОПи → SMS). Платно за тарифом сервісу, не частіше 1 разу на добу на замовлення. На SMS покупець відповісти не зможе — для «Покупець відповів» потрібен чат.',
  cancel:
    'Як кнопка «Скасувати» в замовленні: Prom — причина «на прохання покупця», Розетка — «клієнт передумав». Посилку вже створено чи майданчик інший — не скасовую, а ставлю вам задачу й надсилаю пуш.',
  ttn: 'Нова Пошта (усі майданчики) і Rozetka Delivery — так само, як кнопка «Створити ТТН» у замовленні: відправник і накладений платіж з налаштувань ФОПа. ТТН вже є або доставка інша — пропускаємо. Не вдалось — задача й пуш вам; повтору немає, щоб не зʼявилось дві ТТН.',
}
/**
 * Shown above the text for the 'viber_own' channel, in addition to the general SMS note below it.
 */
const VIBER_NOTE =
  'З вашого особистого номера Viber через E-chat (Налаштування → ФОПи → «Viber (номер) · E-chat»). Повідомлення видно в Чатах. Щоб Viber не заблокував номер: не частіше 1 повідомлення на хвилину й до 30 на годину, решта чекає черги; одному покупцю — раз на добу. Новому номеру, який вам ще не писав, Viber іноді не дає написати першим. {чек} — посилання на фіскальний чек: поки чека немає, повідомлення чекає.'
/**
 * Offered only under the 'reply' event, since only then is there an answer to quote.
 */
const REPLY_VARIABLES: readonly Variable[] = [['відповідь', 'відповідь покупця']]

/**
 * The remove button appears from two actions up, so a rule can't lose its last one here. It
 * removes by position, and a second click would hit the action that has just moved into that
 * place, hence the first-click guard.
 */
export function RuleActionBlock({ rule, position, onChange }: StepProps & { position: number }) {
  // Used only for the warning under a chat action; the type can still be chosen in a shop without
  // order chats.
  const hasChats = hasOrderChats(useConnectedChannels())
  const action = rule.actions[position]
  // The position may point past the end of the list, and then nothing is drawn. The check stands
  // after the hook, because hooks must run in the same order on each render.
  if (!action) return null
  const { type, channel = 'sms' } = action
  // The property that holds this type's text, so one text area can serve types that store it under
  // different names. A type missing from the table gives no field, and so no text area, instead of
  // throwing.
  const { field, placeholder } = RULE_ACTIONS[type] ?? {}
  const Icon = ACTION_ICONS[type] ?? Zap
  const isAllowed = isActionAllowed(type, rule)
  // The current type stays in the list even when the event no longer allows it, for otherwise the
  // select would have no option to match its value. A 'ttn' action thus remains visible with its
  // warning after the event changes. Chat is left out of this exception; withEvent already turns
  // it into 'telegram' when the event becomes 'reply'.
  const offered = keysOf(RULE_ACTIONS).filter((one) => isActionAllowed(one, rule) || (one === type && one !== 'chat'))
  // The extra sets are added independently, so a payment action under the 'reply' event gets both.
  const vars = [
    ...TEMPLATE_VARIABLES,
    ...(type === 'pay' ? PAY_VARIABLES : []),
    ...(rule.event === 'reply' ? REPLY_VARIABLES : []),
  ]
  // with() returns a copy, which leaves the rule in the editor's state untouched; the
  // unsaved-changes check compares that state with the initial rule.
  const replace = (next: RuleActionRecord) => onChange({ actions: rule.actions.with(position, next) })
  // An explicit undefined overwrites too: picking the remainder in PayActionOptions sends value:
  // undefined, and that clears the old number.
  const change = (fields: Partial<RuleActionRecord>) => replace({ ...action, ...fields })
  return (
    <div className="auto-box">
      <div className="auto-head rule-action">
        <Icon size={17} aria-hidden="true" />
        <select
          className="kx-input"
          aria-label="Дія"
          value={type}
          onChange={({ target }) => replace(withType(action, target.value as ActionType))}
        >
          {offered.map((key) => (
            <option key={key} value={key}>
              {RULE_ACTIONS[key].label}
            </option>
          ))}
        </select>
        {rule.actions.length > 1 && (
          <IconButton
            icon={Trash2}
            title="Прибрати"
            aria-label="Прибрати дію"
            onClick={atFirstClick(() => onChange({ actions: rule.actions.toSpliced(position, 1) }))}
          />
        )}
      </div>
      {type === 'pay' && <PayActionOptions action={action} allowed={isAllowed} onChange={change} />}
      {type === 'sms' && (
        <div className="auto-line">
          <GlassSeg
            size="sm"
            ariaLabel="Канал"
            options={optionsOf(SMS_CHANNELS)}
            value={channel}
            onChange={(key) => change({ channel: key })}
          />
        </div>
      )}
      {type === 'sms' && channel === 'viber_own' && <p className="kx-hint">{VIBER_NOTE}</p>}
      {field && (
        <VariableTextArea
          value={action[field]}
          rows={type === 'task' ? 2 : 3}
          placeholder={placeholder}
          vars={vars}
          onChange={(text) => change({ [field]: text })}
        />
      )}
      {type === 'chat' && !hasChats && (
        <Note tone="warning">
          Замовлення ваших майданчиків не мають чату: повідомлення отримає лише той, хто вже пише вам у месенджер. Решті
          надішліть SMS.
        </Note>
      )}
      {type === 'ttn' && !isAllowed ? (
        <Note tone="warning">ТТН створюється лише на «прийнято» або «оплачено» — оберіть одну з цих подій.</Note>
      ) : (
        NOTES[type] && <p className="kx-hint">{NOTES[type]}</p>
      )}
      {type === 'ttn' && (
        <WaybillOptionsBlock options={action} defaultOpen={hasCustomWaybillOptions(action)} onChange={change} />
      )}
    </div>
  )
}
