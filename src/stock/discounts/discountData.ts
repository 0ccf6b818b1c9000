/*
 * Reads the list of ending discounts, and passes renewals through changingStock, so that the bar
 * and the banner share one way of sending them.
 */
import { keptFor, useRead } from '@/core/api/reads'
import { sendRenewal } from '../discountRenewal'
import type { RenewalTerm } from '../stockContract'
import { changingStock } from '../stockData'

export const useExpiringDiscounts = (isAllowed: boolean) =>
  useRead(isAllowed ? '/api/products/expired-discounts' : null, keptFor(120))

export const renewDiscounts = (goods: readonly number[][], term: RenewalTerm) => changingStock(sendRenewal(goods, term))
