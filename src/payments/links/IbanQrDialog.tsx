import { Landmark } from 'lucide-react'
import { useEffect, useState } from 'react'
import { isRefusal } from '@/core/api/failures'
import { formatUah } from '@/core/format'
import type { ShopRecord } from '@/core/shop'
import { OrderDoubt } from '@/orders/OrderDoubt'
import type { OrderDetail } from '@/orders/order'
import { owes } from '@/orders/owes'
import { CopyButton } from '@/ui_kit/CopyButton'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { QrCode } from '@/ui_kit/QrCode'
import { bankLinkOf, type NewPaymentLink, orderPurpose, receiverOf } from '../paymentLink'
import { createPaymentLink } from '../paymentLinkData'
import './links.css'

interface Props {
  shop: ShopRecord
  order: OrderDetail
  onClose: () => void
}
export default function IbanQrDialog({ shop, order, onClose }: Props) {
  const { askable, refusal } = owes(order)
  return (
    <Dialog
      icon={Landmark}
      title="QR по IBAN"
      subtitle={`Замовлення №${order.order_id} · ${formatUah(askable, { digits: 'exact' })}`}
      maxWidth={380}
      zIndex={1500}
      onClose={onClose}
    >
      {refusal ? <Refused problem={refusal} /> : <OrderQr shop={shop} order={order} />}
    </Dialog>
  )
}

const Refused = ({ problem }: { problem: unknown }) => (
  <div className="lg-body">
    <ErrorNote error={problem} />
  </div>
)

function OrderQr({ shop, order }: Omit<Props, 'onClose'>) {
  const { askable: sum, doubt } = owes(order)
  const transfer = {
    ...receiverOf(shop),
    amount: String(sum),
    purpose: orderPurpose(order.order_id),
  }
  const bank_link = bankLinkOf(transfer)
  const { url, refusal } = useShortAddress({
    ...transfer,
    bank_link,
    shop_id: shop.id,
    order_id: order.id,
    order_marketplace: order.marketplace,
  })
  if (refusal) return <Refused problem={refusal} />
  return (
    <div className="lg-body link-shown">
      {doubt && (
        <Note tone="warning">
          <OrderDoubt order={order} text={doubt} />
        </Note>
      )}
      <p className="link-sum kx-tnum">{formatUah(sum, { digits: 'exact' })}</p>
      <QrCode text={bank_link} label="QR для оплати" size={184} />
      <p className="kx-hint">{transfer.purpose}</p>
      {url && <p className="link-address">{url}</p>}
      <CopyButton text={url ?? bank_link} label="Копіювати посилання" copiedMs={1_500} />
    </div>
  )
}

interface ShortAddress {
  url?: string
  /** The buyer doesn't owe this sum, or the carrier takes it: whoever paid by the QR would pay twice. */
  refusal?: unknown
}
/** Registers the link, and anew whenever it changes. Without an answer the bank link serves in its place. */
function useShortAddress(link: NewPaymentLink): ShortAddress {
  const [made, setMade] = useState<ShortAddress & { bank_link?: string }>()
  const { bank_link, receiver_name, receiver_iban, receiver_code } = link
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bank link changes with everything that the link holds
  useEffect(() => {
    if (!receiver_name || !receiver_iban || !receiver_code) return
    let isWanted = true
    createPaymentLink(link).then(
      (url) => isWanted && setMade({ bank_link, url }),
      (problem) => isWanted && isRefusal(problem) && problem.status === 409 && setMade({ bank_link, refusal: problem }),
    )
    return () => {
      isWanted = false
    }
  }, [bank_link])
  return made && made.bank_link === bank_link ? made : {}
}
