/*
 * Supplies the starting points for a new rule: a blank one and a set of ready examples, filtered
 * by the channels a shop has connected. An example stays if the shop has every marketplace it
 * names and, where no connected channel has order chats, if it neither waits for a reply nor sends
 * a chat message or payment request. With Prom alone the two Rozetka examples drop out and nine
 * remain; with no channels, three remain. The rules have no id, which is how the editor knows to
 * create them.
 */
import { type AutomationRuleRecord, DEFAULT_PAY_TEXT } from '../rule'

/**
 * Both the blank draft and the base of each example. The object is shared, so edits must copy it
 * and not write into it; the editor spreads it into new objects. Its work_hours is on, unlike the
 * default for examples.
 */
export const NEW_RULE: AutomationRuleRecord = {
  name: '',
  event: 'arrived',
  delay: 'now',
  work_hours: true,
  conditions: {},
  actions: [{ type: 'chat', text: '' }],
  enabled: true,
}

/**
 * Asks for an answer but does nothing with it: acting on the buyer's reply takes a separate rule
 * on the 'reply' event, such as the confirm and cancel examples below.
 */
const COD_CONFIRM_TEXT =
  '{імʼя}, дякуємо за замовлення #{номер} на {сума} грн з оплатою при отриманні! Підтвердіть, будь ласка, що воно актуальне — напишіть «так». Якщо вже не потрібне — напишіть «скасувати».'

/**
 * Fields override the blank rule one by one and are not merged deeper, so an example's conditions
 * or actions replace the blank ones whole. Working hours are turned off first, and an example that
 * should wait for them turns them on again. One that names no delay acts at once.
 */
const example = (title: string, rule: Partial<AutomationRuleRecord>) => ({
  title,
  rule: { ...NEW_RULE, work_hours: false, ...rule },
})
/**
 * as const keeps 'task' and 'high' as literal types; widened to string they would not fit the
 * action type.
 */
const urgentTask = (title: string) => ({ type: 'task', title, priority: 'high' }) as const

/** At other marketplaces an order has no chat of its own. */
export const hasOrderChats = (channels: readonly string[]) => channels.includes('prom') || channels.includes('rozetka')

/** Those that have something to do for who sells there. */
export const examplesFor = (channels: readonly string[]) =>
  RULE_EXAMPLES.filter(
    ({ rule: { event, actions, conditions } }) =>
      (conditions.marketplaces ?? []).every((marketplace) => channels.includes(marketplace)) &&
      (hasOrderChats(channels) ||
        !(event === 'reply' || actions.some(({ type }) => type === 'chat' || type === 'pay'))),
  )

/**
 * Declared after examplesFor, which works because the list is read only when that function is
 * called, after the module has loaded. Titles must differ, since MyRules uses them as React keys.
 * Marketplace limits belong in conditions.marketplaces, because the filter looks there and not at
 * the title. In the waybill example 'ttn' stands before the chat message that quotes {ТТН}. A
 * delay_hours of 48 is shown by TimingStep as 2 days, in line with the texts of that example.
 */
const RULE_EXAMPLES = [
  example('Накладений платіж → попросити покупця підтвердити замовлення в чаті', {
    name: 'Наложка — підтвердження',
    event: 'new',
    work_hours: true,
    conditions: { payment: 'cod' },
    actions: [{ type: 'chat', text: COD_CONFIRM_TEXT }],
  }),
  example('Покупець просить скасувати → скасувати замовлення і повідомити мене', {
    name: 'Покупець скасував у чаті',
    event: 'reply',
    conditions: { reply: 'cancel' },
    actions: [
      { type: 'cancel' },
      { type: 'telegram', text: 'Скасовано на прохання покупця #{номер} ({сума} грн): «{відповідь}»' },
    ],
  }),
  example('Покупець підтвердив → повідомити мене', {
    name: 'Покупець підтвердив',
    event: 'reply',
    conditions: { reply: 'confirm' },
    actions: [{ type: 'telegram', text: 'Підтвердив #{номер} ({сума} грн): «{відповідь}»' }],
  }),
  example('Покупець питає чи просить змінити → задача мені', {
    name: 'Питання покупця',
    event: 'reply',
    conditions: { reply: 'question' },
    actions: [urgentTask('Відповісти покупцю #{номер}: «{відповідь}»')],
  }),
  example('Нове замовлення з накладеним платежем → рахунок на 30% передоплати', {
    name: 'Передоплата 30%',
    event: 'new',
    work_hours: true,
    conditions: { payment: 'cod' },
    actions: [{ type: 'pay', amount: 'percent', value: 30, method: 'card', text: DEFAULT_PAY_TEXT }],
  }),
  example('Розетка: покупець з низьким викупом → задача взяти передоплату', {
    name: 'Низький викуп — передоплата',
    event: 'new',
    conditions: { marketplaces: ['rozetka'], buyer: 'low', payment: 'cod' },
    actions: [urgentTask('Низький викуп: взяти передоплату за #{номер} ({сума} грн)')],
  }),
  example('Прийнято, а через 2 дні все ще без ТТН → задача і сповіщення мені', {
    name: 'Завис без ТТН 2 дні',
    event: 'confirmed',
    delay: 'custom',
    delay_hours: 48,
    still: true,
    work_hours: true,
    conditions: { no_ttn: true },
    actions: [
      urgentTask('Замовлення #{номер} 2 дні без ТТН — відправити'),
      { type: 'telegram', text: 'Завис без ТТН 2 дні: #{номер} ({майданчик}, {сума} грн)' },
    ],
  }),
  example('Прийнято → створити ТТН і написати номер покупцю', {
    name: 'Автоматична ТТН',
    event: 'confirmed',
    actions: [{ type: 'ttn' }, { type: 'chat', text: '{імʼя}, ваше замовлення #{номер} зібрали! Номер ТТН: {ТТН}.' }],
  }),
  example('Відмова на суму від 1000 грн → задача мені', {
    name: 'Велика відмова — передзвонити',
    event: 'refused',
    conditions: { min_sum: 1000 },
    actions: [urgentTask('Передзвонити покупцю: відмова #{номер} на {сума} грн')],
  }),
  example('Покупець забрав посилку (Розетка) → подяка через добу', {
    name: 'Подяка після доставки (Розетка)',
    event: 'delivered',
    delay: '24h',
    work_hours: true,
    conditions: { marketplaces: ['rozetka'] },
    actions: [{ type: 'chat', text: '{імʼя}, дякуємо, що обрали нас! Якщо будуть питання щодо товару — пишіть сюди.' }],
  }),
  example('Скасовано → задача зʼясувати причину', {
    name: 'Скасування — зʼясувати причину',
    event: 'canceled',
    actions: [{ type: 'task', title: 'Чому скасували #{номер}?' }],
  }),
]
