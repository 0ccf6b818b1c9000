import { decimalComma, formatUah, parseAmount } from '@/core/format'
import { matches } from '@/core/search'
import { startingShop } from '@/core/shop'
import type { PickedGoods } from '@/stock/soldGoods'
import type { B2bInvoiceContent, B2bInvoiceDraft, B2bItem, B2bPayer, SavedPayer } from '../invoice'

export interface TypedRow {
  key: number
  name: string
  qty: string
  price: string
  goods?: PickedGoods
}
export interface B2bForm {
  shopId: number | null
  payer: B2bPayer
  rows: TypedRow[]
  discount: string
  dueDate: string
}

export const newRow = (rows: readonly TypedRow[]): TypedRow => ({
  key: Math.max(0, ...rows.map(({ key }) => key)) + 1,
  name: '',
  qty: '1',
  price: '',
})

export const payerOf = (known: Partial<B2bPayer> | undefined): B2bPayer => ({
  name: known?.name ?? '',
  edrpou: known?.edrpou ?? '',
  address: known?.address ?? '',
  iban: known?.iban ?? '',
})

export type Firm = Pick<B2bPayer, 'name' | 'address'>
/** The registry's answer stands where nobody has typed anything. What a mistyped code had brought gives way to it. */
export function filledInBy(firm: Firm, payer: Firm, last?: Firm): Firm {
  const isTyped = (field: keyof Firm) => payer[field].trim() !== '' && payer[field] !== last?.[field]
  const part = (field: keyof Firm) => (isTyped(field) ? payer[field] : (firm[field] ?? ''))
  return { name: part('name'), address: part('address') }
}

export function formOf({ payer, items, sellers, discount, due_date }: B2bInvoiceDraft, isOfOrder: boolean): B2bForm {
  const orderRows = (items ?? []).map(({ name, qty, price }, key) => ({
    key,
    name: name ?? '',
    qty: decimalComma(qty ?? 1),
    price: decimalComma(price ?? 0),
  }))
  const able = sellers?.filter(({ error }) => !error)
  const offered = (able?.length ? able : sellers) ?? []
  return {
    shopId: startingShop(offered.map(({ shop_id }) => ({ id: shop_id, is_active: true })))?.id ?? null,
    payer: payerOf(payer),
    rows: isOfOrder ? orderRows : [newRow([])],
    discount: discount ? decimalComma(discount) : '',
    dueDate: due_date ?? '',
  }
}

const numberOf = (typed: string) => parseAmount(typed) ?? 0
export const itemOf = ({ name, qty, price }: TypedRow): B2bItem => ({
  name,
  qty: numberOf(qty),
  price: numberOf(price),
})

export const contentOf = ({ payer, rows, discount, dueDate }: B2bForm): B2bInvoiceContent => ({
  payer,
  due_date: dueDate || null,
  discount: numberOf(discount),
  items: rows.map(itemOf),
})

/** Who issues the invoice, or why nobody can. */
export function sellerOf(draft: B2bInvoiceDraft, { shopId }: B2bForm, isOfOrder: boolean) {
  if (isOfOrder) return { seller: draft.seller, problem: draft.seller_error }
  const seller = draft.sellers?.find(({ shop_id }) => shop_id === shopId)
  return { seller, problem: seller ? seller.error : 'Додайте ФОП у Налаштуваннях' }
}

export const withProduct = (row: TypedRow, { name, sku, price }: PickedGoods): TypedRow => ({
  ...row,
  goods: { name, sku, price },
  name: sku ? `${name} (арт. ${sku})` : name,
  price: price ? decimalComma(price) : row.price,
})

const MOST_PAYERS = 8
export const payersLike = (payers: readonly SavedPayer[], typed: string): SavedPayer[] =>
  payers.filter(({ name, edrpou }) => matches(typed, name, edrpou)).slice(0, MOST_PAYERS)

export const b2bMoney = (sum: number) => formatUah(sum, { unit: 'грн', digits: 'cents' })
