/*
 * Draws the small marks that tell a task's priority, who does it and what it is about. The row in
 * the list and the detail dialog share them, so a change here shows in both. A linked buyer or
 * order becomes a button only if it has an id and the user may see that page; otherwise its label
 * stays plain text.
 */
import { User } from 'lucide-react'
import { type PropsWithChildren, useState } from 'react'
import { handOff } from '@/core/handoff'
import { LazyPart } from '@/core/loading/LazyPart'
import { loadable } from '@/core/loading/loadable'
import { canSeePage } from '@/core/rights'
import { Pill } from '@/ui_kit/Pill'
import { openAddress } from '@/ui_kit/useModalHistory'
import { priorityOf, TASK_PRIORITIES, type TaskRecord } from '../task'

/**
 * Loaded through a dynamic import, so the card's code stays out of this module's own bundle.
 */
const customerCardDialog = loadable(() => import('../CustomerCardDialog'))

export function PriorityPill({ task }: { task: TaskRecord }) {
  const priority = priorityOf(task.priority)
  const { label, color } = TASK_PRIORITIES[priority]
  // Normal priority draws nothing, so only tasks that differ from it stand out.
  return priority === 'normal' ? null : <Pill color={color}>{label}</Pill>
}

/** Who does the task, and whom or what it is about. */
export const TaskTies = ({ task: { assignee_label, linked_type, linked_id, linked_label } }: { task: TaskRecord }) => (
  <>
    {assignee_label && (
      <span className="task-mark" title={`Виконує: ${assignee_label}`}>
        <User size={12} aria-hidden="true" />
        {assignee_label}
      </span>
    )}
    {linked_label &&
      (linked_type === 'customer' && linked_id && canSeePage('customers') ? (
        <BuyerLink id={Number(linked_id)} name={linked_label} />
      ) : linked_type === 'order' && linked_id && canSeePage('orders') ? (
        <OrderLink number={String(linked_id)} label={linked_label} />
      ) : (
        <span className="task-mark task-about" title={linked_type ? `${linked_type}: ${linked_label}` : linked_label}>
          · {linked_label}
        </span>
      ))}
  </>
)

/**
 * React passes events up the component tree, so this also stops clicks made inside a dialog that
 * is a child of the span, even one drawn elsewhere in the page.
 */
const Tie = ({ children }: PropsWithChildren) => (
  // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only keeps the row from opening its task
  <span className="task-mark task-about" onClick={(click) => click.stopPropagation()}>
    ·{children}
  </span>
)

/** His card has the phone to call him by. */
function BuyerLink({ id, name }: { id: number; name: string }) {
  // Each link keeps its own flag, and the card is mounted only while it is set.
  const [isOpen, setOpen] = useState(false)
  return (
    <Tie>
      <button type="button" className="task-tie" title="Картка покупця" onClick={() => setOpen(true)}>
        {name}
      </button>
      {isOpen && <LazyPart part={customerCardDialog} customerId={id} onClose={() => setOpen(false)} />}
    </Tie>
  )
}

/** What is to be done is done there. */
function OrderLink({ number, label }: { number: string; label: string }) {
  // The order number travels as the search value, and the move to the orders page is given as a
  // callback for handOff to run.
  const show = () => handOff('open-order', { q: number }, () => openAddress('#orders/all'))
  return (
    <Tie>
      <button type="button" className="task-tie" title="Показати замовлення" onClick={show}>
        {label}
      </button>
    </Tie>
  )
}
