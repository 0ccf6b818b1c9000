import { CircleCheck, ReceiptText } from 'lucide-react'
import { formatUah } from '@/core/format'
import { safeHref } from '@/core/safeLink'
import { useStockPlaces } from '@/core/stockPlaces'
import { Button, ButtonLink } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { Note } from '@/ui_kit/Note'
import { untoldText } from '../newOrder'
import type { PosSaleResult } from './sale'

interface Props {
  sale: PosSaleResult
  isIssuing: boolean
  onIssue: () => void
}
export function SaleResult({
  sale: { id, total, change, canFiscal, fiscal, untoldPlaces },
  isIssuing,
  onIssue,
}: Props) {
  const { places } = useStockPlaces()
  const receipt = safeHref(fiscal?.url)
  return (
    <div className="pos-sold" role="status" ref={bringIntoView}>
      <b>
        <CircleCheck size={17} />
        Продано · #{id} · {formatUah(total, { digits: 'exact' })}
      </b>
      {change !== null && change >= 0 && <strong>Решта: {formatUah(change, { digits: 'exact' })}</strong>}
      {untoldPlaces.length === 0 ? (
        <p className="kx-hint">Залишок списано на {places}.</p>
      ) : (
        <Note tone="warning">Залишок списано на Складі. {untoldText(untoldPlaces)}</Note>
      )}
      {canFiscal && !fiscal && (
        <Button icon={ReceiptText} size="lg" isBusy={isIssuing} busyLabel="Видаю чек…" onClick={onIssue}>
          Видати фіскальний чек
        </Button>
      )}
      {receipt && (
        <ButtonLink icon={ReceiptText} size="lg" href={receipt} target="_blank" rel="noreferrer">
          Чек видано — відкрити
        </ButtonLink>
      )}
      {fiscal && !receipt && <span>Чек видано</span>}
    </div>
  )
}
