/*
 * Mounts the phone's sheets from the shared `shown` record: a name that has a value there is
 * rendered, and closing it removes the name. Sheets that need only `onClose` come from a table,
 * while the hosts below pass on the record or phone number stored under the name. What a sheet
 * reports back starts a refresh of goods, stock or tasks, so the lists behind the sheets catch up.
 * The hosts read their state through `usePhone`, which throws outside its provider.
 */
import '@/core/beforeReload'
import LeftNotes from '@/crm/LeftNotes'
import { ImageLightbox } from '@/ui_kit/ImageLightbox'
import { CustomerCard } from '../buyers/CustomerCard'
import { CustomersSheet } from '../buyers/CustomersSheet'
import { BatchesSheet } from '../goods/BatchesSheet'
import { ProductListingsSheet } from '../goods/ProductListingsSheet'
import { StockSettingsSheet } from '../goods/StockSettingsSheet'
import { refreshTasks } from '../inbox_tabs/inboxData'
import { IncomingGoodsSheet } from '../intake/IncomingGoodsSheet'
import { ScanIntakeSheet } from '../intake/ScanIntakeSheet'
import { ChangePasswordSheet } from '../menu/ChangePasswordSheet'
import { ImpersonateSheet } from '../menu/ImpersonateSheet'
import { PhoneMenu } from '../menu/PhoneMenu'
import { ShopAutomationSheet } from '../menu/ShopAutomationSheet'
import { BankBalancesSheet } from '../money/BankBalancesSheet'
import { FinanceSheet } from '../money/FinanceSheet'
import { NotificationsSheet } from '../notifications/NotificationsSheet'
import { Presence } from '../Presence'
import { ManualCatalogSheet } from '../sale/ManualCatalogSheet'
import { NewOrderSheet } from '../sale/NewOrderSheet'
import { refreshGoods } from '../screen_kit/workData'
import { refreshStock } from '../stock_tab/stockData'
import { MobileSupportChat } from '../support/MobileSupportChat'
import { NewTaskSheet } from '../todo/NewTaskSheet'
import { TaskCard } from '../todo/TaskCard'
import { ChatSheets, OrderSheets } from './OrderSheets'
import { usePhone } from './phoneContext'

/** They need nothing but a way to close. */
const SELF_CONTAINED = [
  ['menu', PhoneMenu],
  ['finance', FinanceSheet],
  ['balances', BankBalancesSheet],
  ['automation', ShopAutomationSheet],
  ['catalogue', ManualCatalogSheet],
  ['newOrder', NewOrderSheet],
  ['password', ChangePasswordSheet],
  ['notifications', NotificationsSheet],
  ['support', MobileSupportChat],
  ['impersonate', ImpersonateSheet],
] as const

/** Mounts each sheet while it is open, and hands its results on to the lists. */
export default function SheetHost() {
  // For the names in the table `shown` holds plain `true`. The `Presence` around a sheet stays
  // rendered when its child goes, so the condition belongs inside it and not around it.
  const { shown, close } = usePhone().sheets
  return (
    <>
      {SELF_CONTAINED.map(([name, Sheet]) => (
        <Presence key={name}>{shown[name] && <Sheet onClose={() => close(name)} />}</Presence>
      ))}
      <OrderSheets />
      <ChatSheets />
      <StockSheets />
      <TaskSheets />
      <BuyerSheets />
      <ImageLightbox />
      <LeftNotes />
    </>
  )
}

/**
 * `listings` and `batches` hold the stock record they were opened for, so one value both opens the
 * sheet and feeds it. The hide switches of the settings sheet come from the shared `stock` view,
 * so a change there reaches that view and is not lost when the sheet closes.
 */
function StockSheets() {
  const { sheets, stock } = usePhone()
  const { shown, close } = sheets
  const { listings, batches } = shown
  // Goods are read again on closing, whether or not anything was taken in, because this sheet has
  // no callback of its own for a finished intake. The refresh is not awaited, so the sheet does
  // not wait for it.
  function handleIncomingClosed() {
    close('incoming')
    void refreshGoods()
  }
  return (
    <>
      <Presence>{listings && <ProductListingsSheet p={listings} onClose={() => close('listings')} />}</Presence>
      <Presence>
        {batches && (
          <BatchesSheet sku={batches.sku} name={batches.name_uk || batches.name} onClose={() => close('batches')} />
        )}
      </Presence>
      <Presence>{shown.incoming && <IncomingGoodsSheet onClose={handleIncomingClosed} />}</Presence>
      <Presence>
        {shown.scanIntake && <ScanIntakeSheet onDone={refreshStock} onClose={() => close('scanIntake')} />}
      </Presence>
      <Presence>
        {shown.stockSettings && (
          <StockSettingsSheet
            hideZero={stock.asked.hideZero}
            onHideZero={stock.setHideZero}
            hideBlocked={stock.asked.hideBlocked}
            onHideBlocked={stock.setHideBlocked}
            onClose={() => close('stockSettings')}
          />
        )}
      </Presence>
    </>
  )
}

/**
 * The open card shows the copy of the task kept in `shown`, not the one in the list, so a change
 * has to be written to both places. The card is keyed by task id: another task gets a new card
 * with fresh state.
 */
function TaskSheets() {
  const { shown, close, change } = usePhone().sheets
  const { task } = shown
  return (
    <>
      <Presence>{shown.newTask && <NewTaskSheet onCreated={refreshTasks} onClose={() => close('newTask')} />}</Presence>
      <Presence>
        {task && (
          <TaskCard
            key={task.id}
            task={task}
            onChanged={(changed) => {
              // The answer may come after the card was closed or another task opened. `change`
              // leaves a closed sheet closed, and the id check protects the other task: if task 7
              // is saved while 9 is open, 9 stays as it is. The list is refreshed either way.
              change('task', (open) => (open.id === changed.id ? changed : open))
              void refreshTasks()
            }}
            onDeleted={() => refreshTasks()}
            onClose={() => close('task')}
          />
        )}
      </Presence>
    </>
  )
}

/**
 * Leads from the list of buyers to the card of one; the two have separate names in `shown`. The
 * card is keyed by phone number, so another buyer gets a new card instead of the state of the last
 * one.
 */
function BuyerSheets() {
  const { sheets, perm } = usePhone()
  const { shown, open, close } = sheets
  const { customer } = shown
  // Both calls build on the previous state, so neither undoes the other: `{ customers: true }`
  // becomes `{}` and then `{ customer: phone }`. The list is gone when the card is closed.
  function handleOpen(phone: string) {
    close('customers')
    open('customer', phone)
  }
  return (
    <>
      <Presence>
        {shown.customers && (
          <CustomersSheet hideMoney={perm.fin.has('ltv')} onOpen={handleOpen} onClose={() => close('customers')} />
        )}
      </Presence>
      <Presence>
        {customer ? <CustomerCard key={customer} phone={customer} onClose={() => close('customer')} /> : null}
      </Presence>
    </>
  )
}
