import { type ReactNode, useState } from 'react'
import { fieldsOrStatus } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { kyivToday } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { DateField } from '@/ui_kit/DateField'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Field } from '@/ui_kit/Field'
import { FileButton } from '@/ui_kit/FileButton'
import { Note } from '@/ui_kit/Note'
import { bookMoney, dayProblem, debtMoney, type SupplierOpeningPreview } from '../accounting'
import { LineText, ScrollList, Toned } from '../pieces'
import { moveOpeningDebts, previewOpeningDebts } from './accountingData'

const MOST_SHOWN = 50

export const AccountingMigrationPanel = ({ onOpenImport }: { onOpenImport: () => void }) => (
  <>
    <p className="kx-hint">
      Перенос за вечір: товари із залишками й собівартістю, потім борги постачальникам. Далі облік ведете тут —
      замовлення з майданчиків, прихід, продажі, склад і борги рахуються самі.
    </p>
    <Step title="1. Товари, залишки й собівартість">
      <p className="kx-hint">
        У BAS чи 1С: Звіти → Склад → «Залишки товарів» (або «Відомість по товарах на складах») на дату переходу →
        «Зберегти як» → Excel (.xlsx). Потрібні колонки: «Номенклатура», «Артикул» або «Код», «Кількість» (чи «Кінцевий
        залишок»), «Собівартість» або «Сума» — собівартість за штуку порахуємо самі.
      </p>
      <Button kind="primary" onClick={onOpenImport}>
        Завантажити залишки
      </Button>
      <p className="kx-hint">
        Артикули, що вже продаються на Prom чи Розетці, звʼяжуться з ними: залишок стане спільним і оновиться на
        майданчиках.
      </p>
    </Step>
    <Step title="2. Борги постачальникам на дату переходу">
      <p className="kx-hint">
        У BAS чи 1С: «Оборотно-сальдова відомість» по рахунку 631 (розрахунки з постачальниками) або звіт
        «Взаєморозрахунки з контрагентами» → Excel. Потрібні колонки «Контрагент» і «Борг» / «Сальдо» або «Сальдо Дт» і
        «Сальдо Кт». Повторне завантаження замінює попереднє сальдо, а не додає.
      </p>
      <DebtUpload />
    </Step>
    <Step title="3. Якщо поки лишаєтесь на 1С">
      <p className="kx-hint">
        Можна працювати паралельно: Налаштування → «API для інтеграторів» → обмін з 1С / BAS через стандартний «Обмін з
        сайтом». Замовлення з Kordyx підуть в облік, залишки — назад.
      </p>
    </Step>
  </>
)

const Step = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="stk-box stk-stack">
    <h3 className="stk-heading">{title}</h3>
    {children}
  </section>
)

function DebtUpload() {
  const [day, setDay] = useState(kyivToday)
  const [checked, setChecked] = useState<{ file: File; preview: SupplierOpeningPreview } | null>(null)
  const [news, setNews] = useState('')
  const { write, isBusy, error, setError } = useWrite({ otherwise: fieldsOrStatus })

  function send(work: () => Promise<void>) {
    const problem = dayProblem(day)
    if (problem) setError(problem)
    else void write(work)
  }
  function handleFile(file: File) {
    setChecked(null)
    setNews('')
    send(async () => setChecked({ file, preview: await previewOpeningDebts(file, day) }))
  }
  async function move(file: File) {
    const { suppliers, replaced } = await moveOpeningDebts(file, day)
    const before = replaced ? ` (замінено попереднє сальдо: ${replaced})` : ''
    setNews(`Перенесено борги ${suppliers} постачальників${before}. Дивіться «Постачальники й борги».`)
    setChecked(null)
  }

  return (
    <>
      <div className="book-period">
        <Field label="Дата сальдо">
          {({ id }) => <DateField id={id} max={kyivToday()} value={day} onChange={(next) => next && setDay(next)} />}
        </Field>
        <div>
          <FileButton accept=".xlsx,.csv,.xlsm,text/csv" disabled={isBusy} onFile={handleFile}>
            {isBusy && !checked ? 'Читаю файл…' : 'Обрати файл'}
          </FileButton>
        </div>
      </div>
      {checked && (
        <>
          <DebtsPreview {...checked.preview} />
          <Button kind="primary" isBusy={isBusy} busyLabel="Переношу…" onClick={() => send(() => move(checked.file))}>
            Перенести борги
          </Button>
        </>
      )}
      {news && <Note tone="positive">{news}</Note>}
      <ErrorNote error={error} />
    </>
  )
}

const DebtsPreview = ({ count, we_owe, prepaid, items }: SupplierOpeningPreview) => (
  <>
    <Note>
      У файлі {count} постачальників: ми винні {bookMoney(we_owe)}
      {Boolean(prepaid) && `, передоплата ${bookMoney(prepaid)}`}.
    </Note>
    <ScrollList label="Борги у файлі">
      {items.slice(0, MOST_SHOWN).map(({ name, debt }) => (
        <li key={name} className="stk-line">
          <LineText name={name} />
          <Toned tone={debt > 0 ? 'negative' : 'positive'}>
            {debt > 0 ? 'винні' : 'передоплата'} {debtMoney(debt)}
          </Toned>
        </li>
      ))}
    </ScrollList>
  </>
)
