/*
 * Keeps the seller's answers to common topics and lets a member try a question on them. Entries
 * are looked up by title when created and by id afterwards, so a topic sent twice stays one entry.
 * A separate route sums up how buyers of the last 90 days paid and had goods delivered, as facts
 * to write from. The trial question goes to the AI helper together with a function that builds an
 * answer from the entries themselves.
 */
import { mayUseShop } from '@/core/access'
import type { KnowledgeFacts } from '@/settings/knowledge'
import { askAi } from '../core/ai'
import { timeBefore } from '../core/days'
import { field } from '../core/fields'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { knownAnswer } from './knowledgeFacts'

const CONTENT = field.filled(8_000, 'Напишіть текст')
const NOT_KNOWN = 'Уточню це й одразу вам напишу.'

const askedEntry = ({ store, params }: RouteCall) =>
  store.knowledge.get(Number(params.id)) ?? refuse(404, 'Тему не знайдено')

/** The most frequent of these names, each with its share. */
function sharesOf(names: string[]): string[] {
  const counts = new Map<string, number>()
  // Empty names are not counted here but stay in `names.length`, so shares may add up to less than
  // 100%. Of 8 orders with 5 by card, 2 in cash and 1 blank, the result is 63% and 25%.
  for (const name of names) if (name) counts.set(name, (counts.get(name) ?? 0) + 1)
  // At most four names are kept, and a rare one shows at least 1%: 1 of 300 would round to 0.
  return [...counts]
    .sort(([, one], [, other]) => other - one)
    .slice(0, 4)
    .map(([name, count]) => `${name} — ${Math.max(1, Math.round((count / names.length) * 100))}%`)
}

export default [
  route('GET /api/knowledge-base', { right: 'member' }, ({ store }) => ({
    items: store.knowledge.all().toSorted((one, other) => one.id - other.id),
  })),
  route('GET /api/knowledge-base/facts', { right: 'member' }, ({ store, user, now }): KnowledgeFacts => {
    const since = timeBefore(now, 90)
    // Members see shares only from orders of the shops they may use, so two people can get
    // different figures.
    const orders = store.order.all().filter((order) => order.date_created >= since && mayUseShop(user, order.shop_id))
    return {
      payment: sharesOf(orders.map((order) => order.payment_option_name)),
      delivery: sharesOf(orders.map((order) => order.delivery_provider)),
    }
  }),
  route(
    'POST /api/knowledge-base',
    {
      right: 'settings',
      body: { title: field.filled(160, 'Вкажіть тему'), content: CONTENT, sort_order: field.whole(-1, 99).default(-1) },
    },
    ({ store: { knowledge }, body }) => {
      // A topic has one entry, also when it is sent again after a lost answer.
      const id = knowledge.find('title', body.title)?.id ?? knowledge.nextId()
      // For a known title this replaces the old entry whole: its text and place change, and it is
      // switched on again.
      return knowledge.put({ ...body, id, enabled: true, stock: false })
    },
  ),
  route(
    'PATCH /api/knowledge-base/:id',
    { right: 'settings', body: { content: CONTENT.optional(), enabled: field.flag().optional() } },
    (call) => {
      const entry = askedEntry(call)
      // New text clears the `stock` mark, while switching the entry on or off alone keeps it.
      return call.store.knowledge.put({ ...entry, ...call.body, stock: entry.stock && !call.body.content })
    },
  ),
  route('DELETE /api/knowledge-base/:id', { right: 'settings' }, (call) => {
    call.store.knowledge.remove(askedEntry(call).id)
  }),
  route(
    'POST /api/knowledge-base/test',
    { right: 'member', body: { question: field.filled(500, 'Напишіть питання') } },
    ({ store, at, body: { question } }) => {
      // NOT_KNOWN stands in when no entry in use fits the question.
      const play = () => `Вітаю! ${knownAnswer(store, question) ?? NOT_KNOWN}`
      return playedAnswer({ answer: askAi(store, { feature: 'kb_test', prompt: question }, at, play) }, question)
    },
  ),
]
