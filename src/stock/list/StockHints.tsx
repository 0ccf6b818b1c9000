import { X } from 'lucide-react'
import { useState } from 'react'
import { formatNumber } from '@/core/format'
import { useMarketWords } from '@/core/marketWords'
import { useStockMode } from '@/core/stockMode'
import { readText, writeText } from '@/core/storage'
import { Button } from '@/ui_kit/Button'
import { IconButton } from '@/ui_kit/IconButton'
import { Note } from '@/ui_kit/Note'
import type { StockCounts } from '../stock'
import { lacksManyCosts } from '../stockList'
import type { StockTools } from './useStockTools'

export function MissingCostsHint({ counts, tools }: { counts: StockCounts; tools: StockTools }) {
  const [isClosed, setClosed] = useState(() => readText('kx_stock_cost_hint_off') === '1')
  // Gone at the tenth last cost, it would move the rows in which they are entered, and the next cost went to other goods.
  const [isNeeded, setNeeded] = useState(false)
  if (!isNeeded && lacksManyCosts(counts)) setNeeded(true)
  if (isClosed || !tools.mayEdit || !isNeeded || !counts.no_cost_any) return null
  const isLast = counts.no_cost_any === 1
  function handleClose() {
    writeText('kx_stock_cost_hint_off', '1')
    setClosed(true)
  }
  return (
    <Note tone="warning" className="stock-banner">
      <p>
        У <b>{formatNumber(counts.no_cost_any)}</b> {isLast ? 'товару' : 'товарів'} не вказана собівартість — прибуток
        по {isLast ? 'ньому' : 'них'} не рахується. Вкажіть у рядку товару («Вказати собівартість») або завантажте
        файлом: Артикул і Собівартість, кількість не потрібна.
      </p>
      <Button isBusy={tools.isUploading} busyLabel="Завантажую…" onClick={tools.costsChooser.open}>
        Собівартість з файлу
      </Button>
      <IconButton icon={X} title="Сховати" aria-label="Сховати підказку" onClick={handleClose} />
    </Note>
  )
}

export function FirstRunBanner({ mayPull, onImport }: { mayPull: boolean; onImport: () => void }) {
  const { isGiven: hasOwnSalesOnly } = useStockMode()
  const markets = useMarketWords()
  return (
    <Note className="stock-banner">
      <p>
        {hasOwnSalesOnly ? (
          'Склад порожній.'
        ) : mayPull ? (
          <>
            Склад порожній. Є товари на {markets('Prom/Розетці')} — <b>«Підтягнути товари в склад»</b>.
          </>
        ) : (
          'Товарів з кількістю на маркетплейсах ще немає — зʼявляться після синхронізації товарів.'
        )}{' '}
        Є вигрузка з вашої CRM чи обліку (Excel/CSV) —{' '}
        <button type="button" className="kx-op-link" onClick={onImport}>
          «Імпорт з файлу»
        </button>
        .
      </p>
    </Note>
  )
}
