import type { ComponentProps } from 'react'
import { useManualProducts } from '@/catalogue/catalogueData'
import NewManualOrderDialog from '@/catalogue/NewManualOrderDialog'

/** An order agreed in a chat or a call. The catalogue is read only while this is open. */
export default function NewOrderDialog(props: Omit<ComponentProps<typeof NewManualOrderDialog>, 'products'>) {
  return <NewManualOrderDialog {...props} products={useManualProducts().data?.items ?? []} />
}
