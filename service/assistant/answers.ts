import type { AssistantAction, AssistantAnswer } from '@/assistant/advice'
import { hasRight, PAGE_SECTIONS } from '@/core/access'
import type { FeatureEntry } from '@/core/shell'
import type { Due } from '../core/due'
import type { RouteCall } from '../core/route'
import type { AssistantTalkFacts } from './assistantFacts'
import { bestFeature, featureText } from './featureSearch'
import { checkUpAnswer, restockAnswer, type ShopAnswer, salesAnswer, topProductsAnswer } from './shopAnswers'

export interface Outcome extends Pick<AssistantTalkFacts, 'status'> {
  answer: AssistantAnswer
  tools?: string
}

export const TO_SUPPORT: AssistantAction = { label: 'Написати в підтримку', go: 'support' }
const CALL_ME: AssistantAction = { label: 'Подзвоніть мені', go: 'callback:other' }

const WANTS_PERSON = /людин|оператор|(по|пере)дзвоніть|зателефонуйте|спеціаліст/
const ASKS_HOW = /^(а )?(як|де|куди|чи можна)\s(?!(справи|йдуть|ідуть))/

/** The first whose words are in the question answers. */
const TOOLS: [tool: string, words: RegExp, answer: ShopAnswer][] = [
  ['account_issues', /перевір.*(акаунт|магазин)|зламан/, checkUpAnswer],
  ['restock_candidates', /докуп|закупити|що закінчу/, restockAnswer],
  ['top_products', /найприбутков|найкраще прода|найпопулярн|топ.товар/, topProductsAnswer],
  ['sales_kpi', /виручк|прибут[оку]+(?![а-яі])|продажі|зароб|оборот(?!н)|скільки замовлень/, salesAnswer],
]

function wayTo({ go }: FeatureEntry): AssistantAction[] {
  if (!go || 'url' in go) return []
  if ('page' in go) return [{ label: 'Перейти', go: `page:${go.page}` }]
  const section = go.detail && Reflect.get(go.detail, 'section')
  if (section) return [{ label: 'Відкрити налаштування', go: `settings:${section}` }]
  return go.event === 'kordyx:open-support' ? [TO_SUPPORT] : []
}

function isOpenTo({ user }: RouteCall, { go }: FeatureEntry) {
  if (!go || !('page' in go) || go.page === 'settings') return true
  if (go.page === 'finance') return hasRight(user, 'finance')
  const section = PAGE_SECTIONS[go.page]
  return !section || hasRight(user, section)
}

export function answerQuestion(call: RouteCall, typed: string): Outcome {
  const question = typed.toLowerCase()
  if (WANTS_PERSON.test(question)) {
    const text = 'Звісно, покличу людину. Залиште номер — наш спеціаліст подзвонить, коли вам зручно.'
    return { status: 'escalate', answer: { text, mood: 'point', actions: [CALL_ME, TO_SUPPORT] } }
  }
  const tool = !ASKS_HOW.test(question) && TOOLS.find(([, words]) => words.test(question))
  if (tool) return { status: 'ok', tools: tool[0], answer: tool[2](call, question) }
  const feature = bestFeature(question, (entry) => isOpenTo(call, entry))
  if (feature) return { status: 'ok', answer: { text: featureText(feature), mood: 'point', actions: wayTo(feature) } }
  const text = 'Цього я поки не знаю. Пошукаю й повернусь із відповіддю, а якщо терміново — напишіть нашій команді.'
  return { status: 'fallback', answer: { text, mood: 'think', actions: [TO_SUPPORT] } }
}

const LOOKS_FOR_MS = 5 * 60_000

/** A question that found no answer is taken up again a little later. */
export const followUp: Due = ({ store, now, at }) => {
  for (const talk of store.assistantTalk.where('status', 'fallback')) {
    if (Date.parse(talk.created_at) + LOOKS_FOR_MS > now.getTime()) continue
    store.assistantTalk.put({ ...talk, status: 'fallback_done' })
    store.assistantTalk.put({
      ...talk,
      id: store.assistantTalk.nextId(),
      created_at: at,
      status: 'followup',
      answer: 'У довідці Kordyx про це нічого немає. Напишіть у підтримку — там відповідає наша команда.',
      followup: { kind: 'answer', actions: [TO_SUPPORT] },
    })
  }
}
