/*
 * Shows a card for a call that is on the line now, with the customer, the latest sums and ways to
 * open the customer's card or a new order. The calls come from useLiveCalls, and the first one not
 * hidden by hand is shown. The dialogs are rendered beside the card and not inside it, so an open
 * one survives the end of the call. When the set of live calls changes, the journal is refreshed.
 */
import { X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { formatUah } from '@/core/format'
import { canSeePage } from '@/core/rights'
import { useHasTelephony } from '@/core/shop'
import { parseServerDate } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { type LiveCallRecord, phoneLabel } from '../call'
import { refreshCalls, useLiveCalls } from '../callsData'
import { type CallDialogs, useCallDialogs } from './callDialogs'
import './callCard.css'

const hryvnias = (sum: number) => formatUah(sum, { unit: 'грн' })
/**
 * Once answered, the direction no longer matters; while it rings, the direction picks the words.
 */
const stateOf = ({ status, direction }: LiveCallRecord) =>
  status === 'answered' ? 'Розмова' : direction === 'out' ? 'Вихідний дзвінок' : 'Вхідний дзвінок'

/** Says who is calling, before the seller picks up. */
export function LiveCallPopup() {
  // The hook runs on every render, as hooks must, and the condition goes in as its argument.
  const calls = useLiveCalls(useHasTelephony() && canSeePage('calls'))
  // Hiding is remembered by the call's id for as long as this component is mounted, so a hidden
  // call does not come back with the next update.
  const [hidden, setHidden] = useState<readonly string[]>([])
  const opening = useCallDialogs()
  // One card at a time: hiding it brings up the next live call, if there is one.
  const call = calls.find(({ general_call_id }) => !hidden.includes(general_call_id))

  // A call that is over is in the journal.
  const liveIds = calls.map(({ general_call_id }) => general_call_id).join()
  // The refresh is the effect's cleanup, so it runs when the ids change or the popup unmounts.
  // From "" to "a" nothing is refreshed, but from "a" to "a,b" or to "" it is. The ids are joined
  // into a string because a new array with the same calls would trigger the effect each time.
  useEffect(() => (liveIds ? () => void refreshCalls() : undefined), [liveIds])

  return (
    <>
      {call && (
        <LiveCallCard call={call} opening={opening} onHide={() => setHidden([...hidden, call.general_call_id])} />
      )}
      {opening.dialogs}
    </>
  )
}

function LiveCallCard({ call, opening, onHide }: { call: LiveCallRecord; opening: CallDialogs; onHide: () => void }) {
  // A null customer is a new number, while a customer with an empty name is still known and gets a
  // general word. At most three orders are listed, in the order they arrive, and their key
  // includes the marketplace, as ids may repeat between marketplaces.
  const { customer, orders } = call
  const { openCustomer, openOrder } = opening
  return (
    <ThemedPortal>
      <aside className="call-card" data-place="bottom" aria-label="Дзвінок на лінії">
        <header>
          <span role="status">{stateOf(call)}</span>
          <button type="button" title="Сховати" aria-label="Сховати" onClick={onHide}>
            <X size={15} />
          </button>
        </header>
        <h2>{customer ? customer.name || 'Покупець' : 'Новий номер'}</h2>
        <p className="kx-mono">{phoneLabel(call)}</p>
        {customer && (
          <p>
            {customer.total_orders} замовл.
            {customer.total_spent_uah !== null && ` · ${hryvnias(customer.total_spent_uah)}`}
          </p>
        )}
        {orders.length > 0 && (
          <ul>
            {orders.slice(0, 3).map(({ id, marketplace, date, price }) => (
              <li key={`${marketplace}:${id}`}>
                <b>#{id}</b>
                <time>{parseServerDate(date)?.toLocaleDateString('uk-UA')}</time>
                {price !== null && <span>{hryvnias(price)}</span>}
              </li>
            ))}
          </ul>
        )}
        <footer>
          {customer && openCustomer && <Button onClick={() => openCustomer(customer.id)}>Картка покупця</Button>}
          {openOrder && (
            <Button kind="primary" onClick={() => openOrder(call)}>
              Створити замовлення
            </Button>
          )}
        </footer>
      </aside>
    </ThemedPortal>
  )
}
