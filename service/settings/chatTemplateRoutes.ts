/*
 * Lets a shop keep its chat templates, add ready Viber ones and try a text on a real order before
 * saving it. Creating and changing take the same body, and the preview takes the same filter
 * fields, so what is tried is described just as it would be stored. The preview measures the
 * newest order that the caller may open against the filters, and where that one fails, fills the
 * text from the newest order that passes. Reading the list needs the member right, and the other
 * routes need settings.
 */
import { hasRight, mayUseShop } from '@/core/access'
import { gapIn } from '@/core/spelling'
import { chosenLabels, VIBER_FILTERS, type ViberFilters, type ViberPreviewAnswer } from '@/settings/chatTemplate'
import { field } from '../core/fields'
import { type RouteCall, refuse, route } from '../core/route'
import type { OrderFacts } from '../orders/orderFacts'
import { shownNumber } from '../orders/orderNumbers'
import { fillText, unmetFilters, VIBER_PRESETS } from '../orders/templateFacts'

const LONGEST_TEXT = 4_000

function filterField(name: keyof ViberFilters) {
  // The accepted keys come from the group of this name in VIBER_FILTERS, so a value added there is
  // accepted here too.
  const keys = VIBER_FILTERS.flatMap((group) => (group.name === name ? Object.keys(group.values) : []))
  return field.list(field.oneOf(keys), keys.length).default([])
}
const FILTERS = {
  viber_statuses: filterField('viber_statuses'),
  viber_payments: filterField('viber_payments'),
  viber_carriers: filterField('viber_carriers'),
}
const TEMPLATE = {
  label: field.filled(120, 'Вкажіть назву шаблону'),
  text: field.exact(LONGEST_TEXT).refine((text) => text.trim() !== '', 'Напишіть текст шаблону'),
  viber_on: field.flag().default(false),
  ...FILTERS,
}

const askedTemplate = ({ store, params }: RouteCall) =>
  store.chatTemplate.get(Number(params.id)) ?? refuse(404, 'Шаблон не знайдено')

function preview(call: RouteCall<ViberFilters & { text: string }>): ViberPreviewAnswer {
  const { store, user, body } = call
  // The preview tells of a buyer, so it takes only orders that this person could open.
  const orders = (hasRight(user, 'orders') ? store.order.all() : [])
    // A sale at the counter has nobody to write to.
    .filter(({ shop_id, client_first_name, phone }) => mayUseShop(user, shop_id) && (client_first_name || phone))
    .sort((one, other) => other.date_created.localeCompare(one.date_created))
  const [latest] = orders
  // Holds the filter groups that the newest order fails. It is empty without orders, so `matches`
  // below has to ask for an order as well.
  const unmet = latest ? unmetFilters(store, body, latest) : []
  // Orders are sorted newest first, so this finds the newest one that passes every filter. It is
  // sought only when the latest fails.
  const other = unmet.length > 0 ? orders.find((order) => unmetFilters(store, body, order).length === 0) : undefined
  const shown = other ?? latest
  const text = shown ? fillText(call, body.text, shown) : ''
  const reasons = unmet.map(
    (group) => `${group.caption.toLowerCase()} не «${chosenLabels(body, group).join('» і не «')}»`,
  )
  const gap = gapIn(text)?.[0]
  // A gap counts against the latest order only when the text was filled from it. If order 12 fails
  // on payment and order 9 fills the text, the reasons name the payment alone.
  if (gap && shown === latest) reasons.push(`нічого підставити замість ${gap}`)
  const numberOf = (order?: OrderFacts) => (order ? String(shownNumber(store, order) ?? order.order_id) : null)
  return {
    order_id: numberOf(latest),
    matches: Boolean(latest) && reasons.length === 0,
    reasons,
    shown_matches: Boolean(other),
    shown_order_id: numberOf(other),
    text,
  }
}

export default [
  route('GET /api/chat-templates', { right: 'member' }, ({ store }) => ({
    items: store.chatTemplate.all().toSorted((one, other) => one.id - other.id),
  })),
  route('POST /api/chat-templates', { right: 'settings', body: TEMPLATE }, ({ store, body }) =>
    store.chatTemplate.put({ ...body, id: store.chatTemplate.nextId(), is_review_request: false, order_only: false }),
  ),
  route('PATCH /api/chat-templates/:id', { right: 'settings', body: TEMPLATE }, (call) => {
    // The body is a whole template and not a set of differences: a filter left out is stored as an
    // empty list, and `viber_on` left out as false.
    const known = askedTemplate(call)
    // Taken off the Viber button, a template for orders alone would be offered nowhere.
    return call.store.chatTemplate.put({ ...known, ...call.body, order_only: known.order_only && call.body.viber_on })
  }),
  route('DELETE /api/chat-templates/:id', { right: 'settings' }, (call) => {
    call.store.chatTemplate.remove(askedTemplate(call).id)
  }),
  route('POST /api/chat-templates/viber-presets', { right: 'settings' }, ({ store: { chatTemplate } }) => {
    // A template with the same label that is off for Viber does not hold a preset back.
    for (const preset of VIBER_PRESETS)
      if (!chatTemplate.where('label', preset.label).some(({ viber_on }) => viber_on))
        chatTemplate.put({ ...preset, id: chatTemplate.nextId() })
  }),
  route(
    'POST /api/chat-templates/viber-preview',
    { right: 'settings', body: { text: field.exact(LONGEST_TEXT).default(''), ...FILTERS } },
    preview,
  ),
]
