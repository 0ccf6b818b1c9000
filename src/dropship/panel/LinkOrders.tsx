/*
 * Lists the orders of one link in pages and confirms them one at a time. The ticks live here
 * because two children share them: the rows change single ids, and the storekeeper bar reads them
 * and replaces the whole set. A confirmation goes from the row's button through `confirmOrder` to
 * a single write, whose busy flag rests the buttons of the other rows.
 */
import { Inbox } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { notMine } from '@/core/notMine'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Paging } from '@/ui_kit/Paging'
import { useStillRows } from '@/ui_kit/useStillRows'
import { type DropperLinkRecord, type DropperOrderRecord, moneyQuestion, PLAIN_FAILURE } from '../dropper'
import { confirmDropperOrder, rereadDropship, useDropperOrders } from '../dropperData'
import { DropperOrderRow } from './DropperOrderRow'
import { StorekeeperLinkBar } from './StorekeeperLinkBar'

/**
 * The pages are cut from orders already read: page 2 shows indexes 100 to 199, and turning a page
 * reads nothing.
 */
const PAGE_SIZE = 100

/** Whoever is asked whether the money has come may not see the account. */
function asked(order: DropperOrderRecord) {
  const question = moneyQuestion(order)
  const whose = notMine('bank', 'перевірити рахунок')
  // The hint is joined on only when there is both a question and a hint; otherwise the question
  // goes on unchanged, even if there is none.
  return question && whose ? { ...question, text: `${question.text} ${whose}` } : question
}

export function LinkOrders({ link }: { link: DropperLinkRecord }) {
  const read = useDropperOrders(link.token)
  const still = useStillRows(read.data)
  // Holds ids, not records, so ticks outlast a reread and a turn of the page. Ids of deleted
  // orders may stay in it; the bar leaves them out.
  const [chosen, setChosen] = useState<readonly number[]>([])
  const [page, setPage] = useState(1)
  // Not cleared afterwards, so it means something only together with `isBusy`.
  const [confirmingId, setConfirmingId] = useState<number>()
  // One action for all rows: while it runs, no other order can be confirmed.
  const { write, isBusy, error } = useWrite({ otherwise: PLAIN_FAILURE, reread: rereadDropship })

  // Waits for the write to end. As `isBusy` is a dependency, the same error text is told again
  // after a second failed try.
  useEffect(() => {
    if (error && !isBusy) alert(error)
  }, [error, isBusy])

  const confirmOrder = (order: DropperOrderRecord) =>
    write(
      () => {
        setConfirmingId(order.id)
        return confirmDropperOrder(link.token, order)
      },
      { asks: asked(order) },
    )

  return (
    <Loaded
      read={read}
      isEmpty={({ orders }) => orders.length === 0}
      empty={
        <EmptyState
          icon={Inbox}
          title="Замовлень ще немає"
          text="Надішліть дроперу посилання: його замовлення зʼявляться тут."
        />
      }
    >
      {({ orders }) => (
        <>
          <div className="kx-card drop-orders">
            <StorekeeperLinkBar orders={orders} sel={chosen} setSel={setChosen} />
            <ul aria-label="Замовлення дропера" {...still}>
              {orders.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map((order) => (
                <DropperOrderRow
                  key={order.id}
                  link={link}
                  order={order}
                  isChosen={chosen.includes(order.id)}
                  isConfirming={isBusy && confirmingId === order.id}
                  isResting={isBusy}
                  onChoose={(isOn) => setChosen(isOn ? [...chosen, order.id] : chosen.filter((id) => id !== order.id))}
                  onConfirm={() => confirmOrder(order)}
                />
              ))}
            </ul>
          </div>
          <Paging page={page} total={orders.length} pageSize={PAGE_SIZE} onPage={setPage} />
        </>
      )}
    </Loaded>
  )
}
