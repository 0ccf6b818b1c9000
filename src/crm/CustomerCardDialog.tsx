/*
 * Shows one customer in a dialog: figures and tags on top, and below them orders, history, notes
 * or tags by tab. The dialog reads the customer by id and hands the loaded record to the card,
 * which keeps the chosen tab, the tags and the state of the task form. Only the chosen tab is
 * mounted, so whatever must outlast a switch is held in the card. A task saved here closes its
 * form and makes the history start afresh.
 */
import { Plus, User } from 'lucide-react'
import { useState } from 'react'
import ClickToCallButton from '@/conversations/ClickToCallButton'
import { dotted } from '@/core/format'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { useMayLeave } from '@/core/unsaved'
import { Button } from '@/ui_kit/Button'
import { Dialog } from '@/ui_kit/Dialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Loaded } from '@/ui_kit/Loaded'
import { LifecyclePill, MarketplaceSourcePills, OwnTagPills, PresetTagPills } from './CustomerPills'
import { CustomerFigures } from './card/CustomerFigures'
import { CustomerNotes } from './card/CustomerNotes'
import { CustomerOrders } from './card/CustomerOrders'
import { CustomerTags, useCustomerTags } from './card/CustomerTags'
import { CustomerTimeline } from './card/CustomerTimeline'
import type { CustomerDetail } from './customer'
import { useCustomer } from './customerData'
import './crm.css'
import './card/card.css'

/**
 * Created once for the module: made inside the card, it would be a new part on each render.
 */
const quickTaskDialog = loadable(() => import('./QuickTaskDialog'))

export default function CustomerCardDialog({ customerId, onClose }: { customerId: number; onClose: () => void }) {
  const read = useCustomer(customerId)
  // Until the customer has loaded there is no data, and the empty object lets the title fall back
  // to «Покупець».
  const { name, phone, email } = read.data ?? {}
  return (
    <Dialog
      icon={User}
      title={name || 'Покупець'}
      subtitle={dotted(phone, email)}
      maxWidth={620}
      zIndex={1300}
      onClose={onClose}
    >
      {(close) => (
        <div className="lg-body crm-body buyer-dialog">
          <Loaded read={read}>
            {(customer) => <CustomerCard key={customer.id} customer={customer} onLeave={close} />}
          </Loaded>
        </div>
      )}
    </Dialog>
  )
}

type Tab = 'orders' | 'history' | 'notes' | 'tags'

/**
 * Keyed by customer id where it is rendered, so another customer starts with the orders tab and a
 * closed task form. `onLeave` is the close function that the dialog hands to its content, passed
 * on to the history.
 */
function CustomerCard({ customer, onLeave }: { customer: CustomerDetail; onLeave: () => void }) {
  const [tab, setTab] = useState<Tab>('orders')
  // Asked before each change of tab, since the change unmounts the current one along with its
  // local state. A refusal leaves `tab` as it was.
  const mayLeave = useMayLeave()
  const [isAddingTask, setAddingTask] = useState(false)
  /** Counts the tasks made here: the history is read anew for each. */
  const [tasksMade, setTasksMade] = useState(0)
  // Held here rather than in the tags tab, because the pills on top and the count in the tab's
  // name read the same tags.
  const tagging = useCustomerTags(customer)
  const { tags } = tagging

  // An order list that is present but empty still shows «Замовлення · 0», and only a missing one
  // drops the number. Tags show a count from 1 up.
  const tabs: [Tab, string][] = [
    ['orders', customer.orders ? `Замовлення · ${customer.orders.length}` : 'Замовлення'],
    ['history', 'Історія'],
    ['notes', 'Замітки'],
    ['tags', tags.length > 0 ? `Теги · ${tags.length}` : 'Теги'],
  ]

  return (
    <>
      <div className="crm-row">
        {customer.lifecycle && <LifecyclePill lifecycle={customer.lifecycle} />}
        <PresetTagPills tags={tags} max={4} />
        <OwnTagPills tags={tags} max={5} />
        {customer.marketplace_sources?.length > 0 && <MarketplaceSourcePills sources={customer.marketplace_sources} />}
        <div className="crm-row buyer-actions">
          <Button icon={Plus} title="Додати задачу про цього покупця" onClick={() => setAddingTask(true)}>
            Задача
          </Button>
          <ClickToCallButton phone={customer.phone} />
        </div>
      </div>
      <CustomerFigures customer={customer} />
      <div className="buyer-tabs">
        <GlassSeg
          size="sm"
          ariaLabel="Розділ картки"
          options={tabs}
          value={tab}
          onChange={(next) => mayLeave() && setTab(next)}
        />
      </div>
      <div className="kx-stack buyer-tab">
        {tab === 'orders' && <CustomerOrders customer={customer} />}
        {tab === 'history' && <CustomerTimeline key={tasksMade} customerId={customer.id} onLeave={onLeave} />}
        {tab === 'notes' && <CustomerNotes customer={customer} />}
        {tab === 'tags' && <CustomerTags tagging={tagging} />}
      </div>
      {isAddingTask && (
        <LazyPart
          part={quickTaskDialog}
          customer={customer}
          onClose={() => setAddingTask(false)}
          onSaved={() => {
            setAddingTask(false)
            // The count is the key of the history: going from 0 to 1 makes React discard the
            // mounted one and build another. On other tabs no history is mounted, and nothing is
            // replaced.
            setTasksMade(tasksMade + 1)
          }}
        />
      )}
    </>
  )
}
