import type { ReactNode } from 'react'
import { Note } from '@/ui_kit/Note'

const BY_ORDER = 'Щоб продати товар, створіть замовлення й попросіть оплату з його картки.'

interface Props {
  paper?: 'Такий рахунок' | 'Така накладна'
  /** The way that sells goods. */
  children?: ReactNode
}
/** For papers without an order: their money is in no report. */
export const NoSaleNote = ({ paper = 'Такий рахунок', children = BY_ORDER }: Props) => (
  <Note>
    {paper} <b>нічого не списує зі складу</b> й не рахується у виручці. {children}
  </Note>
)
