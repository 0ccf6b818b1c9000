/*
 * Chooses the assistant's reply to a typed question by trying rules in a fixed order. A short
 * question about other days is first completed from an earlier one; then come the wish for a
 * person, thanks, the shop tools, deeds the person has no right to, and the feature search. The
 * first rule that fits answers, and the fallback sends the person to support. Each reply comes
 * with a status, and with the tool's name where a tool gave it.
 */
import type { AssistantAction, AssistantAnswer } from '@/assistant/advice'
import { hasRight, PAGE_SECTIONS } from '@/core/access'
import { SECTION_LABELS } from '@/core/roles'
import { type Work, whoseWork } from '@/core/whoseWork'
import { timeBefore } from '../core/days'
import type { RouteCall } from '../core/route'
import { askedOfOtherDays } from './askedSales'
import type { AssistantTalkFacts } from './assistantFacts'
import { bestFeature, type Feature, featureText } from './featureSearch'
import { checkUpAnswer, restockAnswer, type ShopAnswer, salesAnswer, topProductsAnswer } from './shopAnswers'

export interface Outcome extends Pick<AssistantTalkFacts, 'status'> {
  answer: AssistantAnswer
  /**
   * Set just where a shop tool answered; the other outcomes leave it out.
   */
  tools?: string
}

export const TO_SUPPORT: AssistantAction = { label: 'Написати в підтримку', go: 'support' }
const CALL_ME: AssistantAction = { label: 'Подзвоніть мені', go: 'callback:other' }

const WANTS_PERSON = /людин|оператор|(по|пере)дзвоніть|зателефонуйте|спеціаліст/
/**
 * The whole text must consist of these words and punctuation. Thanks followed by a real question
 * does not match and goes on to the later rules.
 */
const IS_THANKS = /^\s*((дякую|дяка|спасибі|щиро|дуже|красно|велике|вам)\P{L}*)+$/u
/**
 * Questions of how or where skip the tools, so «як видати чек» looks for instructions. The
 * lookahead lets «як йдуть продажі» through to the sales figures.
 */
const ASKS_HOW = /^(а )?(як|де|куди|чи можна)\s(?!(справи|йдуть|ідуть))/

/** The first whose words are in the question answers. */
const TOOLS: [tool: string, words: RegExp, answer: ShopAnswer][] = [
  [
    'account_issues',
    /перевір.*(акаунт|магазин)|зламан|з чого почати|(скільки|які|є) .*(без (ттн|накладн)|без чек|чекають)/,
    checkUpAnswer,
  ],
  [
    'account_issues',
    // Not «Прийшов брак, що робити?».
    /^((привіт|вітаю|добр\S+ \S+)[\s,.!]+)?((а|ну|то) )*що ([^\s,]+ )*(робити|чекає)( (на мене|зараз|сьогодні|далі|спершу|першим))*[\s?!.]*$/,
    checkUpAnswer,
  ],
  ['restock_candidates', /докуп|закупити|що закінчу|(що|чого) .*(замовити|не вистача|купити)/, restockAnswer],
  [
    'top_products',
    /найприбутков|найкраще прода|прода\S+ найкраще|найпопулярн|топ.товар|товар\S* .*найбільше|найбільше .*товар/,
    topProductsAnswer,
  ],
  [
    'sales_kpi',
    /виручк|прибут[оку]+(?![а-яі])|маржа|середн\S+ чек|продаж[іа]|зароб|оборот(?!н)|скільки (\S+ )?прода[вл](?!ц)|скільки( \S+)? замовлень/,
    salesAnswer,
  ],
]

/** Deeds that take a right: the way to a button that isn't there helps nobody. */
const DEEDS: [words: RegExp, right: Work][] = [
  [
    /(скас|відмін|видал|поверн)\S* .*замовлен|замовлен\S* .*(скас|відмін|видал|поверн)|поверн\S+ (товар|кошт|грош)/,
    'order_cancel',
  ],
  [/(вида|проби|випис|створи|зроби)\S* .*чек/, 'receipts'],
  [/(створи|випис|зроби|оформи)\S* .*(ттн|накладн)/, 'ttn'],
  [/(зміни|постави)\S* .*статус/, 'order_status'],
  [/(зміни|постави|підня|знизи)\S* .*цін/, 'prices'],
  [/(зміни|виправ)\S* .*залиш|списа\S+ товар/, 'stock_edit'],
  [/(прийн|прийм|оформ)\S* .*поверненн/, 'order_cancel'],
  [/розсилк/, 'bulk_export'],
  [/баланс|звір(к|ц)/, 'bank'],
]
/**
 * The first matching deed alone decides. An empty result, whether no deed matched or the person
 * may do it, lets the question go on to the feature search.
 */
const refusalFor = ({ user }: RouteCall, question: string) => {
  const deed = DEEDS.find(([words]) => words.test(question))
  return deed && whoseWork(user, deed[1])
}

/**
 * An entry leads to a page, an event or an outside address. Addresses get no button here, nor do
 * events that neither name a settings section nor open support.
 */
function wayTo({ go }: Feature): AssistantAction[] {
  if (!go || 'url' in go) return []
  if ('page' in go) return [{ label: 'Перейти', go: `page:${go.page}` }]
  const section = go.detail && Reflect.get(go.detail, 'section')
  if (section) return [{ label: 'Відкрити налаштування', go: `settings:${section}` }]
  return go.event === 'kordyx:open-support' ? [TO_SUPPORT] : []
}

/** Why this person can't go where the entry leads: the way to some other place would answer nothing. */
function closedText({ user }: RouteCall, { go, where }: Feature): string | null {
  // The entry counts as settings work only if every listed way starts there. One other way is
  // enough to go on to the page checks.
  if (where?.split('; ').every((way) => way.startsWith('Налаштування → ФОПи'))) return whoseWork(user, 'settings')
  if (!go || !('page' in go)) return null
  if (go.page === 'finance') return whoseWork(user, 'finance')
  const section = PAGE_SECTIONS[go.page]
  // A page that belongs to no section is open to everyone, as is one whose section the person has
  // a right to.
  if (!section || hasRight(user, section)) return null
  return `Розділ «${SECTION_LABELS[section]}» вам не відкрито. Якщо він потрібен для роботи, попросіть власника акаунта.`
}

const toolFor = (question: string) =>
  ASKS_HOW.test(question) ? undefined : TOOLS.find(([, words]) => words.test(question))

/**
 * The tools whose questions can be asked again for another period.
 */
const OF_DAYS = new Set(['top_products', 'sales_kpi'])
/** With what a question about other days leaves to the one that was asked within the hour before. */
function wholeQuestion({ store, user, now }: RouteCall, question: string): string {
  const hourAgo = timeBefore(now, 1 / 24)
  // The talk keeps questions as typed, so a bare «а торік?» matches no tool and is passed over. A
  // following «а сьогодні?» still finds the full question before it.
  const earlier = store.assistantTalk
    .where('user_id', user.id)
    .flatMap(({ created_at, question }) => (created_at > hourAgo ? question.toLowerCase() : []))
    .findLast((one) => OF_DAYS.has(toolFor(one)?.[0] ?? ''))
  // With no earlier question the revenue is meant: «а вчора?» becomes «а вчора? виручка» and
  // reaches the sales tool. A question that is complete in itself comes back as null and is used
  // unchanged.
  return askedOfOtherDays(question, earlier ?? 'виручка', now) ?? question
}

export function answerQuestion(call: RouteCall, typed: string): Outcome {
  // The patterns in this file are written in lower case and do not ignore case, so the text has to
  // be lowered before any of them is tried.
  const question = wholeQuestion(call, typed.toLowerCase())
  if (WANTS_PERSON.test(question)) {
    const text = 'Звісно, покличу людину. Залиште номер — наш спеціаліст подзвонить, коли вам зручно.'
    return { status: 'escalate', answer: { text, mood: 'point', actions: [CALL_ME, TO_SUPPORT] } }
  }
  if (IS_THANKS.test(question))
    return { status: 'ok', answer: { text: 'Будь ласка! Питайте, щойно щось знадобиться.', mood: 'happy' } }
  const tool = toolFor(question)
  // Tools come before the refusals because they read figures, while the deed patterns are loose
  // enough to catch such questions too.
  if (tool) return { status: 'ok', tools: tool[0], answer: tool[2](call, question) }
  const refusal = refusalFor(call, question)
  if (refusal) return { status: 'ok', answer: { text: refusal, mood: 'point' } }
  const feature = bestFeature(question)
  const closed = feature && closedText(call, feature)
  if (closed) return { status: 'ok', answer: { text: closed, mood: 'point' } }
  if (feature) return { status: 'ok', answer: { text: featureText(feature), mood: 'point', actions: wayTo(feature) } }
  const text = 'Цього я поки не знаю. Напишіть нашій команді — вона підкаже.'
  return { status: 'fallback', answer: { text, mood: 'think', actions: [TO_SUPPORT] } }
}
