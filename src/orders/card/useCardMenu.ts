/*
 * Builds the entries of an order's overflow menu from the order, its facts, the shops' SMS flags
 * and the user's rights. An entry that does not apply leaves a falsy value in its group; the last
 * step drops these and puts dividers between the groups that still have something. A click opens a
 * dialog through the caller's functions, prints a document or asks the buyer for a review. Only
 * the review request goes through the write hook, whose guard is shared by the whole module.
 */
import {
  ClipboardList,
  FileText,
  LayoutList,
  MessageSquareText,
  PackageCheck,
  ReceiptText,
  Star,
  Trash2,
  Undo2,
  Workflow,
} from 'lucide-react'
import { useEffect, useState } from 'react'
import { byStatus, errorText } from '@/core/api/failures'
import { ONLY_ONCE, useWrite, writeGuard } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { canDo } from '@/core/rights'
import { useShops } from '@/core/shop'
import type { MenuEntry } from '@/ui_kit/OverflowMenuButton'
import { documentPrinter, salesReceipt } from '../cardParts'
import { readSalesWaybill } from '../orderData'
import type { DialogName } from './CardDialogs'
import { askForReview } from './cardData'
import type { Card } from './cardFacts'
import type { DeleteOrder } from './useDeleteOrder'

const ASK_FOR_REVIEW =
  'Надіслати покупцю запит на відгук про товар?\n\nПовідомлення піде в Prom-чат з привʼязкою до цього замовлення. Якщо чат з покупцем ще не існує — буде створено.'

/** Whoever leaves the card while the buyer is asked, and comes back, must not ask twice. */
const guard = writeGuard()

/** A tool's functions as soon as they are here, to be called within a click. */
function useTool<T>(tool: () => Promise<T>): T | undefined {
  // A module object can be kept as it is. If a tool resolved to a bare function, the setter would
  // take it for an updater and call it.
  const [loaded, setLoaded] = useState<T>()
  // `tool` must be the same function at each render, like the module-level `salesReceipt`; an
  // inline arrow would start the import again after every render. A failed import leaves the state
  // undefined, and the click then tries by itself.
  useEffect(() => {
    // Without it the click itself fetches the bundle.
    tool().then(setLoaded, () => {})
  }, [tool])
  return loaded
}

interface Hands {
  openDialog: (name: DialogName) => void
  openSms: () => void
  /**
   * Null, as `useDeleteOrder` gives for an order that may not be deleted, leaves the last group
   * empty, so its divider goes too.
   */
  deletion: DeleteOrder | null
}

/** Everything that can be done with an order beside its next step. */
export function useCardMenu({ order, facts, shop }: Card, { openDialog, openSms, deletion }: Hands): MenuEntry[] {
  // An SMS goes out in the name of the order's own shop, whichever ФОП ships it.
  const ownShop = useShops().shops?.find(({ id }) => id === order.shop_id)
  const receipt = useTool(salesReceipt)
  const { isBusy: isAsking, write } = useWrite({
    ...ONLY_ONCE,
    guard,
    notice: 'Запит на відгук не надіслано',
    otherwise: byStatus,
  })

  async function printDocument() {
    try {
      // Both are started together, and a failure of either ends in the alert below. The local
      // `document` hides the browser's global one inside this block.
      const [document, printer] = await Promise.all([readSalesWaybill(order), documentPrinter()])
      printer.printHtml(document)
    } catch (problem) {
      window.alert(errorText(problem, 'Не вдалося сформувати накладну'))
    }
  }
  async function handleReview() {
    if (isAsking || !window.confirm(ASK_FOR_REVIEW)) return
    // The toast stands inside the write, after the await, so a failed request never announces
    // success.
    const ask = async () => {
      await askForReview(order.id)
      showToast({ ok: true, title: 'Запит на відгук надіслано' })
    }
    await write(ask, { key: order.id })
  }

  const mayWrite = canDo('chat_reply')
  const groups: MenuEntry[][] = [
    [
      (order.packed_at || !facts.mayPack) && {
        label: order.packed_at ? 'Зібрано — перезібрати' : 'Комплектувати',
        icon: PackageCheck,
        onClick: () => openDialog('picking'),
      },
      {
        label: 'Товарний чек',
        icon: ReceiptText,
        // With the module loaded nothing is awaited before the call, so printing starts within the
        // click; the import is awaited only when it has not arrived.
        onClick: async () => (receipt ?? (await salesReceipt())).printSalesReceipt(order),
      },
      { label: 'Видаткова накладна', icon: FileText, onClick: printDocument },
      order.stock_deducted &&
        !order.customer_return &&
        canDo('order_cancel') && {
          label: 'Покупець повертає товар',
          icon: Undo2,
          onClick: () => openDialog('return'),
        },
    ],
    [
      mayWrite &&
        shop?.has_sms &&
        ownShop?.has_sms && { label: 'SMS клієнту', icon: MessageSquareText, onClick: openSms },
    ],
    [
      mayWrite &&
        order.marketplace === 'prom' &&
        facts.isDelivered &&
        !facts.isUnsold && {
          label: isAsking ? 'Надсилаю…' : 'Запит на відгук',
          icon: Star,
          onClick: handleReview,
        },
      { label: 'Задача', icon: ClipboardList, onClick: () => openDialog('task') },
      { label: 'У воронку', icon: Workflow, onClick: () => openDialog('deal') },
    ],
    [{ label: 'Налаштувати картку', icon: LayoutList, onClick: () => openDialog('layout') }],
    [deletion && { label: 'Видалити замовлення', icon: Trash2, danger: true, onClick: deletion.press }],
  ]
  // Empty groups must go before the dividers are placed, as the index counts only those that are
  // left. Without SMS and deletion three groups remain, with two dividers and none at either end.
  return groups
    .map((group) => group.filter(Boolean))
    .filter((group) => group.length > 0)
    .flatMap((group, index) => (index > 0 ? [{ divider: true } as const, ...group] : group))
}
