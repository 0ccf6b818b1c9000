import { useMemo, useState } from 'react'
import type { TaskRecord } from '@/crm/task'
import type { OrderRecord } from '@/orders/order'
import type { MasterStockRecord } from '@/stock/stock'
import type { ThreadSeed } from '../chat/threadSeed'
import type { OrderRef } from '../format'

/** Sheets that need nothing to open. */
export type PlainSheet =
  | 'menu'
  | 'filters'
  | 'newTask'
  | 'finance'
  | 'balances'
  | 'automation'
  | 'incoming'
  | 'scanIntake'
  | 'stockSettings'
  | 'catalogue'
  | 'newOrder'
  | 'customers'
  | 'password'
  | 'notifications'
  | 'support'
  | 'impersonate'

/** Every sheet, with what it is opened for. */
interface Subjects extends Record<PlainSheet, true> {
  order: OrderRecord
  waybill: OrderRecord
  status: OrderRecord
  startChat: OrderRecord
  pickList: OrderRef[]
  thread: ThreadSeed & { id: number }
  task: TaskRecord
  /** By phone number. */
  customer: string
  listings: MasterStockRecord
  batches: MasterStockRecord
}
type SheetName = keyof Subjects
type OpenSheets = Partial<Subjects>

export function useSheets() {
  const [shown, setShown] = useState<OpenSheets>({})
  const actions = useMemo(
    () => ({
      open: <Name extends SheetName>(name: Name, subject: Subjects[Name]) =>
        setShown((open) => ({ ...open, [name]: subject })),
      /** For what comes late: the next tap is meant for what has been opened meanwhile. */
      openAlone: <Name extends SheetName>(name: Name, subject: Subjects[Name]) =>
        setShown((open) => (Object.keys(open).length > 0 ? open : { [name]: subject })),
      close: (...names: SheetName[]) =>
        setShown((open) =>
          Object.fromEntries(Object.entries(open).filter(([name]) => !names.some((one) => one === name))),
        ),
      /** A late answer must not open again what has been closed. */
      change: <Name extends SheetName>(name: Name, change: (subject: Subjects[Name]) => Subjects[Name]) =>
        setShown((open) => {
          const subject: Subjects[Name] | undefined = open[name]
          return subject === undefined ? open : { ...open, [name]: change(subject) }
        }),
      closeAll: () => setShown({}),
    }),
    [],
  )
  return { shown, ...actions }
}
export type Sheets = ReturnType<typeof useSheets>
