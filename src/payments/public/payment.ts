import { BANK_TEXT_LENGTH, bankLinkOf, linkAmount, type PaymentLinkRecord } from '../paymentLink'

export const hasAmount = ({ amount }: PaymentLinkRecord) => Number(amount) > 0

/** What the buyer is about to pay; there is no bank link until the sum is known. */
export function paymentOf(link: PaymentLinkRecord, typed: { amount: string; purpose: string }) {
  const purpose = link.purpose || typed.purpose.trim().slice(0, BANK_TEXT_LENGTH)
  const amount = hasAmount(link) ? String(link.amount) : (linkAmount(typed.amount) ?? '')
  if (!(Number(amount) > 0)) return { purpose, bankLink: null }
  // Anybody may make a link: what it holds becomes an address only when it leads to a secure page.
  const stored = hasAmount(link) && link.purpose && link.bank_link?.startsWith('https://') ? link.bank_link : null
  return { purpose, bankLink: stored ?? bankLinkOf({ ...link, amount, purpose }) }
}
