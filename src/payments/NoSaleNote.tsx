import type { ReactNode } from 'react'
import { Note } from '@/ui_kit/Note'

const BY_ORDER = 'Щоб продати товар, створіть замовлення й попросіть оплату з його картки.'

/** For invoices without an order: their money is in no report. `children` name the way that sells goods. */
export const NoSaleNote = ({ children = BY_ORDER }: { children?: ReactNode }) => (
  <Note>
    Такий рахунок <b>нічого не списує зі складу</b> й не рахується у виручці. {children}
  </Note>
)
