import type { WaybillFormRequest } from '@/core/events'
import { LazyPart } from '@/core/loading/LazyPart'
import { type Loadable, loadable } from '@/core/loading/loadable'
import type { EventDialogProps } from '@/core/shell'
import type { OrderDetail } from '@/orders/order'
import { useOrder } from '@/orders/orderData'

export interface WaybillFormProps {
  /** As it was when the form opened, so that nothing typed is replaced. */
  order: OrderDetail
  form: WaybillFormRequest['form']
  onClose: () => void
}
const rozetka = loadable<WaybillFormProps>(() => import('./rozetka/RozetkaDeliveryDialog'))
/** One line per carrier whose form outlives the order card. */
const FORMS: Readonly<Record<WaybillFormRequest['form'], Loadable<WaybillFormProps>>> = {
  nova_poshta: loadable(() => import('./npWaybill/NpWaybillDialog')),
  rozetka_delivery: rozetka,
  meest_by_rozetka: rozetka,
  meest: loadable(() => import('./meest/MeestWaybillDialog')),
}

/** The form that the order card asks for. It lies beside the card, whose own panel goes once the order has its number. */
export default function WaybillForm({ detail, onClose }: EventDialogProps<'waybill-form'>) {
  const order = useOrder(detail.orderId).data
  return order ? <LazyPart part={FORMS[detail.form]} form={detail.form} order={order} onClose={onClose} /> : null
}
