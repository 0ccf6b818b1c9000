import { detailText, errorText, isRefusal } from '@/core/api/failures'
import { readRozetkaLabel } from '@/orders/carrierLabelData'
import { showPdfs } from '@/ui_kit/pdfTabs'

/** Call it within the click: the label's tab opens at once. */
export function printRzdLabel(
  ttn: string,
  shopId: number | null,
  { title, name }: { title: string; name: string },
  onProblem: (text: string) => void,
) {
  const job = { title: `Rozetka Delivery · ${title}`, name, load: () => readRozetkaLabel(ttn, shopId) }
  void showPdfs([job], (_, problem) => {
    onProblem(
      isRefusal(problem)
        ? [`HTTP ${problem.status}`, detailText(problem.body)].filter(Boolean).join(': ')
        : errorText(problem),
    )
  })
}
