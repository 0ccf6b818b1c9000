import { useEffect, useRef, useState } from 'react'
import { getActiveShopId } from '@/core/api/browserSession'
import { refreshKeys } from '@/core/api/reads'
import { CODE_WAITS, useUntilAnswered } from '@/core/api/useUntilAnswered'
import { useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { formatUah } from '@/core/format'
import { dropKept, neverCarried, readKept, writeKept } from '@/core/kept'
import { canDo } from '@/core/rights'
import { useShops } from '@/core/shop'
import { useIsGone } from '@/core/useIsGone'
import { useKept } from '@/core/useKept'
import { findSellable } from '@/stock/sellableData'
import { findScanned, useSellerGoods } from '@/stock/soldGoods'
import type { SellableItem } from '@/stock/stock'
import { useNewOrder } from '../newOrder'
import { issueCounterReceipt } from '../receiptData'
import { untilLongestLook } from '../useMadeOnce'
import { type Cart, checkPrices, hasPrice, totalsOf, withGoods, withItem, withoutSold } from './cart'
import { changeOf, fieldsAfter, NO_FIELDS, type PosMethod, type PosSaleResult, type SaleFields, saleBody } from './sale'

interface Terms {
  /** The shop that sells. It begins as the workspace's, and a choice holds for this screen alone. */
  shopId: number
  method: PosMethod
}
const CART = 'pos-cart'
const FIELDS = 'pos-fields'
const TERMS = 'pos-terms'

/** Goods that wait while somebody looks something up on another page are sold as was chosen for them. */
function useTerms(isBegun: boolean) {
  const [terms, setTerms] = useState<Terms>(
    () => readKept<Terms>(TERMS) ?? { shopId: Number.parseInt(getActiveShopId(), 10) || 0, method: 'cash' },
  )
  useEffect(() => writeKept(TERMS, isBegun ? terms : undefined), [terms, isBegun])
  return [terms, (part: Partial<Terms>) => setTerms((now) => ({ ...now, ...part }))] as const
}

const SELLING = neverCarried('pos-selling')
const STILL_SOUGHT = 'Останній товар ще шукається. Перевірте суму й натисніть ще раз.'

/** One sale after another: the goods, the payment, and what became of the last one. */
export function useCounter(onSold: () => void) {
  const [cart, setCart] = useKept<Cart>(CART, [])
  const [added, setAdded] = useState<Pick<SellableItem, 'sku'>>()
  const [{ shopId: chosenId, method }, choose] = useTerms(cart.length > 0)
  const known = useShops()
  const shops = known.shops?.filter(({ is_active }) => is_active !== false) ?? []
  const shop = shops.find(({ id }) => id === chosenId) ?? shops[0]
  const [fields, setFields] = useKept(FIELDS, NO_FIELDS)
  // Without goods they do not show, and would give the next buyer this one's discount and phone.
  useEffect(() => () => void (readKept(CART) || dropKept(FIELDS)), [])
  // Whoever comes back while a sale is on its way finds its goods, and must not sell them again.
  const [isSelling, setSelling] = useKept(SELLING, false)
  const [result, setResult] = useState<PosSaleResult | null>(null)
  const writing = useWrite()
  const isGone = useIsGone()
  const makeOrder = useNewOrder(writing, shop?.id, cart.length > 0)
  /** Goods that are still asked for. The same code may be scanned twice. */
  const sought = useRef(new Set<Promise<unknown>>())
  const untilAnswered = useUntilAnswered(() => writing.setError(CODE_WAITS))
  useSellerGoods(
    chosenId,
    cart.map(({ sku }) => sku),
    (items) => setCart((lines) => withGoods(lines, items)),
  )
  const totals = totalsOf(cart, fields.discount)
  const change = changeOf(method, fields.received, totals.total)

  function addToCart(item: SellableItem) {
    setResult(null)
    writing.setError(null)
    setCart((lines) => withItem(lines, item))
    setAdded({ sku: item.sku })
    navigator.vibrate?.(25)
  }

  async function find(code: string): Promise<SellableItem | undefined> {
    const asked = untilAnswered(() => findScanned(code, (text) => findSellable(text, 5, shop?.id)))
    sought.current.add(asked)
    try {
      return await asked
    } finally {
      sought.current.delete(asked)
      // It may say that this code waits, or that a sale waits for it.
      writing.setError(null)
    }
  }

  async function completeSale() {
    if (cart.length === 0 || readKept(SELLING)) return
    // These goods would go unpaid, and stand in the next buyer's receipt. Who presses again may know better.
    if (sought.current.size > 0) {
      sought.current.clear()
      return writing.setError(STILL_SOUGHT)
    }
    if (!cart.every(hasPrice)) return writing.setError('Вкажіть ціну для всіх товарів')
    if (!known.shops) {
      void known.mutate()
      return writing.setError('Список ФОПів ще не завантажився: невідомо, хто продає. Спробуйте за мить.')
    }
    const { discount, total } = totals
    const shopId = shop?.id
    const body = saleBody({ shopId, cart, discount, method, phone: fields.phone })
    setSelling(true)
    const findNow = (text: string) => findSellable(text, 5, shopId, untilLongestLook())
    function showNow(items: readonly SellableItem[]) {
      setCart((lines) => withGoods(lines, items))
      void refreshKeys('/api/master-stock/sellable')
    }
    const check = () => checkPrices(cart, findNow, showNow)
    const id = (await makeOrder(body, { key: 'sale', otherwise: 'Не вдалося провести продаж' }, check))?.id
    setSelling(false)
    if (!id) return
    if (isGone.current) showToast({ ok: true, title: `Продано · #${id} · ${formatUah(total)}` })
    setResult({
      id,
      total,
      change,
      shopId,
      cashless: method !== 'cash',
      canFiscal: shop?.has_fiscal === true && canDo('receipts') && total > 0,
    })
    setCart((lines) => withoutSold(lines, cart))
    setFields((now) => fieldsAfter(fields, now))
    if (!readKept(CART)) dropKept(TERMS)
    void refreshKeys('/api/master-stock', '/api/kpi', '/api/orders')
    onSold()
  }

  function issueSaleReceipt(sale: PosSaleResult) {
    const issue = async () => {
      const url = await issueCounterReceipt(sale.id, sale)
      // The next buyer's sale may stand there by now.
      setResult((shown) => (shown?.id === sale.id ? { ...shown, fiscal: { url } } : shown))
    }
    // The next scan takes the line of errors away, and the sale with it.
    const notice = `Чек продажу #${sale.id}`
    void writing.write(issue, { key: `receipt:${sale.id}`, otherwise: 'Чек не видано', notice })
  }

  return {
    shops,
    shop,
    chooseShop: (shopId: number) => choose({ shopId }),
    cart,
    setCart,
    /** The goods of the last scan or press. */
    added,
    /** The goods that a scanned code or a typed name means. */
    find,
    addToCart,
    fields,
    type: (part: Partial<SaleFields>) => setFields((now) => ({ ...now, ...part })),
    method,
    setMethod: (method: PosMethod) => choose({ method }),
    totals,
    change,
    result,
    completeSale,
    isSelling,
    issueSaleReceipt,
    /** Has the screen's one line of errors. */
    writing,
  }
}
export type Counter = ReturnType<typeof useCounter>
