import { type DropperLedger, type DropperPayoutRecord, requestedSum } from '@/dropship/dropper'
import type { Store } from '../core/facts'
import { rounded, shownSum, sumOf } from '../core/money'
import { refuse } from '../core/refusal'
import { isOnWayToBuyer } from './dropperOrder'
import { type DropperLinkFacts, tellDropper } from './linkFacts'

/** One line between the seller and a dropper. It is never changed, only voided. */
export interface EntryFacts {
  id: number
  link: number
  order: number | null
  kind: keyof typeof LABELS
  /** Above 0 the seller owes it to the dropper. */
  amount: number
  note: string
  created_at: string
  /** Until then it is on hold. */
  available_at: string
  void: boolean
  voided_at?: string
}
interface PayoutFacts extends DropperPayoutRecord {
  link: number
}
declare module '../core/facts' {
  interface Facts {
    dropperEntry: EntryFacts
    dropperPayout: PayoutFacts
  }
}

const LABELS = {
  margin: 'Заробіток',
  cod_fee: 'Комісія контролю оплати',
  deposit: 'Повернення застави',
  refusal: 'Утримання за відмову',
  payout: 'Виплата',
  adjustment: 'Коригування',
}
export const entryLabel = ({ kind, order }: EntryFacts) => (order ? `${LABELS[kind]}, №${order}` : LABELS[kind])

type NewEntry = Pick<EntryFacts, 'link' | 'kind' | 'amount'> &
  Partial<Pick<EntryFacts, 'order' | 'note' | 'available_at'>>

export function book(store: Store, entry: NewEntry, at: string) {
  const amount = rounded(entry.amount)
  if (amount === 0) return
  const usual = { order: null, note: '', available_at: at }
  store.dropperEntry.put({ ...usual, ...entry, amount, id: store.dropperEntry.nextId(), created_at: at, void: false })
}

export function voidEntries(store: Store, order: number, kind: EntryFacts['kind'], at: string) {
  for (const entry of store.dropperEntry.where('order', order))
    if (!entry.void && entry.kind === kind) store.dropperEntry.put({ ...entry, void: true, voided_at: at })
}

/** Oldest first. */
export const entriesOf = (store: Store, link: number) =>
  store.dropperEntry
    .where('link', link)
    .toSorted((one, other) => one.created_at.localeCompare(other.created_at) || one.id - other.id)

export const bookedSum = (entries: readonly EntryFacts[]) => sumOf(entries, (entry) => (entry.void ? 0 : entry.amount))

export function balanceOf(store: Store, link: DropperLinkFacts, at: string) {
  const entries = store.dropperEntry.where('link', link.id)
  const balance = bookedSum(entries.filter(({ available_at }) => available_at <= at))
  const onHold = bookedSum(entries.filter(({ available_at }) => available_at > at))
  const travelling = store.dropperOrder
    .where('link', link.id)
    .reduce((sum, order) => (isOnWayToBuyer(order) ? sum + (order.margin ?? 0) : sum), 0)
  return {
    balance,
    pending: rounded(onHold + travelling),
    requested: rounded(requestedSum(store.dropperPayout.where('link', link.id))),
    blocked: link.ship_mode === 'seller' && -balance > link.debt_limit,
  }
}

export function ledgerOf(store: Store, link: DropperLinkFacts, at: string): DropperLedger {
  const entries = entriesOf(store, link.id).map((entry) => ({
    id: entry.id,
    created_at: entry.created_at,
    label: entryLabel(entry),
    amount: entry.amount,
    pending: !entry.void && entry.available_at > at,
    available_at: entry.available_at,
    note: entry.note,
    void: entry.void,
  }))
  const payouts = store.dropperPayout
    .where('link', link.id)
    .map(({ id, status, amount, card }) => ({ id, status, amount, card }))
  return { entries: entries.reverse(), payouts: payouts.sort((one, other) => other.id - one.id) }
}

/** What open requests ask for is spoken for, but for the one that is being paid. */
function needPayable(store: Store, link: DropperLinkFacts, amount: number, at: string, paid?: PayoutFacts) {
  const { balance, requested } = balanceOf(store, link, at)
  const spokenFor = rounded(requested - (paid?.amount ?? 0))
  const free = Math.max(0, rounded(balance - spokenFor))
  if (amount <= free) return
  const why = spokenFor > 0 ? `: на ${shownSum(spokenFor)} вже є запит на виплату` : ''
  refuse(409, `До виплати доступно лише ${shownSum(free)}${why}`)
}

export function requestPayout(store: Store, link: DropperLinkFacts, amount: number, card: string, at: string) {
  needPayable(store, link, amount, at)
  return store.dropperPayout.put({ id: store.dropperPayout.nextId(), link: link.id, status: 'requested', amount, card })
}

function openRequest(store: Store, link: DropperLinkFacts, id: number): PayoutFacts {
  const request = store.dropperPayout.get(id)
  if (request?.link !== link.id) return refuse(404, 'Запит на виплату не знайдено')
  if (request.status === 'requested') return request
  return refuse(409, request.status === 'paid' ? 'Цей запит уже виплачено' : 'Цей запит уже відхилено')
}

interface Payment {
  amount: number
  note: string
  payout_id?: number | null
}
export function payOut(store: Store, link: DropperLinkFacts, { amount, note, payout_id }: Payment, at: string) {
  const request = payout_id ? openRequest(store, link, payout_id) : undefined
  needPayable(store, link, amount, at, request)
  if (request) store.dropperPayout.put({ ...request, amount, status: 'paid' })
  book(store, { link: link.id, kind: 'payout', amount: -amount, note }, at)
  tellDropper(store, link.id, `Постачальник виплатив вам ${shownSum(amount)}`, at)
}

export function rejectPayout(store: Store, link: DropperLinkFacts, id: number, at: string) {
  const { amount } = store.dropperPayout.put({ ...openRequest(store, link, id), status: 'rejected' })
  tellDropper(store, link.id, `Запит на виплату ${shownSum(amount)} відхилено`, at)
}

export function checkCard(typed: string) {
  if (!/^\d{16}$/.test(typed.replace(/\s/g, ''))) refuse(400, 'Номер картки — це 16 цифр')
}
