/*
 * Lists the suppliers with their number of receipts, latest receipt and debt, under the total owed
 * to them. Everything comes from one read, and a click on a row hands the supplier's id to the
 * parent.
 */
import { Truck } from 'lucide-react'
import { dotted } from '@/core/format'
import { Loaded } from '@/ui_kit/Loaded'
import { bookMoney, debtMoney } from '../accounting'
import { fullDay } from '../expiry'
import { LineText, Toned } from '../pieces'
import { useSuppliers } from './accountingData'

/**
 * Goes by the sign alone: 120 means we owe, −30 means overpaid, 0 means settled.
 */
const debtWords = (debt: number) => (debt > 0 ? 'ми винні' : debt < 0 ? 'переплата' : 'розраховані')

/**
 * A null debt gets no words beneath it, since calling it settled would claim a zero nobody gave;
 * for the tone it counts as 0.
 */
export const SuppliersList = ({ onOpen }: { onOpen: (id: number) => void }) => (
  <Loaded read={useSuppliers()}>
    {({ items, total_debt }) => (
      <div className="stk-lines">
        <p className="stk-row">
          Загалом винні постачальникам: <b>{bookMoney(total_debt)}</b>
        </p>
        {items.length === 0 && <p className="kx-waiting">Постачальник зʼявиться після першої прибуткової накладної.</p>}
        {items.map(({ id, name, receipts, last_receipt, debt }) => (
          <button key={id} type="button" className="stk-line" onClick={() => onOpen(id)}>
            <Truck size={16} aria-hidden="true" />
            <LineText name={name}>
              {dotted(`${receipts} накл.`, last_receipt && `остання ${fullDay(last_receipt)}`)}
            </LineText>
            <span className="stk-figure">
              <b>
                <Toned tone={(debt ?? 0) > 0 ? 'negative' : undefined}>{debtMoney(debt)}</Toned>
              </b>
              {debt !== null && <small>{debtWords(debt)}</small>}
            </span>
          </button>
        ))}
      </div>
    )}
  </Loaded>
)
