/*
 * Turns the assistant's raw codes for outcomes, events, alerts, pages and tools into Ukrainian
 * text for the operator. Lookups go from the whole code to its prefix and then to its part before
 * a colon, and a code that nothing matches is shown as it is. The order matters because codes
 * overlap: a bare `ask` is a widget event, while `ask:` with words after it is a question with its
 * text.
 */
import { ONBOARDING_STEP_TITLES } from '@/assistant/onboarding'
import { entryOf } from '@/core/collections'
import type { PageKey } from '@/core/shell'
import { labelOf, type Table } from '../labels'

export const ASSISTANT_STEP_LABELS: Table = ONBOARDING_STEP_TITLES

const ASSISTANT_TOOL_LABELS = {
  sales_kpi: 'Продажі',
  top_products: 'Топ товарів',
  stock_summary: 'Склад',
  restock_candidates: 'Що докупити',
  account_issues: 'Проблеми акаунта',
  integration_status: 'Підключення',
}

/**
 * Keyed by the `status` of an exchange. The `ok` entry is also what a card falls back to for an
 * unknown status, so it has to stay.
 */
export const REPLY_OUTCOMES: Table<{ label: string; color: string }> = {
  ok: { label: 'відповів', color: '#10b981' },
  fallback: { label: 'без відповіді', color: '#f59e0b' },
  escalate: { label: 'покликав людину', color: '#ef4444' },
  blocked: { label: 'відхилив небезпечний файл', color: '#ef4444' },
  fallback_done: { label: 'без відповіді → перепитав', color: '#f59e0b' },
  followup: { label: 'пізня відповідь (ще не бачили)', color: '#8b5cf6' },
  followup_seen: { label: 'пізня відповідь — побачили', color: '#8b5cf6' },
  idea: { label: 'передав команді', color: '#94a3b8' },
  ok_rechecked: { label: 'відповів · перевірено після оновлення знань', color: '#10b981' },
  followup_stale: { label: 'пізня відповідь — не показана (застаріла)', color: '#94a3b8' },
}

const WIDGET_EVENT_LABELS = {
  shown: 'показав сам',
  open: 'відкрив',
  minimize: 'згорнув',
  ask: 'поставив питання',
  next: 'далі',
  try: '«Спробувати тут»',
  hide_forever: 'сховав (тепер — тихий режим)',
  quiet_on: 'увімкнув тихий режим',
  quiet_off: 'вимкнув тихий режим',
  'tour:start': 'почав екскурсію',
  'tour:later': 'екскурсію — пізніше',
  'mobile-ok': 'продовжив на телефоні',
  'mode:setup': 'обрав налаштування',
  app_offer_shown: 'побачив пропозицію застосунку',
  app_offer_never: 'не хоче застосунку',
  followup_open: 'відкрив пізню відповідь',
}

const ALERT_KIND_LABELS = {
  refund: 'повернення/обмін у чаті',
  unanswered: 'клієнти чекають відповіді',
  refused: 'відмови від посилки',
  no_ttn: 'замовлення без ТТН',
  arrived: 'посилки у відділенні',
  unconfirmed: 'нові непідтверджені',
  fiscal: 'чекають чек',
  mono: 'нові оплати mono',
  ended_keys: 'ключі більше не діють',
  restock: 'закінчується товар',
  tasks: 'прострочені задачі',
  np: 'Нова Пошта не підключена',
  bank: 'банк не підключено',
  auto: 'автоматика вимкнена',
  replied: 'відповідь клієнту',
  disc_ending: 'знижки Prom закінчуються',
  no_np_key: 'немає ключа Нової Пошти',
  competitor: 'конкурент змінив ціну',
  watch_offer: 'запропонував стежити за конкурентами',
  card_refresh: 'короткий опис топ-товару',
  support: 'відповідь підтримки',
  notify_setup: 'налаштувати сповіщення',
  app_offer: 'запропонував застосунок з App Store',
  no_cost: 'товари без собівартості',
}

/**
 * Typed by `PageKey`, so a page added to the shell without a label here fails to compile.
 */
const PAGE_LABELS: Record<PageKey, string> = {
  orders: 'Замовлення',
  chats: 'Чати',
  stock: 'Склад',
  overview: 'Огляд',
  tasks: 'Задачі',
  ailisting: 'AI-картки',
  automations: 'Автоматизації',
  pos: 'Каса',
  customers: 'Покупці',
  calls: 'Дзвінки',
  invoices: 'Рахунки',
  catalog: 'Каталог',
  products: 'Аналітика товарів',
  finance: 'Фінанси',
  market: 'Аналіз ринку',
  pipelines: 'Воронки',
  suppliers: 'Постачальники',
  production: 'Виробництво',
  adshub: 'Ads Hub',
  adexport: 'Експорт реклами',
  settings: 'Налаштування',
  admin: 'Адмін',
}
/** Where a question was asked; a page that is not ours any more keeps its key. */
export const pageText = (page: string) => page && `на сторінці «${labelOf(PAGE_LABELS, page)}»`
const ORDER_FILTERS = {
  no_ttn: 'без ТТН',
  refused: 'відмови',
  arrived: 'у відділенні',
  waiting: 'нові',
  awaiting_fiscal: 'чекають чек',
  mono: 'звірка mono',
}
/**
 * Spread first, so a screen listed below would win over an onboarding step with the same key.
 */
const WIDGET_SCREENS = {
  ...ASSISTANT_STEP_LABELS,
  tour_offer: 'пропозиція екскурсії',
  tips: 'поради',
  alerts: '«Зараз важливо»',
}

export function assistantStepLabel(step: string): string {
  // Without a match the array is empty, `stop` is undefined and the table decides. Stops count
  // from 0 in the code and from 1 in the text, so `tour_2` gives «екскурсія, зупинка 3». `stop` is
  // still a string in the test, so `'0'` is truthy and the first stop isn't lost.
  const [, stop] = /^tour_(\d+)$/.exec(step) ?? []
  return stop ? `екскурсія, зупинка ${Number(stop) + 1}` : labelOf(WIDGET_SCREENS, step)
}

/**
 * Folds families of kinds into one phrase: `restock_41` is looked up as `restock`, and whatever
 * starts with `sync_` shares one text. An unknown kind gives undefined rather than the code, so
 * that each caller can choose what to try next.
 */
function knownAlert(kind: string) {
  if (kind.startsWith('sync_')) return 'майданчик не синхронізується'
  return entryOf(ALERT_KIND_LABELS, kind.startsWith('restock_') ? 'restock' : kind)
}
export const alertKindLabel = (kind: string) => knownAlert(kind) ?? kind

/**
 * What was done with an alert, by the start of the code; the remainder names the alert.
 * `off_no_ttn` becomes «порада «не зараз»: замовлення без ТТН». No prefix here begins another, so
 * their order doesn't matter.
 */
const ALERT_DEEDS = {
  off_: 'порада «не зараз»: ',
  checked_: 'позначив «Перевірено»: ',
  say_: 'Блимаш підказав: ',
  nudge_: 'Блимаш нагадав: ',
  later_: '«Згодом»: ',
  go_: 'перейшов: ',
}

export function assistantActionLabel(action: string): string {
  // The whole code is tried first, and an alert kind on its own means that it was pressed:
  // `refund` gives «натиснув: повернення/обмін у чаті». A bare `replied` therefore ends here as an
  // alert, and only `replied:` with a tail reaches the phrase further down.
  const alert = knownAlert(action)
  const known = entryOf(WIDGET_EVENT_LABELS, action) ?? (alert && `натиснув: ${alert}`)
  if (known) return known
  const [prefix, deed] = Object.entries(ALERT_DEEDS).find(([start]) => action.startsWith(start)) ?? []
  if (prefix) return deed + alertKindLabel(action.slice(prefix.length))
  // `rest` is only the part between the first and the second colon. A question may hold colons of
  // its own, so `ask` cuts its text from the whole action: `ask:о 10:30?` keeps «о 10:30?».
  const [head, rest = ''] = action.split(':')
  // The values are all built on each call, before `head` picks one, so every phrase must cope with
  // a `rest` that was meant for another.
  const phrases = {
    ans: `відповів: ${rest}`,
    skip: `пропустив «${labelOf(ASSISTANT_STEP_LABELS, rest)}»`,
    seen: 'переглянув',
    page: `перейшов на «${labelOf(PAGE_LABELS, rest)}»`,
    callback: 'заявка на дзвінок',
    shop: 'відкрив налаштування ФОПа',
    wizard: 'майстер підключення',
    ask: `питання: ${action.slice(4)}`,
    orders: `відкрив замовлення: ${labelOf(ORDER_FILTERS, rest)}`,
    chats: rest === 'thread' ? 'відкрив чат клієнта' : 'відкрив непрочитані чати',
    reply: 'відповідь клієнту з Блимаша',
    file: 'надіслав файл',
    replied: 'відповів клієнту з Блимаша',
  }
  return entryOf(phrases, head) ?? action
}

/**
 * Used for JSON that can't be parsed, and outside a card also for a kind that isn't in the table.
 */
const LATE_ANSWER = 'пізня відповідь'
const REPLY_KINDS = {
  admin_bubble: 'ви від імені Блимаша · спливаюче',
  admin_chat: 'ви від імені Блимаша · у чаті',
  update: 'після оновлення знань',
  late: 'перепитав після збою',
}

function assistantReplyKindLabel(tools: string, otherKind: string): string {
  try {
    // JSON that was cut short throws and lands in the catch, which ignores `otherKind`. JSON that
    // parses but has a kind unknown to the table gets `otherKind`.
    return entryOf(REPLY_KINDS, JSON.parse(tools).kind) ?? otherKind
  } catch {
    return LATE_ANSWER
  }
}

/** What made an answer special, or else the data that it used. The user card takes a kind that it doesn't know for a retry. */
export function toolChips(tools: string, isInCard = false): string[] {
  // Only a card reads a leading `[` as JSON; elsewhere such a string goes on to the comma split.
  if (tools.startsWith('{') || (isInCard && tools.startsWith('[')))
    return [assistantReplyKindLabel(tools, isInCard ? REPLY_KINDS.late : LATE_ANSWER)]
  // Empty pieces drop out, so empty `tools` gives no chips, and `sales_kpi,,sales_kpi` gives a
  // single «Продажі».
  return [...new Set(tools.split(',').filter(Boolean))].map((tool) => labelOf(ASSISTANT_TOOL_LABELS, tool.trim()))
}
