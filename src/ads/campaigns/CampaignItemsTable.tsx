/*
 * Lists ad sets in a table where the seller marks their state, enters today's spend and follows
 * the verdict's advice. Which row is unfolded is not kept here: the owner passes panel and
 * onPanel, the buttons made by opener switch it, and detailOf decides whether a row shows its
 * figures or a guide. Writes go through changeAdSet, with a toast naming the creative.
 */
import type { Dispatch, ReactNode, SetStateAction } from 'react'
import { atFirstClick } from '@/core/doublePress'
import { Button } from '@/ui_kit/Button'
import { adsDaysAgo, adsFormatMoney } from '../adsFormat'
import { type AdCampaignRecord, costPerOrderTone, type AdCampaignItemRecord as Item, VERDICT_TONES } from '../campaign'
import { changeAdSet } from '../campaignData'
import { creativeNumber } from '../creative'
import { CreativeName } from '../creatives/CreativeMedia'
import { type Column, HubTable } from '../hub/HubTable'
import { Figure } from '../hub/parts'
import type { Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import { AdSetDetail } from './AdSetDetail'
import { AdSetGuide } from './AdSetGuide'
import { DailySpendInput } from './DailySpendInput'

/**
 * The id is the ad set's. Mode picks what unfolds: detail gives the figures, the other three give
 * the guide for that action.
 */
export interface OpenPanel {
  id: number
  mode: 'detail' | 'up' | 'pause' | 'scale'
}
export interface CampaignProps {
  campaign: AdCampaignRecord
  /** The one open panel of the whole tab. */
  panel: OpenPanel | null
  /**
   * A state setter rather than a plain callback, since closing a guide needs to see the panel that
   * is open at that moment.
   */
  onPanel: Dispatch<SetStateAction<OpenPanel | null>>
  toast: Toast
}

/**
 * Keyed by the action a verdict may carry, which is also the mode of the guide it opens.
 */
const ACTIONS = { up: 'Збільшити бюджет', pause: 'Поставити на паузу', scale: 'Перевести в масштаб' }
/**
 * Keyed by the present status: face tells the state now, next is what a click saves, and action
 * names that click.
 */
const STATES = {
  active: {
    face: '● Активна',
    next: 'paused',
    action: 'На паузу',
    title: 'Натисніть, якщо вимкнули групу в Ads Manager',
    doneText: 'позначено «Пауза». Вимкніть і в Ads Manager',
  },
  paused: {
    face: 'Пауза',
    next: 'active',
    action: 'Увімкнути',
    title: 'Натисніть, якщо увімкнули групу в Ads Manager',
    doneText: 'позначено «Активна». Увімкніть і в Ads Manager',
  },
} as const

/**
 * Only records the state. The toast reminds the seller to flip the same switch in Ads Manager.
 */
function StateButton({ item, toast }: { item: Item; toast: Toast }) {
  const { run, isBusy } = useToastedWrite(toast)
  const { face, next, action, title, doneText } = STATES[item.status]
  return (
    <Button
      className="ah-state"
      title={title}
      disabled={isBusy}
      onClick={atFirstClick(() =>
        run(() => changeAdSet(item.id, { status: next }), `${creativeNumber(item.creative)}: ${doneText}`),
      )}
    >
      <span data-ink={item.status === 'active' ? 'good' : undefined}>{face}</span>
      <span aria-hidden="true">{action}</span>
    </Button>
  )
}

const large = (figure: ReactNode) => <div className="ah-large">{figure}</div>

export function CampaignItemsTable({ campaign, items, panel, onPanel, toast }: CampaignProps & { items: Item[] }) {
  const { currency } = campaign
  const money = (sum: number | null | undefined) => adsFormatMoney(sum, currency)
  // Both must match: a row open with its details does not count as open for its guide.
  const isOpen = ({ id }: Item, mode: OpenPanel['mode']) => panel?.id === id && panel.mode === mode
  // Props for a button that unfolds a row. A second click on the same button closes it; a click
  // for another mode or row replaces the open panel, so there is never more than one.
  const opener = (item: Item, mode: OpenPanel['mode']) => ({
    'aria-expanded': isOpen(item, mode),
    onClick: () => onPanel(isOpen(item, mode) ? null : { id: item.id, mode }),
  })

  // An empty first_spend means no money has gone out yet, so no day is worded.
  function creativeCell(item: Item) {
    const since = item.first_spend ? `перша витрата ${adsDaysAgo(item.first_spend)}` : 'ще без витрат'
    const note = (
      <>
        {item.creative?.kind === 'video' ? 'відео' : 'фото'} · {since}
        <br />
        <Button kind="ghost" {...opener(item, 'detail')}>
          {isOpen(item, 'detail') ? 'Згорнути' : 'Детальніше'}
        </Button>
      </>
    )
    return <CreativeName creative={item.creative} note={note} />
  }

  // The advice button is left out for a paused ad set and for an action without a label. A verdict
  // key that has no tone is shown uncoloured.
  function verdictCell(item: Item) {
    const { key, label, hint, action } = item.verdict
    return (
      <div className="ah-spread">
        <Figure ink={VERDICT_TONES[key]} note={hint}>
          {label}
        </Figure>
        {action && ACTIONS[action] && item.status !== 'paused' && (
          <Button kind={action === 'pause' ? 'danger' : undefined} {...opener(item, action)}>
            {ACTIONS[action]}
          </Button>
        )}
      </div>
    )
  }

  function detailOf(item: Item) {
    if (panel?.id !== item.id) return null
    if (panel.mode === 'detail') return <AdSetDetail item={item} currency={currency} />
    // Closes only the panel this guide was opened for. If the seller opens another row while the
    // write is under way, the state holds a different object by the time it ends, and that row
    // stays open.
    const close = () => onPanel((open) => (open === panel ? null : open))
    // Keyed by mode, so going from one guide to another on the same row mounts a new one, which
    // takes the budget afresh.
    return <AdSetGuide key={panel.mode} mode={panel.mode} {...{ campaign, item, toast }} onClose={close} />
  }

  const columns: Column<Item>[] = [
    { label: 'Креатив', kind: 'name', cell: creativeCell },
    {
      label: 'Стан',
      title: 'Позначайте так само, як в Ads Manager',
      cell: (item) => (
        <Figure note={`${money(item.daily_budget)} / день`}>
          <StateButton item={item} toast={toast} />
        </Figure>
      ),
    },
    {
      label: 'Витрата сьогодні',
      // The input is for today's spend alone; the note below it gives the total so far.
      cell: (item) => (
        <Figure note={`всього ${money(item.spend)}`}>
          <DailySpendInput {...{ item, currency, toast }} />
        </Figure>
      ),
    },
    {
      label: 'Замовлення',
      cell: ({ orders, delivered }) => large(<Figure note={`викуплено ${delivered}`}>{orders}</Figure>),
    },
    {
      label: 'Ціна замовлення',
      title: 'Витрата ÷ замовлення. Зелена — дешевше цілі, червона — більш ніж удвічі дорожче',
      // Against a target of 50, a cost of 50 is green, 100 has no colour and 101 is red. A target
      // of 0 is passed on as null, so the note shows a dash instead of a zero limit.
      cell: ({ cpo, target }) =>
        large(
          <Figure ink={costPerOrderTone(cpo, target)} note={`ціль ≤ ${money(target || null)}`}>
            {money(cpo)}
          </Figure>,
        ),
    },
    { label: 'Висновок', kind: 'wide', cell: verdictCell },
  ]
  // Rows are keyed by ad set id, so a poll that reorders or updates them keeps each row's own
  // state.
  return (
    <HubTable
      columns={columns}
      rows={items}
      keyOf={({ id }) => id}
      stateOf={({ status }) => (status === 'paused' ? 'dimmed' : undefined)}
      detailOf={detailOf}
    />
  )
}
