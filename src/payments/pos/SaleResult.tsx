import { CircleCheck, ReceiptText } from 'lucide-react'
import { formatNumber } from '@/core/format'
import { safeHref } from '@/core/safeLink'
import { bringIntoView } from '@/ui_kit/ErrorNote'
import type { PosSaleResult } from './sale'

interface Props {
  sale: PosSaleResult
  isIssuing: boolean
  onIssue: () => void
}
export function SaleResult({ sale: { id, total, change, canFiscal, fiscal }, isIssuing, onIssue }: Props) {
  const receipt = safeHref(fiscal?.url)
  return (
    <div className="pos-sold" role="status" ref={bringIntoView}>
      <b>
        <CircleCheck size={17} />
        Продано · #{id} · {formatNumber(total)} ₴
      </b>
      {change !== null && change >= 0 && <strong>Решта: {formatNumber(change)} ₴</strong>}
      <p className="kx-hint">Залишок списано на Складі, Prom і Розетці.</p>
      {canFiscal && !fiscal && (
        <button type="button" className="lg-btn" disabled={isIssuing} onClick={onIssue}>
          <ReceiptText size={15} />
          {isIssuing ? 'Видаю чек…' : 'Видати фіскальний чек'}
        </button>
      )}
      {receipt && (
        <a className="lg-btn" href={receipt} target="_blank" rel="noreferrer">
          <ReceiptText size={15} />
          Чек видано — відкрити
        </a>
      )}
      {fiscal && !receipt && <span>Чек видано</span>}
    </div>
  )
}
