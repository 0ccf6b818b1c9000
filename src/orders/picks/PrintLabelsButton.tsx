import { Tags } from 'lucide-react'
import { useState } from 'react'
import { showToast, whileBusy } from '@/core/events'
import { Button } from '@/ui_kit/Button'
import { showPdfs } from '@/ui_kit/pdfTabs'
import { carrierWords } from '../carrierLabelData'
import { pickLabels } from '../labelGroups'
import type { PickListRecord } from '../pickList'
import { labelJobs } from './pickLabels'

interface Props {
  list: PickListRecord
  onStatus: (text: string) => void
}
/** The labels of every waybill in the list. */
export function PrintLabelsButton({ list, onStatus }: Props) {
  const [isPrinting, setPrinting] = useState(false)
  const { printable, withoutTtn, elsewhere } = pickLabels(list)

  async function print() {
    const jobs = labelJobs(printable)
    const problems: string[] = []
    setPrinting(true)
    onStatus('')
    await whileBusy(
      showPdfs(jobs, ({ title }, problem) => {
        problems.push(`${title}: ${carrierWords(problem)}`)
      }),
    )
    setPrinting(false)
    if (problems.length > 0)
      showToast({ ok: false, title: 'Не все надруковано', text: problems.join('\n'), ms: 12_000 })
    else onStatus(jobs.length > 1 ? `Відкрито PDF: ${jobs.length}` : 'PDF відкрито')
  }

  if (printable.length === 0)
    return (
      <span className="pick-faint">
        {elsewhere > 0 ? 'Ці ТТН друкуються в кабінеті майданчика' : 'ТТН ще не виписано'}
      </span>
    )
  const left = [
    withoutTtn > 0 && `Без ТТН: ${withoutTtn}`,
    elsewhere > 0 && `Друкуються лише в кабінеті майданчика: ${elsewhere}`,
  ].filter(Boolean)
  return (
    <Button
      icon={Tags}
      isBusy={isPrinting}
      busyLabel="Друкую…"
      title={left.join(' · ') || 'Наклейки всіх ТТН зі списку'}
      onClick={print}
    >
      {`Надрукувати всі ТТН · ${printable.length}`}
    </Button>
  )
}
