/*
 * Draws the advertising summary for a period: six figure cards, the next steps and a table of the
 * best landing pages. One request keyed by the number of days supplies all of it. cardsOf turns
 * the record into ready texts, so the component only lays them out and dims the cards that have no
 * value. Advertising spend affects several cards, and their small line changes with it.
 */
import type { CSSProperties } from 'react'
import { dotted } from '@/core/format'
import { adsFormatNumber, adsFormatSigned, adsFormatUah, adsFormatUsd } from '../adsFormat'
import { type Column, HubTable } from '../hub/HubTable'
import { ProductNameCell, ReadState } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import { useAdsOverview } from '../hubData'
import type { AdsHubOverviewRecord } from '../hubRecords'
import { NextSteps } from './NextSteps'
import './overview.css'

/**
 * Shared by the two cards that can't be worked out without spend: order cost and ROAS.
 */
const NEEDS_SPEND = 'потрібна витрата на рекламу'

const LANDING_COLUMNS: Column<AdsHubOverviewRecord['top_landings'][number]>[] = [
  {
    label: 'Лендинг',
    kind: 'name',
    cell: ({ image, name, sku, slug }) => <ProductNameCell img={image} title={name} sub={dotted(sku, `/lp/${slug}`)} />,
  },
  { label: 'Замовл.', cell: ({ orders }) => orders },
  { label: 'Викуплено', cell: ({ delivered }) => delivered },
  { label: 'Виручка', cell: ({ revenue }) => adsFormatUah(revenue) },
]

/** A card without a value is dimmed. */
function cardsOf(data: AdsHubOverviewRecord, days: number) {
  const { spend_usd, spend_manual, in_progress, delivered, buyout_pct, profit, cost_per_order_usd, roas } = data
  // Deliveries that have ended either way; those still on the road are left out. With 8 delivered
  // and 2 refused or returned, the card reads 8 of 10.
  const finished = delivered + data.refused_returned
  // Null means "no value" and is drawn as a dash. Spend treats 0 as missing, while buyout, profit,
  // order cost and ROAS test for null alone, so a real 0 is still shown. Profit is highlighted
  // only above zero. The titles serve as React keys and must stay distinct.
  return [
    {
      title: 'Витрата $',
      value: spend_usd ? adsFormatUsd(spend_usd) : null,
      line: spend_usd ? `за ${days} дн. · ${adsFormatUah(spend_manual)} за курсом НБУ` : 'впишете в Кампаніях',
    },
    {
      title: 'Замовлення',
      value: adsFormatNumber(data.orders),
      line: in_progress > 0 ? `з них ${in_progress} ще в дорозі` : `з лендингів за ${days} дн.`,
    },
    {
      title: 'Викуплено',
      value: buyout_pct === null ? null : `${adsFormatNumber(buyout_pct)}%`,
      line: finished > 0 ? `${delivered} з ${finished} завершених` : 'ще немає завершених доставок',
    },
    {
      title: 'Прибуток ₴',
      value: profit === null ? null : adsFormatSigned(profit),
      line: spend_manual ? 'після собівартості і реклами' : 'виручка викуплених − собівартість',
      isHighlighted: (profit ?? 0) > 0,
    },
    {
      title: 'Ціна замовл. $',
      value: cost_per_order_usd === null ? null : adsFormatUsd(cost_per_order_usd),
      line: spend_usd ? 'витрата ÷ замовлення' : NEEDS_SPEND,
    },
    {
      title: 'ROAS',
      value: roas === null ? null : adsFormatNumber(roas, 1),
      line: spend_usd ? 'виручка викуплених ÷ реклама' : NEEDS_SPEND,
    },
  ]
}

export function AdsHubOverview({ go, days }: TabProps) {
  const read = useAdsOverview(days)
  const { data } = read
  // Until there is data, the read state is the whole page. Afterwards it is still rendered above
  // the cards, so the state of a later read can show without removing the figures.
  if (!data) return <ReadState read={read} />
  // The length of each value goes to the stylesheet as --letters; a card without a value leaves it
  // undefined, and React then sets no property. The zero before the card number is fixed text,
  // which suits up to nine cards. The closing sentence about finances appears only when manual
  // spend was entered.
  return (
    <>
      <ReadState read={read} />
      <div className="ah-kpis">
        {cardsOf(data, days).map(({ title, value, line, isHighlighted }, place) => (
          <div key={title} data-highlighted={isHighlighted}>
            <span className="ah-label">
              [ 0{place + 1} ] {title}
            </span>
            <b data-ink={value ? undefined : 'dim'} style={{ '--letters': value?.length } as CSSProperties}>
              {value ?? '—'}
            </b>
            <small>{line}</small>
          </div>
        ))}
      </div>
      <div className="ah-overview">
        <NextSteps overview={data} go={go} />
        <section className="ah-stack">
          <div className="ah-spread">
            <h2 className="ah-title">Кращі лендинги</h2>
            <span className="ah-label">за {days} днів · за замовленнями</span>
          </div>
          <HubTable
            columns={LANDING_COLUMNS}
            rows={data.top_landings}
            keyOf={({ landing_id }) => landing_id}
            empty="Ще немає замовлень з лендингів. Опублікуйте лендинг і поставте посилання в рекламу."
          />
        </section>
      </div>
      <p className="ah-hint">
        Рахуємо замовлення з ваших лендингів (з міткою реклами), без скасованих. Прибуток — виручка лише викуплених
        мінус собівартість (FIFO) і витрата на рекламу, яку ви вписали в «Кампаніях». Доставку й повернення по креативах
        видно в «Результатах».
        {data.spend_manual
          ? ` Чистий прибуток у «Фінансах» не враховує ці ${adsFormatUah(data.spend_manual)} реклами, доки ви не додасте їх там як витрату.`
          : ''}
      </p>
    </>
  )
}
