import { Pill, type Tone } from '@/ui_kit/Pill'
import type { ProductionOrderRecord, PurchaseOrderRecord } from './records'

interface Status {
  label: string
  tone: Tone
}
const PRODUCTION_STATUSES: Record<ProductionOrderRecord['status'], Status> = {
  planned: { label: 'Заплановано', tone: 'warning' },
  done: { label: 'Завершено', tone: 'positive' },
  canceled: { label: 'Скасовано', tone: 'neutral' },
}
const PURCHASE_STATUSES: Record<PurchaseOrderRecord['status'], Status> = {
  open: { label: 'Очікує', tone: 'warning' },
  partial: { label: 'Частково', tone: 'accent' },
  received: { label: 'Прийнято', tone: 'positive' },
  canceled: { label: 'Скасовано', tone: 'neutral' },
}
const pillOf = ({ label, tone }: Status) => <Pill tone={tone}>{label}</Pill>

export const OrderStatus = ({ status }: Pick<ProductionOrderRecord, 'status'>) =>
  pillOf(PRODUCTION_STATUSES[status] ?? PRODUCTION_STATUSES.planned)
export const PurchaseStatus = ({ status }: Pick<PurchaseOrderRecord, 'status'>) =>
  pillOf(PURCHASE_STATUSES[status] ?? PURCHASE_STATUSES.open)
