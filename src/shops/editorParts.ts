import type { ComponentType } from 'react'

/** What the editor opens beside its cards, once the subsystems that have it are there. */
export const EDITOR_PARTS: {
  /** Sender, city and branch of Nova Poshta. */
  npSettings?: () => Promise<{ default: ComponentType<{ shopId: number; onClose: () => void }> }>
  /** What came into one bank account. */
  bankIncomings?: () => Promise<{
    default: ComponentType<{ shopId: number; provider: 'mono' | 'novapay'; onClose: () => void }>
  }>
  /** Which products of a shop we keep the stock of. */
  productSelection?: () => Promise<{
    default: ComponentType<{ open: boolean; onClose: () => void; initialShopId?: number }>
  }>
} = {
  npSettings: () => import('@/waybills/NpSettingsDialog'),
  bankIncomings: () => import('./BankIncomingDialog'),
}
