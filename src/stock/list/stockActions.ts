import {
  ArrowRightLeft,
  BookOpen,
  Boxes,
  CodeXml,
  Coins,
  Download,
  FileSpreadsheet,
  GitMerge,
  HandCoins,
  ListChecks,
  ReceiptText,
  RefreshCw,
  RotateCw,
  Truck,
  Upload,
} from 'lucide-react'
import { sendEvent } from '@/core/events'
import { canDo } from '@/core/rights'
import { downloadCsvExport } from '@/ui_kit/ExportCsvButton'
import type { MenuEntry } from '@/ui_kit/OverflowMenuButton'
import type { AccountingTab } from '../accounting'
import type { OpenDialog } from './StockDialogs'
import type { StockTools } from './useStockTools'

/** The screen's menu; on a phone, its sheet. */
export function stockActions(
  tools: StockTools,
  open: (dialog: OpenDialog) => void,
  onSuppliers?: () => void,
): MenuEntry[] {
  const opening = (dialog: OpenDialog) => () => open(dialog)
  const accounting = (tab: AccountingTab) => opening({ kind: 'accounting', tab })
  const maySync = !tools.isEmpty && tools.mayPull
  const mayExport = canDo('bulk_export')
  return [
    tools.mayEdit && {
      label: 'Прихід від постачальника (накладна)',
      icon: ReceiptText,
      onClick: accounting('receipt'),
    },
    { label: 'Постачальники й борги', icon: HandCoins, onClick: accounting('suppliers') },
    { label: 'Оборотна відомість (залишки й рух)', icon: BookOpen, onClick: accounting('turnover') },
    tools.mayEdit && { label: 'Перенос з 1С / BAS', icon: ArrowRightLeft, onClick: accounting('migrate') },
    onSuppliers && { label: 'Постачальники (прайси)', icon: Truck, onClick: onSuppliers },
    tools.mayEdit && { label: 'Керувати товарами', icon: ListChecks, onClick: opening({ kind: 'tracked' }) },
    tools.mayEdit && { label: 'Зведення артикулів', icon: GitMerge, onClick: opening({ kind: 'unify' }) },
    { label: 'Комплекти', icon: Boxes, onClick: opening({ kind: 'kits' }) },
    tools.isShared && {
      label: 'Перевірити синхронізацію',
      icon: RefreshCw,
      onClick: () => sendEvent('stock-reconcile'),
    },
    (mayExport || tools.mayEdit) && { divider: true },
    mayExport && {
      label: 'Експорт складу (CSV)',
      icon: Download,
      onClick: () => downloadCsvExport('/api/export/stock'),
    },
    mayExport && {
      label: 'Вигрузка товарів у XML (Kasta, сайт)',
      icon: CodeXml,
      onClick: opening({ kind: 'feed' }),
    },
    tools.mayEdit && {
      label: 'Імпорт товарів з файлу (Excel / CSV)',
      icon: FileSpreadsheet,
      onClick: opening({ kind: 'products-file' }),
    },
    tools.mayEdit && { label: 'Імпорт закупок (CSV)', icon: Upload, onClick: opening({ kind: 'purchases-file' }) },
    tools.mayEdit && {
      label: tools.isUploading ? 'Завантажую собівартість…' : 'Собівартість з файлу (без кількості)',
      icon: Coins,
      onClick: tools.costsChooser.open,
    },
    maySync && { divider: true },
    maySync && {
      label: tools.isPulling ? 'Синхронізую…' : 'Синхронізувати склад з товарів',
      icon: RotateCw,
      danger: true,
      onClick: tools.syncStockFromProducts,
    },
  ]
}
