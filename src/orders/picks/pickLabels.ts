import type { PdfJob } from '@/ui_kit/pdfTabs'
import { groupJob } from '../carrierLabelData'
import { labelGroups } from '../labelGroups'
import type { PickOrderRecord } from '../pickList'

export const labelJobs = (printable: readonly PickOrderRecord[]): PdfJob[] => labelGroups(printable).map(groupJob)
