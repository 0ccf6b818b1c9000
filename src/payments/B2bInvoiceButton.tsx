import { Building2 } from 'lucide-react'
import { useState } from 'react'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import type { OrderDetail } from '@/orders/order'
import { Button } from '@/ui_kit/Button'
import './order/order.css'

const B2bInvoiceDialog = loadable(() => import('./b2b/B2bInvoiceDialog'))

export default function B2bInvoiceButton({ order }: { order: OrderDetail }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button
        icon={Building2}
        className="opay-small"
        title="Рахунок-фактура PDF для юрособи: платник, ЄДРПОУ, позиції, «Оплатити до» і QR на оплату"
        onClick={() => setOpen(true)}
      >
        Для юрособи
      </Button>
      {isOpen && <LazyPart key={order.id} part={B2bInvoiceDialog} order={order} onClose={() => setOpen(false)} />}
    </>
  )
}
