import { localToday } from '@/core/time'
import type { PdfJob } from '@/ui_kit/pdfTabs'
import { npLabelJob, readRozetkaLabels, readUkrposhtaLabel } from '../carrierLabelData'
import { labelGroups } from '../labelGroups'
import type { PickOrderRecord } from '../pickList'

export function labelJobs(printable: readonly PickOrderRecord[]): PdfJob[] {
  const day = localToday()
  return labelGroups(printable).map((group) => {
    const { title } = group
    if (group.print === 'np') return { ...npLabelJob(group.ttns), title }
    if (group.print === 'up') return { title, name: `ukrposhta-${day}.pdf`, load: () => readUkrposhtaLabel(group.uuid) }
    return { title, name: `rz-shop${group.shopId}-${day}.pdf`, load: () => readRozetkaLabels(group.shopId, group.ttns) }
  })
}
