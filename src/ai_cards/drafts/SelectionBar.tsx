/*
 * Shows how many drafts are chosen and offers to publish them on Prom or Rozetka or to download a
 * file for Prom. It judges the drafts by their stored values with the pending edits laid over
 * them, and leaves the work to the callbacks.
 */
import { Download } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import { BusyIcon } from '../builder/BusyIcon'
import { isGoingToProm, type ListingDraftRecord } from '../listingDraft'
import { type DraftEdit, offerOf, type Platform } from './draftRules'

interface Props {
  drafts: ListingDraftRecord[]
  edits: Record<number, DraftEdit>
  isExporting: boolean
  onPublish: (platform: Platform) => void
  onExport: () => void
}

export function SelectionBar({ drafts, edits, isExporting, onPublish, onExport }: Props) {
  // Typing a price or SKU frees the buttons at once, before the edit is saved.
  const offers = drafts.map((draft) => offerOf(draft, edits[draft.id]?.typed))
  // `offerOf` gives 0 for a price that is missing or unreadable, so one such draft is enough.
  const lacksPrice = offers.some(({ price }) => !price)
  // Publishing on Prom needs both price and SKU, the file only the price. When both are lacking,
  // the message asks for the price first.
  const lacks = lacksPrice || offers.some(({ hasSku }) => !hasSku)
  return (
    <div className="ai-line ai-selection">
      <b>Обрано {drafts.length}</b>
      <Button
        className="ai-publish"
        data-platform="prom"
        disabled={lacks || isExporting || drafts.every(isGoingToProm)}
        onClick={() => onPublish('prom')}
      >
        Викласти на Prom
      </Button>
      <Button className="ai-publish" data-platform="rz" disabled={isExporting} onClick={() => onPublish('rz')}>
        Викласти на Розетку
      </Button>
      <Button
        title="Файл для ручного імпорту: кабінет Prom → «Товари та послуги» → «Імпорт» → «Файл»"
        disabled={lacksPrice || isExporting}
        onClick={onExport}
      >
        <BusyIcon icon={Download} isBusy={isExporting} /> Скачати файл для Prom
      </Button>
      {lacks && (
        <span data-kind="fail">
          {lacksPrice ? 'Вкажіть ціну для всіх обраних товарів' : 'Для публікації вкажіть артикул'}
        </span>
      )}
    </div>
  )
}
