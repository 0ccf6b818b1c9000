/*
 * Shows a listing's competitors in full: price statistics, a suggested price, offer rows, and
 * controls to rescan, hide an offer or watch the listing. The competitor list is the central read:
 * useRescan gets its data and a callback to refresh it, and returns the busy state, elapsed
 * seconds and closing flash that drive the button, the progress bar and the status texts. History,
 * suggestion and watch state are separate reads, so the offers do not wait for them.
 */
import { Bell, BellRing } from 'lucide-react'
import { useWrite } from '@/core/api/useWrite'
import { atFirstClick } from '@/core/doublePress'
import { signed } from '@/core/figures'
import { decimalComma, formatUah } from '@/core/format'
import { formatUtcDateTime } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import { Panel } from '@/ui_kit/Panel'
import { MorphSpinner } from '@/ui_kit/spinners'
import { type CompetitorListRecord, QUICK_SCAN_SECONDS, scanNote, waitPercent } from '../competitor'
import { Figure } from '../pieces'
import { CompetitorRow } from './CompetitorRow'
import {
  type Listing,
  saveWatch,
  useCompetitorHistory,
  useCompetitors,
  useSuggestedPrice,
  useWatch,
} from './competitorData'
import { HiddenCompetitorsList, useHideCompetitor } from './hiding'
import { ScanStatusNote } from './ScanStatusNote'
import { useRescan } from './useRescan'

/**
 * Applied after the user's own offers are filtered out, so those take up none of the 12 places.
 */
const MOST_ROWS = 12

/** Who else sells a listing's goods. Give it the listing as its key. */
export function CompetitorsPanel(listing: Listing) {
  const isRozetka = listing.marketplace === 'rozetka'
  const read = useCompetitors(listing, 10)
  // An empty array stands in until the history arrives, so rows can appear before their price
  // lines. An offer finds its series by seller name, ignoring case; if several series share a
  // name, the first one is used.
  const series = useCompetitorHistory(listing).data?.series ?? []
  // The button stays disabled until the list has data. `seconds` can be null while isBusy is true:
  // the button then shows its busy label without a counter, and the progress bar stays away.
  const { refreshCompetitors, isBusy, seconds, flash, error } = useRescan(listing, read.data, () => read.mutate())
  const hiding = useHideCompetitor(listing)
  // A count of 0 is left out of the title, like a missing one. It comes from the statistics, so it
  // can exceed the number of rows, which is capped.
  const count = read.data?.stats?.competitors_count
  // The note about missing rivals is held back during a rescan, so it does not announce an outcome
  // while the search is still running.
  return (
    <Panel
      title={`${isRozetka ? 'Цей товар у інших продавців Розетки' : 'Конкуренти на Prom'}${count ? ` · ${count}` : ''}`}
      actions={
        <div className="prd-inline">
          <CompetitorWatchToggle {...listing} />
          <Button disabled={isBusy || !read.data} onClick={refreshCompetitors}>
            {isBusy && <MorphSpinner size={14} />}
            {isBusy ? `Шукаю…${seconds === null ? '' : ` ${seconds} с`}` : '↻ Оновити'}
          </Button>
        </div>
      }
    >
      {seconds !== null && <ScanWait seconds={seconds} />}
      {flash === 'done' && (
        <small role="status" data-ink="positive">
          Оновлено щойно
        </small>
      )}
      {flash === 'timeout' && (
        <small role="status" data-ink="warning">
          Prom не відповів за 4 хв — спробуй ще раз пізніше
        </small>
      )}
      <ErrorNote error={error && `Не вдалось перевірити конкурентів: ${error}`} />
      <Loaded read={read}>
        {(list) => (
          <>
            {list.stats && (
              <div className="prd-box prd-figures prd-stats">
                <Figure label="Мін">{formatUah(list.stats.min_price, { unit: 'грн' })}</Figure>
                <Figure label="Середня">{formatUah(list.stats.avg_price, { unit: 'грн' })}</Figure>
                <Figure label="Макс">{formatUah(list.stats.max_price, { unit: 'грн' })}</Figure>
              </div>
            )}
            <Suggestion {...listing} />
            <ScanStatusNote scan={list.scrape_status} />
            {!isBusy && <NoRivalsNote list={list} isRozetka={isRozetka} />}
            <ul className="prd-rows">
              {list.competitors
                .filter(({ is_self }) => !is_self)
                .slice(0, MOST_ROWS)
                .map((offer, place) => (
                  <CompetitorRow
                    key={offer.url ?? place}
                    offer={offer}
                    place={place + 1}
                    own={list.own_price}
                    history={series.find(({ seller }) => seller.toLowerCase() === offer.seller.toLowerCase())}
                    isRozetka={isRozetka}
                    onHide={hiding.hide}
                  />
                ))}
            </ul>
            <HiddenCompetitorsList listing={listing} error={hiding.error} />
          </>
        )}
      </Loaded>
    </Panel>
  )
}

function CompetitorWatchToggle(listing: Listing) {
  const watched = useWatch(listing).data?.watched
  const { write, isBusy } = useWrite({ notice: 'Не збережено' })
  // A click saves the opposite of `watched`, so there is no button until that state is known;
  // undefined would otherwise pass for "off" and the click would switch watching on.
  if (watched === undefined) return null
  const Icon = watched ? BellRing : Bell
  const title = watched
    ? 'Щоночі оновлюємо ціни конкурентів і пишемо в Telegram, якщо хтось знизив ціну. Натисни, щоб вимкнути'
    : 'Щоночі оновлювати ціни конкурентів цього товару і писати в Telegram, якщо хтось знизив ціну'
  return (
    <Button
      kind="ghost"
      data-ink={watched ? 'accent' : undefined}
      title={title}
      disabled={isBusy}
      onClick={atFirstClick(() => write(() => saveWatch(listing, !watched)))}
    >
      <Icon size={14} aria-hidden="true" />
      {watched ? 'Стежу' : 'Стежити'}
    </Button>
  )
}

/**
 * The text changes after second 15, the same point at which waitPercent changes its formula. At 6
 * seconds the bar stands at 6 / 15 * 30 + 5 = 17 percent, at 105 seconds at 30 + 90 / 180 * 65 =
 * 62.5, and it stops at 95, so a long wait does not look finished.
 */
const ScanWait = ({ seconds }: { seconds: number }) => (
  <>
    <div className="prd-bar prd-scan-bar">
      <i style={{ width: `${waitPercent(seconds)}%` }} />
    </div>
    <small>
      {seconds <= QUICK_SCAN_SECONDS
        ? `Шукаю продавців цього товару на Prom · зазвичай 3-5 секунд (${seconds} с)`
        : `Prom відповідає повільно — шукаю на сторінках сайту, це може зайняти до 3 хв (${seconds} с). Можна закрити картку — результат збережеться.`}
    </small>
  </>
)

function Suggestion(listing: Listing) {
  const { data } = useSuggestedPrice(listing)
  const change = data?.delta_vs_current_pct ?? 0
  // Draws nothing without data, without a suggested price, or for a change under 1 percent either
  // way: 0.9 is dropped, -1 is shown. Past this line the change cannot be 0, so two tones are
  // enough.
  if (!data?.suggested || Math.abs(change) < 1) return null
  const tone = change > 0 ? 'positive' : 'warning'
  // The margin is shown only when the cost is above 0 and the margin itself is not null. The floor
  // remark appears when the suggestion equals a floor above 0: with a floor of 120 it shows for a
  // suggested 120 but not for 125.
  return (
    <div className="prd-box" data-tint={tone}>
      <b data-ink={tone}>{change > 0 ? '↑ Можна підняти ціну' : '↓ Рекомендовано знизити'}</b>
      <p>
        {formatUah(data.current, { digits: 'exact' })} →{' '}
        <b className="prd-large">{formatUah(data.suggested, { digits: 'exact' })}</b>{' '}
        <span data-ink={tone}>{signed(change)}%</span>
      </p>
      <small>
        Мін. конкурент: {formatUah(data.min_competitor ?? 0)} · мінус {decimalComma(data.undercut_pct)}%
        {data.cost > 0 && ` · cost ${formatUah(data.cost)}`}
        {data.cost > 0 &&
          data.margin_at_suggested_pct !== null &&
          ` · маржа ${decimalComma(data.margin_at_suggested_pct)}%`}
        {data.floor > 0 &&
          data.floor === data.suggested &&
          ` · ⚠ зафіксовано на floor (min маржа ${decimalComma(data.margin_floor_pct)}%)`}
      </small>
    </div>
  )
}

/**
 * Tells apart two kinds of "no rivals": a list with no offers at all, and one that holds only the
 * user's own cards.
 */
function NoRivalsNote({
  list: { competitors, scraped_at, scrape_status },
  isRozetka,
}: {
  list: CompetitorListRecord
  isRozetka: boolean
}) {
  // If scanNote has an explanation for the empty list, this gives false and leaves the explaining
  // to ScanStatusNote; otherwise it invites the user to refresh.
  if (competitors.length === 0)
    return (
      !scanNote(scrape_status) && (
        <small>
          Натисни <b>«↻ Оновити»</b>
          {isRozetka
            ? ' — за кілька секунд покажемо, хто ще продає цей самий товар на Розетці і за скільки.'
            : ' і зачекай 1-2 хв — Prom сканується на запит.'}
        </small>
      )
    )
  // The list is not empty from here on. The text below states a search result and its time, so it
  // needs a successful scan on record and a last status other than zero. A single offer from
  // someone else is enough to stay silent: two own cards bring the text up, two own and one
  // foreign do not.
  if (!scraped_at || scrape_status?.status === 'zero' || competitors.some(({ is_self }) => !is_self)) return null
  return (
    <p>
      Інших продавців цього товару на {isRozetka ? 'Розетці' : 'Prom'} не знайшли — у пошуку лише ваші картки.
      Перевірено {formatUtcDateTime(scraped_at)}.
      <small> Увімкніть «Стежити» — щойно хтось почне продавати цей товар, прийде сповіщення в Telegram.</small>
    </p>
  )
}
