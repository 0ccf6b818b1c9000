/*
 * Holds the rules for showing leads: source chips, phone links, overdue calls and the order of the
 * list. Apart from shownLeads, which fills the ranks Map it is given, these functions change
 * nothing they receive.
 */
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import { parseServerTime } from '../format'
import type { LeadKind, SignupLeadRecord } from '../panelRecords'

const MOST_SHOWN = 150
const CHANNELS = {
  meta: 'Meta',
  ig: 'Instagram',
  instagram: 'Instagram',
  fb: 'Facebook',
  tg: 'Telegram',
  threads: 'Threads',
  google: 'Google',
  tiktok: 'TikTok',
}

/**
 * Shortens one source mark: "ролик: 12_promo" becomes "ролик 12", "кампанія: spring" becomes
 * "spring" and "IG" becomes "Instagram". Anything else stays as it is.
 */
function chipText(piece: string): string {
  const [, campaign] = /^кампанія:\s*(.*)/i.exec(piece) ?? []
  const [, video] = /^ролик:\s*(.*)/i.exec(piece) ?? []
  // The leading digits count only if an underscore or hyphen follows them; otherwise the whole
  // name is shown.
  if (video !== undefined) return `ролик ${/^\d+(?=[_-])/.exec(video)?.[0] ?? video}`
  return campaign ?? entryOf(CHANNELS, piece.toLowerCase()) ?? piece
}

export function leadSourceChips(lead: SignupLeadRecord, kind: LeadKind): { text: string; title: string }[] {
  const { utm_source, utm_campaign, utm_content } = lead
  const marks = dotted(utm_source, utm_campaign && `кампанія: ${utm_campaign}`, utm_content && `ролик: ${utm_content}`)
  // Sign-up leads carry separate utm fields, which are joined into the same form as the ready
  // source text of the other kinds, so one parser serves both.
  const source = kind === 'signup' ? marks : (lead.source ?? '')
  const pieces = source
    .replace(/^джерело:\s*/, '')
    .split(' · ')
    .map((piece) => piece.trim())
    .filter(Boolean)
  if (pieces.length === 0) return [{ text: 'сайт напряму', title: 'без мітки джерела' }]
  // Repeats are dropped by full text, which keeps titles unique for use as React keys. Thus "ig"
  // and "instagram" remain two chips with the same text.
  return [...new Set(pieces)].map((title) => ({ text: chipText(title), title }))
}

/** A Ukrainian number that was typed without its country gets it, or it could not be dialled. */
export function phoneLink(phone: string): string {
  const digits = phone.replace(/\D/g, '')
  // Ten digits starting with 0 get 38 in front: 0501234567 gives tel:+380501234567. Other input
  // keeps just its digits after the plus.
  return `tel:+${/^0\d{9}$/.test(digits) ? '38' : ''}${digits}`
}

/**
 * A missing or unreadable call time counts as infinitely late, so such a lead is never overdue,
 * and neither is one already called.
 */
export const isOverdue = ({ called_at, call_at }: SignupLeadRecord) =>
  !called_at && (parseServerTime(call_at) ?? Number.POSITIVE_INFINITY) < Date.now()

/** `ranks`: where each stood when it was first shown. Whoever marks a lead as called goes on to write its note. */
export function shownLeads(
  leads: readonly SignupLeadRecord[],
  kind: LeadKind,
  ranks: Map<SignupLeadRecord['id'], number>,
): SignupLeadRecord[] {
  // The cut comes before the sort, so a lead past the first 150 is not shown however low its rank.
  // The slice is also a copy, which lets sort leave the caller's array alone.
  const first = leads.slice(0, MOST_SHOWN)
  // Ranks run from 0 for neither mark through 1 for called and 2 for alive to 3 for both. A known
  // id keeps its old rank, so a lead marked as called does not jump away.
  for (const { id, alive, called_at } of first) if (!ranks.has(id)) ranks.set(id, (alive ? 2 : 0) + (called_at ? 1 : 0))
  const rank = ({ id }: SignupLeadRecord) => ranks.get(id) ?? 0
  return kind === 'stuck' ? first.sort((one, other) => rank(one) - rank(other)) : first
}
