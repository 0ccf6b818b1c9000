import { useState } from 'react'
import { NewProductionOrderDialog, type OrderPrefill } from './NewProductionOrderDialog'
import { ProductionOrderDialog } from './ProductionOrderDialog'

/** The two dialogs that the list and the board share: a new order opens as soon as it is made. */
export function useOrderDialogs() {
  const [opened, setOpened] = useState<number | { initial?: OrderPrefill } | null>(null)
  const close = () => setOpened(null)
  return {
    openOrder: (id: number) => setOpened(id),
    openNew: (initial?: OrderPrefill) => setOpened({ initial }),
    dialog:
      typeof opened === 'number' ? (
        <ProductionOrderDialog orderId={opened} onClose={close} />
      ) : (
        opened && (
          <NewProductionOrderDialog
            initial={opened.initial}
            onCreated={({ id }) => setOpened(id ?? null)}
            onClose={close}
          />
        )
      ),
  }
}
