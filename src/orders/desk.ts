import { errorText } from '@/core/api/failures'
import { showToast, whileBusy } from '@/core/events'
import { LiveSet } from './list/selection'
import { type KnownOrderRef, type OrderRecord, orderKey } from './order'

/** Work under way, by which its own buttons wait. */
export type BusyMark = 'printing' | 'selecting' | 'invoices' | 'packing' | 'waybills' | 'status' | `pack:${number}`

/** The answer on the screen. */
export interface OrderPage {
  rows: readonly OrderRecord[]
  /** Orders that fit the filters, on all pages. */
  total: number
  /** The filters as a query, without page and page size. */
  filterQuery: string
}

/**
 * What the orders screen shares with the parts that act on its orders. One per screen and never replaced, so that
 * handing it to two hundred rows costs nothing.
 */
export class OrderDesk {
  /** Orders ticked for bulk actions, on all pages. */
  readonly selected = new LiveSet<number>()
  /** Waybill numbers ticked one by one for printing. */
  readonly toPrint = new LiveSet<string>()
  readonly busy = new LiveSet<BusyMark>()
  /** For actions that start with a click; what draws the page takes it as a prop. */
  page: OrderPage = { rows: [], total: 0, filterQuery: '' }

  /** Orders of other pages stay within reach of the bulk actions. */
  readonly known = new LiveSet<KnownOrderRef>()

  /** In the order of the list, in which labels and documents are then printed. */
  remember(orders: readonly KnownOrderRef[]) {
    const keys = new Set(orders.map(orderKey))
    const isFresh = (order: KnownOrderRef) => keys.has(orderKey(order))
    const known = [...this.known.current()]
    const place = known.findIndex(isFresh)
    // Short, since hundreds of them go into one request.
    const fresh = orders.map((order) => ({
      id: order.id,
      shop_id: order.shop_id,
      marketplace: order.marketplace,
      ttn: order.ttn,
      delivery_provider: order.delivery_provider,
      ttn_delivery_type: order.ttn_delivery_type,
      is_canceled: order.is_canceled,
      stock_deducted: order.stock_deducted,
      packed: order.packed,
    }))
    const others = known.filter((order) => !isFresh(order))
    this.known.set(others.toSpliced(place < 0 ? others.length : place, 0, ...fresh))
  }
  selectedOrders(): KnownOrderRef[] {
    return [...this.known.current()].filter(({ id }) => this.selected.has(id))
  }

  /** One run at a time: a second press of a button whose work is under way does nothing. */
  async once(mark: BusyMark, work: () => Promise<unknown>) {
    if (this.busy.has(mark)) return
    this.busy.add(mark)
    try {
      await whileBusy(work())
    } finally {
      this.busy.remove(mark)
    }
  }
  /** The same, with a notice of why it failed, which begins with `failure`. */
  attempt(mark: BusyMark, failure: string, work: () => Promise<unknown>) {
    return this.once(mark, () =>
      work().catch((problem) => showToast({ ok: false, title: `${failure}: ${errorText(problem)}` })),
    )
  }
}
