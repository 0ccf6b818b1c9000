import { BookOpen } from 'lucide-react'
import { useState } from 'react'
import { fieldsOrStatus } from '@/core/api/fieldRefusals'
import { useWrite, writeGuard } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { plainText } from '@/core/search'
import { isLossAccepted } from '@/core/unsaved'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { Dialog } from '@/ui_kit/Dialog'
import { Note } from '@/ui_kit/Note'
import { useCurrentInSight } from '@/ui_kit/useCurrentInSight'
import { ACCOUNTING_TABS, type AccountingTab, bookMoney, type PostedReceipt } from '../accounting'
import { AccountingMigrationPanel } from './AccountingMigrationPanel'
import { rereadAccounting } from './accountingData'
import { blankReceipt, hasText, ReceiptEditor } from './ReceiptEditor'
import { ReceiptsList, ReceiptView } from './receipts'
import { SupplierCard } from './SupplierCard'
import { SuppliersList } from './SuppliersList'
import { TurnoverTab } from './TurnoverTab'
import './accounting.css'

interface Props {
  initial?: AccountingTab
  onOpenImport: () => void
  onClose: () => void
}
/** What stands in the tab's place. A receipt opened from a supplier's card leads back to it. */
interface View {
  supplier?: number
  receipt?: number
}

function postedText({ lines, total, delivery_cost, supplier, debt }: PostedReceipt): string {
  if (!lines) return 'Накладну проведено.'
  const sum = total === null ? null : total + (delivery_cost ?? 0)
  return `Накладну проведено: ${lines} поз. на ${bookMoney(sum)}. Борг перед «${supplier}»: ${bookMoney(debt)}.`
}

/** Whoever left and came back would find a payment's sum still there, and pay it again. */
const payments = writeGuard()

/** Suppliers' receipts, what is owed for them, and the turnover of the stock. */
/** What only those do who may change the stock. */
const WORK_TABS: readonly AccountingTab[] = ['receipt', 'migrate']

export default function AccountingModal({ initial = 'receipt', onOpenImport, onClose }: Props) {
  const tabs = ACCOUNTING_TABS.filter(([key]) => canDo('stock_edit') || !WORK_TABS.includes(key))
  const [tab, setTab] = useState(initial)
  const [view, setView] = useState<View>({})
  const [flash, setFlash] = useState('')
  // Kept here, so that a long receipt and its posting outlast a look at another tab.
  const [draft, setDraft] = useState(blankReceipt)
  /** The supplier whose card the receipt was begun from: a name that nobody has typed. */
  const [cardOf, setCardOf] = useState('')
  const posting = useWrite({ otherwise: fieldsOrStatus, reread: rereadAccounting })
  const settling = useWrite({ guard: payments, otherwise: fieldsOrStatus, reread: rereadAccounting })
  const isBegun = hasText(draft.supplier === cardOf ? { ...draft, supplier: '' } : draft)
  const tabBar = useCurrentInSight(tabs.findIndex(([key]) => key === tab))

  function choose(chosen: AccountingTab) {
    setTab(chosen)
    setView({})
    setFlash('')
  }
  function handlePosted(posted: PostedReceipt) {
    setFlash(postedText(posted))
    setDraft(blankReceipt())
  }
  function handleNewReceipt(supplier: string) {
    const { supplier: begunFor } = draft
    // Else the goods of one supplier would be booked as a debt to another.
    const isOthers = begunFor.trim() !== '' && plainText(begunFor) !== plainText(supplier)
    if (
      isOthers &&
      hasText({ ...draft, supplier: '' }) &&
      !confirm(`Накладну від «${begunFor}» не проведено — введене буде втрачено. Почати нову?`)
    )
      return
    setDraft({ ...(isOthers ? blankReceipt() : draft), supplier })
    setCardOf(supplier)
    choose('receipt')
  }
  const openReceipt = (receipt: number) => setView({ ...view, receipt })
  function openSupplier(supplier: number) {
    settling.forgetFailure()
    setView({ supplier })
  }

  function content() {
    const { receipt, supplier } = view
    if (receipt !== undefined) return <ReceiptView id={receipt} onBack={() => setView({ supplier })} />
    if (supplier !== undefined)
      return (
        <SupplierCard
          id={supplier}
          writing={settling}
          onBack={() => setView({})}
          onNewReceipt={handleNewReceipt}
          onOpenReceipt={openReceipt}
        />
      )
    if (tab === 'receipts') return <ReceiptsList onOpen={openReceipt} />
    if (tab === 'suppliers') return <SuppliersList onOpen={openSupplier} />
    if (tab === 'turnover') return <TurnoverTab />
    if (tab === 'migrate')
      return <AccountingMigrationPanel onOpenImport={() => (!isBegun || isLossAccepted()) && onOpenImport()} />
    return <ReceiptEditor draft={draft} posting={posting} onChange={setDraft} onPosted={handlePosted} />
  }

  return (
    <Dialog
      icon={BookOpen}
      title="Облік товару"
      subtitle="Прихід від постачальника, борги й оплати, оборотна відомість по складу"
      maxWidth={tab === 'turnover' ? 1040 : 820}
      isBusy={posting.isBusy || settling.isBusy}
      isDirty={isBegun}
      onClose={onClose}
    >
      <div className="lg-body stk-body">
        <nav ref={tabBar} className="book-tabs" aria-label="Розділи обліку">
          {tabs.map(([key, label]) => (
            <ChoiceChip key={key} isOn={key === tab} onClick={() => choose(key)}>
              {label}
            </ChoiceChip>
          ))}
        </nav>
        {flash && (
          <Note key={flash} ref={bringIntoView} tone="positive">
            {flash}
          </Note>
        )}
        {content()}
      </div>
    </Dialog>
  )
}
