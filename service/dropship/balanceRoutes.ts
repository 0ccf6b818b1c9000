import type { DropperBalanceRow } from '@/dropship/dropper'
import { field } from '../core/fields'
import { rounded, sumOf } from '../core/money'
import { playedAnswer } from '../core/played'
import { type RouteCall, refuse, route } from '../core/route'
import { balanceOf, book, ledgerOf, payOut, rejectPayout } from './balanceFacts'
import { isOnWayToBuyer } from './dropperOrder'
import { askedLink, type DropperLinkFacts, shownLinks } from './linkFacts'
import { logDropship, shownOrders } from './shipper'
import { MONTH, statementFile } from './statement'

function balanceRow(call: RouteCall, link: DropperLinkFacts): DropperBalanceRow {
  const money = balanceOf(call.store, link, call.at)
  const orders = shownOrders(call, link.id)
  const collected = orders.filter(({ delivery_state }) => delivery_state === 'delivered')
  const refused = orders.filter(({ delivery_state }) => delivery_state === 'refused').length
  const ended = collected.length + refused
  return {
    link_id: link.id,
    name: link.name,
    ship_mode: link.ship_mode,
    is_active: link.is_active,
    ...money,
    we_owe: Math.max(0, money.balance),
    dropper_owes: Math.max(0, -money.balance),
    buyout_pct: ended > 0 ? Math.round((100 * collected.length) / ended) : null,
    delivered: collected.length,
    refused,
    in_transit: orders.filter(isOnWayToBuyer).length,
    turnover: sumOf(collected, ({ amount_due, cod_amount }) => amount_due ?? cod_amount),
  }
}

/** Members from whom money is hidden don't see these sums either. */
const needSight = ({ need }: RouteCall) => need('finance', 'bank')

function linkToSettle(call: RouteCall) {
  call.need('finance')
  return askedLink(call)
}

const NOTE = field.text(500).default('')
const PAYOUT = { amount: field.number(0.01, 1e9).transform(rounded), note: NOTE, payout_id: field.maybe(field.id()) }
const ADJUSTMENT = { amount: field.number(-1e9, 1e9).transform(rounded), note: field.filled(500, 'Вкажіть причину') }

export default [
  route('GET /api/dropper-balances', { right: 'orders' }, (call) => {
    needSight(call)
    return { items: shownLinks(call).map((link) => balanceRow(call, link)) }
  }),
  route('GET /api/dropper-links/:id/ledger', { right: 'orders' }, (call) => {
    needSight(call)
    return ledgerOf(call.store, askedLink(call), call.at)
  }),
  route('GET /api/dropper-links/:id/statement.xlsx', { right: 'orders', query: { month: MONTH } }, (call) => {
    needSight(call)
    return statementFile(call.store, askedLink(call), call.at, call.query.month)
  }),
  route('POST /api/dropper-links/:id/payout', { right: 'orders', body: PAYOUT }, (call) => {
    const link = linkToSettle(call)
    payOut(call.store, link, call.body, call.at)
    logDropship(call, link, `Записано виплату дроперу «${link.name}»`)
    return playedAnswer({ ok: true }, call.body.note)
  }),
  route('POST /api/dropper-links/:id/adjust', { right: 'orders', body: ADJUSTMENT }, (call) => {
    const link = linkToSettle(call)
    if (call.body.amount === 0) refuse(400, 'Вкажіть суму')
    book(call.store, { link: link.id, kind: 'adjustment', ...call.body }, call.at)
    logDropship(call, link, `Скориговано баланс дропера «${link.name}»`)
  }),
  route('POST /api/dropper-links/:id/payouts/:payout/reject', { right: 'orders' }, (call) =>
    rejectPayout(call.store, linkToSettle(call), Number(call.params.payout), call.at),
  ),
]
