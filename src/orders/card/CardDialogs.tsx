import { LazyDialog, LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import type { OrderCardLayoutStore } from '../cardLayout/useOrderCardLayout'
import { addToPipelineDialog, customerReturnDialog, orderPickingDialog, quickTaskDialog } from '../cardParts'
import { buyerName } from '../order'
import { type Card, hasBuyer } from './cardFacts'

const layoutDialog = loadable(() => import('../cardLayout/OrderCardLayoutDialog'))

export type DialogName = 'layout' | 'return' | 'picking' | 'task' | 'deal'

interface Props {
  name: DialogName | null
  card: Card
  layout: OrderCardLayoutStore
  onClose: () => void
}
/** What opens over the card. */
export function CardDialogs({ name, card: { order }, layout, onClose }: Props) {
  return (
    <>
      <LazyDialog part={layoutDialog} open={name === 'layout'} store={layout} onClose={onClose} />
      {name && name !== 'layout' && (
        <ThemedPortal>
          {name === 'return' && <LazyPart part={customerReturnDialog} order={order} onClose={onClose} />}
          {name === 'picking' && <LazyPart part={orderPickingDialog} order={order} onClose={onClose} />}
          {name === 'task' && (
            <LazyPart
              part={quickTaskDialog}
              customer={{
                id: order.customer_id,
                name: hasBuyer(order) ? buyerName(order) : null,
                phone: order.phone || null,
              }}
              orderHint={{ orderId: order.order_id || order.id, marketplace: order.marketplace }}
              onClose={onClose}
              onSaved={onClose}
            />
          )}
          {name === 'deal' && (
            <LazyPart part={addToPipelineDialog} order={order} orderPk={order.id} onClose={onClose} onAdded={onClose} />
          )}
        </ThemedPortal>
      )}
    </>
  )
}
