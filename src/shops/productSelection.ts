import type { ComponentType } from 'react'

interface Props {
  open: boolean
  onClose: () => void
  initialShopId?: number
}

/** Choosing which products of a shop we keep the stock of. */
export const PRODUCT_SELECTION: { load?: () => Promise<{ default: ComponentType<Props> }> } = {}
