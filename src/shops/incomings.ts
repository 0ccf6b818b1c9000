/** Banks whose statements are read: their names, and the days that a statement covers. */
export const BANKS = {
  mono: { name: 'Monobank', days: 7 },
  novapay: { name: 'NovaPay', days: 14 },
} as const
export type BankProvider = keyof typeof BANKS

/**
 * Why a payment's order may not need it: it is cancelled, its parcel was refused, its goods were returned, or the carrier
 * collects the money. "noted": the seller has noted a prepayment that no bank has told of, and this may be that one or a
 * further one. "elsewhere": the order is paid to another ФОП's account.
 */
export type IncomingDoubt = 'canceled' | 'refused' | 'returned' | 'carrier' | 'noted' | 'elsewhere'

/** What the server made of a payment: the order that it belongs to. */
export interface IncomingMatch {
  /**
   * "credited": by the seller's own hand, and the bank has given no new statement since. "dropper": it is for a dropper's
   * order, which is deleted by now where there is a doubt. "invoice": for one without an order. "returned": the buyer has it
   * back. Any other status: it is not credited, since the sum is not what the order still needs, there is a doubt, or the
   * seller has taken it off the order.
   */
  status: 'paid' | 'ambiguous' | 'credited' | 'dropper' | 'invoice' | 'returned' | (string & {})
  /** The order's number, or the invoice's. */
  order_id: string | number
  marketplace: string
  /** Of a credited payment: whether it has paid the whole order, or its invoice is paid. */
  fully_paid?: boolean
  /** Of a credited payment: what was more than its order needed. It is the buyer's. */
  surplus?: number
  /** The seller has marked the order as paid, while this much of its price hasn't come. */
  missing?: number
  doubt?: IncomingDoubt
  /** What the order needs without this payment. */
  expected?: number | null
  /** The prepayment that the seller has noted, and no bank has told of. */
  noted?: number
  price?: number | null
}

export interface BankIncomingRecord {
  /** The bank's number of the transaction. */
  id: string | number
  amount_uah: number
  /** In seconds. */
  time: number
  description: string
  comment: string
  match: IncomingMatch | null
}

/** What the seller may credit to another order than the one that is named: firms repeat old numbers, and pay several at once. */
export function freeSumOf({ amount_uah, match }: BankIncomingRecord): number {
  const { status = '', surplus = 0, fully_paid } = match ?? {}
  if (status === 'paid' || status === 'credited' || (status === 'invoice' && fully_paid)) return surplus
  return status === 'ambiguous' || status === 'dropper' ? 0 : amount_uah
}

export interface BankBalanceRecord {
  shop_id: number
  shop_name: string
  provider: BankProvider | (string & {})
  balance: number | null
  /** The bank is still being asked. */
  pending: boolean
  /** The server holds this balance already. */
  cached?: boolean
  error: string | null
}

/** "замовлення №1234": the sign and the number, and the number alone. */
const ORDER = /замовленн[яі]\s*((?:[№N]\s*)?(\d+))/i

export const orderNumberIn = (text: string): string | undefined => ORDER.exec(text)?.[2]

/** The text in pieces; the payer and the order stand out. */
export function incomingPieces(text: string): { text: string; isMarked: boolean }[] {
  const payer = /Від:\s*(.*?)\s*(?:·|$)/s.exec(text)?.[1]
  const marked = [payer, ORDER.exec(text)?.[1]].filter((part): part is string => Boolean(part))
  if (marked.length === 0) return text ? [{ text, isMarked: false }] : []
  const either = new RegExp(`(${marked.map((part) => part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')).join('|')})`)
  return text.split(either).flatMap((part, place) => (part ? [{ text: part, isMarked: place % 2 === 1 }] : []))
}

/** Which list of orders has an order that the server did not find. */
export const marketplaceOfNumber = (number: string) => (/^(9|2045)/.test(number) ? 'rozetka' : 'prom')

export const isBank = (provider: string): provider is BankProvider => Object.hasOwn(BANKS, provider)
export const bankName = (provider: string) => (isBank(provider) ? BANKS[provider].name : provider)

/** Monobank answers one request a minute. */
export const isBankLimit = (error: string) => /60|запит|ліміт/i.test(error)
export const isTokenRefused = (provider: string, error: string) => provider === 'mono' && /token/i.test(error)

/** A bank's refusal in a few words. */
export function balanceProblem(error: string, provider: string): string {
  if (isBankLimit(error)) return 'ліміт, онови за хв'
  if (isTokenRefused(provider, error)) return 'токен не діє — онови в ФОП → Monobank'
  return /does not apply|refresh token|access denied|denied|не підключ/i.test(error)
    ? 'ключ протух — онови в NovaPay'
    : 'недоступно'
}

/** Each shop with its accounts, in the order in which the shops first appear. */
export function accountsByShop(items: readonly BankBalanceRecord[]): { id: number; accounts: BankBalanceRecord[] }[] {
  const ids = [...new Set(items.map(({ shop_id }) => shop_id))]
  return ids.map((id) => ({ id, accounts: items.filter(({ shop_id }) => shop_id === id) }))
}

/** Of the accounts whose balance is known; nothing while there are none. */
export function totalBalance(items: readonly BankBalanceRecord[]): number | undefined {
  const known = items.flatMap(({ balance }) => (balance === null ? [] : [balance]))
  return known.length > 0 ? known.reduce((sum, balance) => sum + balance, 0) : undefined
}
