import type { ComponentType } from 'react'
import type { ConnectShopProps, FirstSyncProps } from '@/core/shell'

interface FirstSteps {
  /** Connecting the first shop. */
  connectShop?: () => Promise<{ default: ComponentType<ConnectShopProps> }>
  /** Watching its orders and products arrive. */
  firstSync?: () => Promise<{ default: ComponentType<FirstSyncProps> }>
}

/** What a new seller sees in place of a page. */
export const FIRST_STEPS: FirstSteps = {
  connectShop: () => import('@/shops/ConnectShopWizard'),
  firstSync: () => import('@/shops/FirstSyncProgress'),
}
