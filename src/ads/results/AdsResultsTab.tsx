/*
 * Shows ad results per creative for a chosen period, with a totals row at the end. The period is
 * the only local state: changing it changes the read, and the refresh button repeats the same
 * read. Everything below the controls follows from the report, so an empty report leads to a panel
 * pointing to the campaigns tab, and a filled one to the table. The figures arrive ready; the
 * columns only format them and pick tones.
 */
import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { clockOf } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { adsFormatNumber, adsFormatUah, adsFormatUsd, adsParseTime, creativesCount } from '../adsFormat'
import { type AdResultFigures, type AdResultRow, costPerOrderTone, profitTone, VERDICT_TONES } from '../campaign'
import { CreativeName } from '../creatives/CreativeMedia'
import { type Column, HubTable } from '../hub/HubTable'
import { Figure, Panel, PeriodSwitch, ReadState } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import { useAdResults } from '../hubData'

/** The row of totals is the one without a creative. */
type Row = AdResultFigures & Partial<AdResultRow>

/**
 * The same columns draw both creatives and totals. Fields that belong to a creative are optional
 * in Row, so a cell has to cope without them.
 */
const COLUMNS: Column<Row>[] = [
  {
    label: 'Креатив',
    kind: 'name',
    // The lack of a creative is what marks the totals row, here and in the table's keyOf and
    // stateOf.
    cell: ({ creative, product, campaign }) =>
      creative ? <CreativeName creative={creative} note={dotted(product?.name, campaign?.name)} /> : <b>Разом</b>,
  },
  {
    label: 'Витрата, $',
    // Spend is shown in dollars, with the hryvnia amount as a note below.
    cell: (row) => <Figure note={adsFormatUah(row.spend_uah)}>{adsFormatUsd(row.spend_usd)}</Figure>,
  },
  { label: 'Замовл.', cell: ({ orders }) => <Figure>{orders}</Figure> },
  {
    label: 'Скас. / відмова',
    caption: 'Скас. / відм.',
    title: 'Скасовані в CRM / відмова або повернення на пошті',
    cell: ({ canceled, refused }) => (
      <Figure ink="dim">
        {canceled} / {refused}
      </Figure>
    ),
  },
  {
    label: 'Викуплено',
    // Parcels on their way are noted only for a single creative and only when there are some; the
    // totals row shows just the delivered count.
    cell: ({ creative, delivered, in_transit }) => (
      <Figure note={creative && in_transit > 0 && `в дорозі ${in_transit}`}>{delivered}</Figure>
    ),
  },
  { label: 'Виручка', cell: ({ revenue_uah }) => <Figure>{adsFormatUah(revenue_uah)}</Figure> },
  {
    label: 'Прибуток',
    cell: ({ profit_uah }) => <Figure ink={profitTone(profit_uah)}>{adsFormatUah(profit_uah)}</Figure>,
  },
  {
    label: 'Ціна замовл.',
    title: 'Витрата ÷ замовлення',
    // The tone compares the cost per order with the target. The note with the target is left out
    // when it is missing or 0.
    cell: ({ cpo_usd, target_usd }) => (
      <Figure
        ink={costPerOrderTone(cpo_usd, target_usd)}
        note={target_usd ? `ціль ≤ ${adsFormatUsd(target_usd)}` : null}
      >
        {adsFormatUsd(cpo_usd)}
      </Figure>
    ),
  },
  {
    label: 'ROAS',
    title: 'Виручка викуплених ÷ витрата',
    // A null ROAS is shown as a dash, which keeps it apart from a real 0; otherwise one decimal is
    // asked for.
    cell: ({ roas }) => <Figure>{roas === null ? '—' : adsFormatNumber(roas, 1)}</Figure>,
  },
  {
    label: 'Висновок',
    kind: 'wide',
    // The totals row may have no verdict, and its cell then stays empty.
    cell: ({ verdict }) =>
      verdict && (
        <Figure ink={VERDICT_TONES[verdict.key]} note={verdict.hint}>
          {verdict.label}
        </Figure>
      ),
  },
]

const NO_RESULTS =
  'Результати зʼявляться, коли ви запустите кампанію і впишете першу витрату. Замовлення з лендинга CRM привʼяже до креативу сама — за номером у посиланні.'

export default function AdsResultsTab({ go }: TabProps) {
  // Starts with the longer of the two periods the switch offers, 7 and 30 days.
  const [days, setDays] = useState(30)
  const read = useAdResults(days)
  // Undefined until a read has succeeded, which is why the parts below test it first: neither the
  // empty panel nor the table appears before there is an answer. If updated_at cannot be parsed to
  // a time, the label shows the current clock. Totals are optional and are appended after the
  // items, so the empty check looks at items alone.
  const report = read.data
  return (
    <>
      <div className="ah-spread">
        <PeriodSwitch periods={[7, 30]} value={days} onChange={setDays} />
        <Button size="lg" icon={RefreshCw} isBusy={read.isValidating} onClick={() => read.mutate()}>
          Оновити замовлення
        </Button>
      </div>
      {report && (
        <p className="ah-label">
          {creativesCount(report.items.length)} · за {days} днів · ₴ за сьогоднішнім курсом НБУ{' '}
          {adsFormatNumber(report.usd_rate, 2)} ₴/$ · оновлено {clockOf(adsParseTime(report.updated_at) ?? new Date())}
        </p>
      )}
      <ReadState read={read} />
      {report?.items.length === 0 && (
        <Panel label="[ ПОКИ ПОРОЖНЬО ]" title="Ще немає результатів" hint={NO_RESULTS}>
          <div>
            <Button size="lg" kind="primary" onClick={() => go('campaigns')}>
              Відкрити кампанії
            </Button>
          </div>
        </Panel>
      )}
      {report && report.items.length > 0 && (
        <HubTable<Row>
          columns={COLUMNS}
          rows={report.totals ? [...report.items, report.totals] : report.items}
          keyOf={({ creative }) => creative?.id ?? 'total'}
          stateOf={({ creative }) => (creative ? undefined : 'total')}
        />
      )}
      <p className="ah-hint">
        Замовлення беруться з CRM за міткою креативу в посиланні (utm_content = номер), без скасованих. Виручка — лише
        викуплені посилки. Прибуток = виручка − собівартість (FIFO) − доставка − повернення відмов − реклама. Витрату
        вписуєте ви у вкладці «Кампанії», поки немає підключення до Meta.
      </p>
    </>
  )
}
