import { keptFor, useRead } from '@/core/api/reads'
import { sendRenewal } from '../discountRenewal'
import type { RenewalTerm } from '../stockContract'
import { changingStock } from '../stockData'

export const useExpiringDiscounts = () => useRead('/api/products/expired-discounts', keptFor(120))

export const renewDiscounts = (goods: readonly number[][], term: RenewalTerm) => changingStock(sendRenewal(goods, term))
