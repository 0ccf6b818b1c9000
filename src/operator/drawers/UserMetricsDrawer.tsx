/*
 * Shows a user's business, activity and AI figures for a chosen number of days, with daily bars
 * and a table by month. The drawer component owns the period and makes the one read; a change of
 * period goes through `setDays` into `useUserMetrics`. Once a report is there, it is spread into
 * the section components together with `days`, and they only format it. They hold no state and
 * send no requests.
 */
import {
  Bot,
  Camera,
  ChartPie,
  FileText,
  Image,
  Lightbulb,
  type LucideIcon,
  MessageCircle,
  PenLine,
  Sparkles,
  TrendingUp,
} from 'lucide-react'
import { useState } from 'react'
import { entryOf } from '@/core/collections'
import { dotted } from '@/core/format'
import type { UserMetricsReport } from '../adminUser'
import type { DrawerProps } from '../consoleActions'
import { AdminLabel } from '../consoleParts'
import { fmtCount, fmtDateTime, fmtDaysAgo, fmtMinutes, fmtUah, fmtUsd, userDisplayName } from '../format'
import { aiCostTone, type Table } from '../labels'
import { MetricTile } from '../MetricTile'
import { Drawer } from './Drawer'
import { useUserMetrics } from './drawerData'
import { DailyBars, marginOf, PeriodLine, positiveUah } from './metricsParts'

/**
 * Keyed by the feature name in the report's breakdown. The color is optional, and a feature
 * missing here is still listed, under its raw name.
 */
const AI_FEATURE_LABELS: Table<[label: string, icon: LucideIcon, color?: string]> = {
  ai_listing_image: ['Зображення', Image, '#a855f7'],
  ai_listing_text: ['AI описи', FileText, '#6366f1'],
  market_summary: ['Аналіз категорій', ChartPie, '#f59e0b'],
  decision_insights: ['Decision insights', TrendingUp, '#16a34a'],
  card_prompt: ['Опис картки товару', PenLine, '#0ea5e9'],
  card_image: ['Фото картки товару', Camera, '#a855f7'],
  product_advice: ['Порада по товару', Lightbulb, '#16a34a'],
  data_chat: ['AI-асистент (питання по даних)', Bot, '#6366f1'],
  chat_suggest: ['Підказки відповіді в чаті підтримки клієнтів', MessageCircle, '#f59e0b'],
}

/**
 * Every section takes the whole report and picks its own part. The report does not carry its
 * period, so `days` travels beside it for the headings.
 */
type Props = UserMetricsReport & { days: number }

function Business({ business, days }: Props) {
  const { profit_uah, stock_value_uah, stock_value_retail_uah } = business
  // Comes from the same `business` figures as the tiles. It is shown with one decimal, so 12.34
  // reads "12.3%"; without a margin the tile says that no cost was entered.
  const margin = marginOf(business)
  // Profit has the positive ink only above 0 and is neutral otherwise, a loss included. The two
  // stock tiles use their notes in opposite ways: the cost tile explains a missing value, the
  // retail tile explains where a present value comes from.
  return (
    <section>
      <AdminLabel>Бізнес · {days} днів</AdminLabel>
      <div className="adm-metrics" data-columns="2">
        <MetricTile label="Виручка" value={fmtUah(business.revenue_uah)} />
        <MetricTile
          label="Прибуток"
          value={positiveUah(profit_uah)}
          ink={profit_uah > 0 ? 'positive' : 'neutral'}
          sub={margin ? `${margin.toFixed(1)}%` : 'собівартість не введена'}
        />
        <MetricTile label="SKU" value={fmtCount(business.products_count)} />
        <MetricTile label="Замовлень" value={fmtCount(business.orders_count)} />
        <MetricTile
          label="Склад · собівартість"
          value={positiveUah(stock_value_uah)}
          sub={stock_value_uah > 0 ? undefined : 'не введена'}
        />
        <MetricTile
          label="Склад · ціна продажу"
          value={positiveUah(stock_value_retail_uah)}
          sub={stock_value_retail_uah > 0 && 'за цінами на маркетплейсі'}
        />
        <MetricTile label="Комісія" value={fmtUah(business.commission_uah)} />
      </div>
    </section>
  )
}

/**
 * The line about logins depends on the first login alone. The first comes from `activity` and the
 * last from the `user` part of the report, so both parts are needed here.
 */
const Activity = ({ activity, user, days }: Props) => (
  <section>
    <AdminLabel>Активність · {days} днів</AdminLabel>
    <div className="adm-metrics">
      <MetricTile label="Сесій" value={activity.sessions_count} />
      <MetricTile label="Час на сайті" value={fmtMinutes(activity.total_time_minutes)} />
      <MetricTile label="Сер. сесія" value={fmtMinutes(activity.avg_session_minutes)} />
    </div>
    {activity.first_login_at && (
      <p className="adm-dim">
        Перший вхід: {fmtDaysAgo(activity.first_login_at)} · Останній: {fmtDaysAgo(user.last_login_at)}
      </p>
    )}
  </section>
)

/**
 * The breakdown rows are keyed by feature, so a feature may occur once. The questions are keyed by
 * time and text together, because they have no id and two could share either one. The questions
 * section vanishes when empty, while an empty breakdown leaves a sentence in its place.
 */
const AiUsage = ({ ai_usage: { total_cost_usd, total_count, breakdown, recent_questions }, days }: Props) => (
  <>
    <section className="adm-box adm-stack">
      <div className="adm-row adm-apart">
        <AdminLabel inline>AI · {days} днів</AdminLabel>
        <span className="adm-kpi" data-ink={aiCostTone(total_cost_usd)}>
          {fmtUsd(total_cost_usd)}
        </span>
      </div>
      {breakdown.map(({ feature, count, cost_usd }) => {
        // An unknown feature such as "new_tool" becomes the label itself, with the `Sparkles`
        // icon. Its color is then undefined, and the icon falls back to the color of the
        // surrounding text.
        const [label, Icon, color] = entryOf(AI_FEATURE_LABELS, feature) ?? [feature, Sparkles]
        return (
          <p key={feature} className="adm-row">
            <Icon size={14} color={color} aria-hidden />
            <span className="adm-grow">{label}</span>
            <span className="adm-dim">{fmtCount(count)} викликів</span>
            <b>{fmtUsd(cost_usd)}</b>
          </p>
        )
      })}
      {breakdown.length === 0 && <p>Нема AI-викликів за період</p>}
      <p className="adm-row adm-apart adm-dim">
        Всього викликів <b>{fmtCount(total_count)}</b>
      </p>
    </section>
    {recent_questions.length > 0 && (
      <section>
        <AdminLabel>Останні питання в AI-чаті</AdminLabel>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: else the keyboard could not scroll it */}
        <ul className="adm-list adm-questions" tabIndex={0}>
          {recent_questions.map(({ question, created_at }) => (
            <li key={created_at + question} className="adm-stack">
              {question} <span className="adm-dim">{fmtDateTime(created_at)}</span>
            </li>
          ))}
        </ul>
      </section>
    )}
  </>
)

/**
 * Ignores `days`: the months span all time, as the heading says. A month with 0 orders or no AI
 * cost shows a dash, so the real figures stand out.
 */
const Months = ({ monthly }: Props) => (
  <section>
    <AdminLabel>По місяцях · {monthly.length} міс (весь час)</AdminLabel>
    <table className="adm-table">
      <thead>
        <tr>
          <th>Місяць</th>
          <th className="adm-end">Виручка</th>
          <th className="adm-end">Замовл.</th>
          <th className="adm-end">AI $</th>
        </tr>
      </thead>
      <tbody>
        {monthly.map(({ month, revenue, orders, ai_cost_usd }) => (
          <tr key={month}>
            <td>{month}</td>
            <td className="adm-end">{positiveUah(revenue)}</td>
            <td className="adm-end">{orders || '—'}</td>
            <td className="adm-end">{ai_cost_usd > 0 ? <b>{fmtUsd(ai_cost_usd)}</b> : '—'}</td>
          </tr>
        ))}
      </tbody>
    </table>
  </section>
)

/**
 * Only mounted with a user id, and the period lives as long as the drawer does: a new mount starts
 * at 30 days again.
 */
export default function UserMetricsDrawer({ userId, onClose }: DrawerProps) {
  const [days, setDays] = useState(30)
  // Both arguments shape the request, so choosing another period asks for another report.
  const read = useUserMetrics(userId, days)
  const report = read.data
  const user = report?.user
  // Parts without a value arrive as undefined or an empty text. The email is added only when there
  // is a full name: a user with a name, no phone, id 7 and 2 shops gives the email, "#7" and "2
  // ФОП(ів)". Before the report arrives only the id is left.
  const subtitle = dotted(
    user?.full_name && user.email,
    user?.phone,
    `#${userId}`,
    report && `${report.shops_count} ФОП(ів)`,
  )
  // `PeriodLine` stands outside the `report` check, so the period can be changed even when no
  // report has loaded. It also receives the whole read, not just its data. The daily and monthly
  // sections are left out when their lists are empty, so neither a bare heading nor an empty table
  // appears.
  return (
    <Drawer
      caption="Метрики юзера"
      title={user ? userDisplayName(user) : '…'}
      subtitle={subtitle}
      isWide
      onClose={onClose}
    >
      <PeriodLine read={read} days={days} onChange={setDays} />
      {report && (
        <>
          <Business {...report} days={days} />
          <Activity {...report} days={days} />
          <AiUsage {...report} days={days} />
          {report.daily.length > 0 && (
            <section>
              <AdminLabel>По днях · виручка / AI</AdminLabel>
              <DailyBars daily={report.daily} />
            </section>
          )}
          {report.monthly.length > 0 && <Months {...report} days={days} />}
        </>
      )}
    </Drawer>
  )
}
