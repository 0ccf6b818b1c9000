import { ApiError, detailText, errorText } from '@/core/api'
import { showLabelsPrinted } from '@/orders/orderData'
import { showPdfs } from '@/ui_kit/pdfTabs'
import { readRzdLabel } from '../waybillData'

/** Call it within the click: the label's tab opens at once. */
export function printRzdLabel(
  ttn: string,
  shopId: number | null,
  { title, name }: { title: string; name: string },
  onProblem: (text: string) => void,
) {
  const load = async () => {
    const file = await readRzdLabel(ttn, shopId)
    void showLabelsPrinted(new Set([ttn]))
    return file
  }
  void showPdfs([{ title: `Rozetka Delivery · ${title}`, name, load }], (_, problem) => {
    const hasStatus = problem instanceof ApiError && problem.status > 0
    onProblem(
      hasStatus ? [`HTTP ${problem.status}`, detailText(problem.body)].filter(Boolean).join(': ') : errorText(problem),
    )
  })
}
