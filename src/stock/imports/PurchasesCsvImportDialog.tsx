import { Check, Download, Upload } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { afterSeen } from '@/core/afterSeen'
import { useWrite } from '@/core/api/useWrite'
import { formatFixed } from '@/core/figures'
import { Button } from '@/ui_kit/Button'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { DropZone } from '@/ui_kit/DropZone'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loading } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { AnnouncedNote } from '../AnnouncedNote'
import { type ArrivedGoods, useAnnounced } from '../announced'
import { watchArrivals } from '../incomingData'
import { LineText, Toned } from '../pieces'
import type { PurchasesCsvPreview, PurchasesCsvResult } from '../stock'
import { rereadStock, useIncoming } from '../stockData'
import { downloadPurchasesTemplate, importPurchasesCsv, validatePurchasesCsv } from './importData'

const MOST_ERRORS = 10
const MOST_FAILURES = 3
const RESULT_MS = 1_500

/** Many purchases at once: the file is checked first, and nothing is saved until its lines have been seen. */
export default function PurchasesCsvImportDialog({ onClose }: { onClose: () => void }) {
  const [checked, setChecked] = useState<{ file: File; preview: PurchasesCsvPreview } | null>(null)
  const [result, setResult] = useState<PurchasesCsvResult | null>(null)
  const { write, isRunning, error, forgetFailure } = useWrite()
  const isImporting = isRunning('import')
  const { data: incoming = [] } = useIncoming()
  const [arrived, setArrived] = useState<readonly ArrivedGoods[]>([])
  const announced = useAnnounced(arrived)
  const hasAnnounced = announced.goods.length > 0
  const valid = checked?.preview.valid ?? 0

  const handleFile = (file: File) =>
    write(async () => setChecked({ file, preview: await validatePurchasesCsv(file) }), {
      key: 'check',
      otherwise: 'помилка валідації',
    })
  const handleImport = (file: File) =>
    write(
      async () => {
        const { answer, arrived } = await watchArrivals(incoming, () => importPurchasesCsv(file))
        setArrived(arrived)
        setResult(answer)
      },
      { key: 'import', otherwise: 'помилка імпорту', reread: rereadStock },
    )
  function handleOtherFile() {
    setChecked(null)
    forgetFailure()
  }

  return (
    <Dialog
      icon={Upload}
      title="Імпорт закупок з CSV"
      subtitle="Створює партії FIFO + пушить +qty в Prom і Розетку"
      maxWidth={540}
      isBusy={isImporting}
      onClose={onClose}
    >
      {(close) => (
        <>
          <div className="lg-body stk-body">
            {!checked && (isRunning('check') ? <Loading text="Читаю файл…" /> : <FileChoice onFile={handleFile} />)}
            {checked && !result && <Preview name={checked.file.name} {...checked.preview} />}
            {result && <Result result={result} isRead={!hasAnnounced} onRead={close} />}
            {result && <AnnouncedNote announced={announced} />}
            <ErrorNote error={error} />
          </div>
          {result && hasAnnounced && (
            <DialogFooter>
              <Button
                icon={Check}
                size="lg"
                kind="primary"
                isBusy={isRunning('arrived')}
                onClick={() => write(() => announced.takeOff().then(close), { key: 'arrived' })}
              >
                Готово
              </Button>
            </DialogFooter>
          )}
          {checked && !result && (
            <DialogFooter>
              <Button size="lg" disabled={isImporting} onClick={handleOtherFile}>
                Інший файл
              </Button>
              <Button
                icon={Check}
                size="lg"
                kind="primary"
                isBusy={isImporting}
                busyLabel={`Створюю ${valid} партій…`}
                disabled={valid === 0}
                onClick={() => handleImport(checked.file)}
              >
                {`Імпортувати ${valid}`}
              </Button>
            </DialogFooter>
          )}
        </>
      )}
    </Dialog>
  )
}

const FileChoice = ({ onFile }: { onFile: (file: File) => void }) => (
  <div className="stk-stack">
    <DropZone
      title="Перетягни CSV або натисни щоб обрати"
      hint=".csv (UTF-8 або CP1251); розмір до 5 МБ"
      accept=".csv,text/csv"
      onFile={onFile}
    />
    <Button icon={Download} onClick={downloadPurchasesTemplate}>
      Завантажити шаблон
    </Button>
    <p className="kx-hint">
      Колонки: sku, qty, unit_cost (обовʼязкові); currency (UAH/USD/EUR/PLN/CNY), purchased_at (YYYY-MM-DD або
      DD.MM.YYYY), delivery_cost, notes (опційні).
    </p>
  </div>
)

const Preview = ({ name, total_rows, valid, invalid, preview, errors }: PurchasesCsvPreview & { name: string }) => (
  <>
    <div className="stk-line">
      <LineText name={name}>
        Рядків: {total_rows} · Готові: <Toned tone="positive">{valid}</Toned>
        {invalid > 0 && (
          <>
            {' · Помилки: '}
            <Toned tone="negative">{invalid}</Toned>
          </>
        )}
      </LineText>
    </div>
    {preview.length > 0 && (
      <section className="stk-lines">
        <h3 className="stk-heading">Прев'ю (перші {preview.length})</h3>
        {preview.map(({ row, sku, qty, unit_cost, currency }) => (
          <div key={row} className="stk-line">
            <Toned tone="neutral">#{row}</Toned>
            <LineText name={sku} />
            <span>{qty} шт</span>
            <b>
              {formatFixed(unit_cost, 2)} {currency}
            </b>
          </div>
        ))}
      </section>
    )}
    {errors.length > 0 && (
      <Note tone="warning">
        <b>Помилки валідації</b>
        {errors.slice(0, MOST_ERRORS).map(({ row, sku, problems }) => (
          <p key={row}>{`#${row}${sku ? ` (${sku})` : ''}: ${problems.join('; ')}`}</p>
        ))}
        {errors.length > MOST_ERRORS && <p>…та ще {errors.length - MOST_ERRORS}</p>}
      </Note>
    )}
  </>
)

interface ResultProps {
  result: PurchasesCsvResult
  /** Nothing beside it waits for an answer. */
  isRead: boolean
  onRead: () => void
}
/** A result without failures needs no answer: the dialog closes after a moment. */
function Result({ result, isRead, onRead }: ResultProps) {
  const { created, pushed, failed_count, failed = [] } = result
  const handleRead = useEffectEvent(onRead)
  useEffect(() => {
    if (failed_count || !isRead) return
    return afterSeen(() => handleRead(), RESULT_MS)
  }, [failed_count, isRead])
  const failures = failed.slice(0, MOST_FAILURES).map((one) => `#${one.row} ${one.sku}: ${one.error ?? one.warn_push}`)
  return (
    <Note isNews tone={failed_count > 0 ? 'warning' : 'positive'}>
      Створено {created} партій{pushed && ` · Пуш на маркети: Prom ${pushed.prom}, Розетка ${pushed.rozetka}`}
      {failed_count > 0 && <p>Помилки: {failures.join('; ')}</p>}
    </Note>
  )
}
