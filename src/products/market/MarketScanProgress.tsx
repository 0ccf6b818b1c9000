/*
 * Draws the progress box of a market scan, with its percentage, its time left and a cancel button
 * whose click goes straight to the caller. It holds no state of its own: the figures are worked
 * out on each render from the run and the current time.
 */
import { useNow } from '@/core/useNow'
import { Button } from '@/ui_kit/Button'
import { type MarketRunRecord, scanProgress } from '../marketRun'

export function MarketScanProgress({ run, onCancel }: { run: MarketRunRecord; onCancel: () => void }) {
  // scanProgress keeps percent between 2 and 97, so it can serve as a CSS width as it is, and the
  // bar is neither empty at the start nor full while the run is still shown here.
  const { percent, timeLeft } = scanProgress(run, useNow(1_000))
  return (
    <div className="prd-box">
      <div className="prd-inline">
        <b className="prd-clip">Аналізуємо: {run.category_name || run.category_url}</b>
        <small className="prd-end">
          {Math.round(percent)}% · {timeLeft}
        </small>
      </div>
      <div className="prd-bar">
        <i style={{ width: `${percent}%` }} />
      </div>
      <div className="prd-inline">
        <small>
          {run.products_scraped ? 'Розбираємо товари і продавців' : 'Збираємо список товарів'} · оброблено{' '}
          {run.products_scraped} з {run.products_target} · можна піти з цієї сторінки — результат відкриється тут сам
        </small>
        <Button kind="ghost" className="prd-end" data-ink="negative" onClick={onCancel}>
          Скасувати
        </Button>
      </div>
    </div>
  )
}
