import { at } from '@/core/api/contract'
import { useRead } from '@/core/api/reads'
import { canSeePage } from '@/core/rights'
import { phoneToCallBack, type TaskRecord } from '@/crm/task'
import '@/crm/crmContract'
import { CallLink } from '../CallLink'

/** Whoever is to be called can be called from his task: the caller who was missed, or the buyer that it is about. */
export function TaskCall({ task }: { task: TaskRecord }) {
  const missed = phoneToCallBack(task)
  const isAboutBuyer = task.linked_type === 'customer' && !missed && canSeePage('customers')
  const { data: buyer } = useRead(isAboutBuyer ? at('/api/customers/:id', { id: Number(task.linked_id) }) : null)
  const phone = missed || buyer?.phone
  return phone ? <CallLink phone={phone} /> : null
}
