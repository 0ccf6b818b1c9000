import { useState } from 'react'
import { refreshKeys } from '@/core/api/reads'
import type { Write } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { formatUah } from '@/core/format'
import { neverCarried, readKept } from '@/core/kept'
import { canDo } from '@/core/rights'
import { useShops } from '@/core/shop'
import { useIsGone } from '@/core/useIsGone'
import { useKept } from '@/core/useKept'
import { WHOLE_PIECES_TEXT } from '@/core/wholePieces'
import { findSellable } from '@/stock/sellableData'
import type { SellableItem } from '@/stock/stock'
import { untoldText, useNewOrder } from '../newOrder'
import { issueCounterReceipt } from '../receiptData'
import { untilLongestLook } from '../useMadeOnce'
import { checkPrices, hasPrice } from './cart'
import { type PosSaleResult, saleBody } from './sale'
import type { CodeSearch } from './useCodeSearch'
import type { NextSale } from './useNextSale'

const SELLING = neverCarried('pos-selling')

/** Sells what `next` has put together, tells what became of it, and issues its receipt. */
export function useSelling(next: NextSale, { missingText }: CodeSearch, writing: Write, onSold: () => void) {
  const { cart, shop, method, fields, totals, changeDue } = next
  // Whoever comes back while a sale is on its way finds its goods, and must not sell them again.
  const [isSelling, setSelling] = useKept(SELLING, false)
  const [result, setResult] = useState<PosSaleResult | null>(null)
  const known = useShops()
  const isGone = useIsGone()
  const makeOrder = useNewOrder(writing, shop?.id, cart.length > 0)

  /** What keeps these goods from being sold now. */
  function findObstacle() {
    // They would go unpaid, and stand in the next buyer's receipt.
    const missing = missingText()
    if (missing) return missing
    if (!cart.every(hasPrice)) return 'Вкажіть ціну для всіх товарів'
    if (!cart.every(({ qty }) => qty > 0)) return WHOLE_PIECES_TEXT
    if (known.shops) return
    void known.mutate()
    return 'Список ФОПів ще не завантажився: невідомо, хто продає. Спробуйте за мить.'
  }

  async function sell() {
    if (cart.length === 0 || readKept(SELLING)) return
    const obstacle = findObstacle()
    if (obstacle) return writing.setError(obstacle)
    const { discount, total } = totals
    const shopId = shop?.id
    const body = saleBody({ shopId, cart, discount, method, phone: fields.phone })
    const findNow = (text: string) => findSellable(text, 5, shopId, untilLongestLook())
    function showNow(items: readonly SellableItem[]) {
      next.showGoods(items)
      void refreshKeys('/api/master-stock/sellable')
    }
    const check = () => checkPrices(cart, findNow, showNow)
    setSelling(true)
    const { id, untold_places = [] } =
      (await makeOrder(body, { key: 'sale', otherwise: 'Не вдалося провести продаж' }, check)) ?? {}
    setSelling(false)
    if (!id) return
    if (isGone.current) {
      const text = untold_places.length > 0 ? untoldText(untold_places) : ''
      showToast({ ok: true, title: `Продано · #${id} · ${formatUah(total, { digits: 'exact' })}`, text })
    }
    setResult({
      id,
      total,
      change: changeDue,
      shopId,
      cashless: method !== 'cash',
      canFiscal: shop?.has_fiscal === true && canDo('receipts') && total > 0,
      untoldPlaces: untold_places,
    })
    next.takeAway({ cart, ...fields })
    void refreshKeys('/api/master-stock', '/api/kpi', '/api/orders')
    onSold()
  }

  function issueReceipt(sale: PosSaleResult) {
    const issue = async () => {
      const url = await issueCounterReceipt(sale.id, sale)
      // The next buyer's sale may stand there by now.
      setResult((shown) => (shown?.id === sale.id ? { ...shown, fiscal: { url } } : shown))
    }
    // The next scan takes the line of errors away, and the sale with it.
    const notice = `Чек продажу #${sale.id}`
    void writing.write(issue, { key: `receipt:${sale.id}`, otherwise: 'Чек не видано', notice })
  }

  return { sell, isSelling, result, hideResult: () => setResult(null), issueReceipt }
}
export type Selling = ReturnType<typeof useSelling>
