/*
 * Shows one campaign as two groups, ad sets under test and those already scaled, each with its own
 * totals and table. CampaignCard splits the items by slot and offers the buttons that pause,
 * resume or archive the campaign. GroupHeader adds up whichever group it is given, and
 * nearestWinners fills the empty scale group with a hint on who may move there. Status changes are
 * only recorded here; the seller repeats them in Ads Manager.
 */
import { Archive, Pause, Play } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '@/ui_kit/Button'
import { Note, Pill } from '../AdsControls'
import { adsFormatMoney } from '../adsFormat'
import {
  type AdCampaignItemRecord,
  type AdCampaignRecord,
  type CampaignStatus,
  costPerOrderTone,
  WINNER_ORDERS,
} from '../campaign'
import { setCampaignStatus } from '../campaignData'
import { creativeNumber } from '../creative'
import { Figure } from '../hub/parts'
import { useToastedWrite } from '../hub/useHubToast'
import { CampaignItemsTable, type CampaignProps } from './CampaignItemsTable'

/**
 * The items are those of one group, while the campaign supplies what both groups share: currency,
 * project and target.
 */
interface GroupProps {
  campaign: AdCampaignRecord
  items: AdCampaignItemRecord[]
  name: string
  tag: ReactNode
}
function GroupHeader({ campaign, items, name, tag }: GroupProps) {
  const money = (sum: number | null) => adsFormatMoney(sum, campaign.currency)
  // An empty group adds up to 0.
  const sum = (figure: (item: AdCampaignItemRecord) => number) => items.reduce((all, item) => all + figure(item), 0)
  const [spend, orders] = [sum((item) => item.spend), sum((item) => item.orders)]
  // Total spend over total orders, not an average of the ad sets' own costs: 100 for 1 order and
  // 300 for 4 give 80, not 87.50. Without orders it is null, which shows as a dash in a dim ink
  // rather than dividing by zero.
  const cost = orders > 0 ? spend / orders : null
  // One target serves both groups. When it is missing or 0, a dash is shown and a known cost gets
  // no colour.
  const target = campaign.totals?.target
  return (
    <header className="ah-spread">
      <div>
        <div className="ah-row">
          <h3 className="ah-title">
            {campaign.name} <span data-ink="dim">· {name}</span>
          </h3>
          {tag}
        </div>
        <span className="ah-label">{campaign.project?.name}</span>
      </div>
      <div className="ah-large ah-group-figures">
        <Figure label="Бюджет / день">
          {money(sum((item) => (item.status === 'active' ? item.daily_budget : 0)))}
        </Figure>
        <Figure label="Витрата">{money(spend)}</Figure>
        <Figure label="Замовлення">{orders}</Figure>
        <Figure label="Ціна замовлення" ink={costPerOrderTone(cost, target)}>
          {money(cost)}
        </Figure>
        <Figure label="Ціль" title="Макс. ціна замовлення з калькулятора: дорожче — реклама в мінус">
          {target ? `≤ ${money(target)}` : '—'}
        </Figure>
      </div>
    </header>
  )
}

/**
 * Names the active ad sets with a good or winning verdict and how many orders each still lacks:
 * with 1 order of the 3 needed it says 2 more, and past 3 it stays at 0.
 */
function nearestWinners(tested: AdCampaignItemRecord[]) {
  const entries = tested
    .filter(({ status, verdict }) => status === 'active' && ['good', 'winner'].includes(verdict.key))
    .map(
      ({ creative, orders }) =>
        `${creativeNumber(creative)}${creative?.title ? ` «${creative.title}»` : ''}: ще ${Math.max(0, WINNER_ORDERS - orders)} замовл.`,
    )
  // If any verdict is unknown the result is false, which React renders as nothing.
  if (entries.length > 0) return `Найближчий — ${entries.join(', ')}`
  // Without a target nobody knows which one is cheaper.
  return tested.every(({ verdict }) => verdict.key !== 'unknown') && 'Поки жоден креатив не дешевший за ціль.'
}

export function CampaignCard(props: CampaignProps) {
  const { campaign, toast } = props
  // One write state for all the campaign's buttons: while one is being saved, the fieldset
  // disables the others too.
  const { run, isBusy } = useToastedWrite(toast)
  // Whatever is not in the scale slot counts as tested, so an ad set lands in exactly one of the
  // two lists.
  const tested = campaign.items.filter(({ slot }) => slot !== 'scale')
  const scaled = campaign.items.filter(({ slot }) => slot === 'scale')
  const mark = (status: CampaignStatus, doneText: string) => run(() => setCampaignStatus(campaign.id, status), doneText)
  // Declining the question ends here with nothing written.
  const archive = () =>
    confirm(`Перенести кампанію «${campaign.name}» в архів? Статистика збережеться.`) &&
    mark('archived', 'Кампанію перенесено в архів')

  // Both tables get the same panel and onPanel through the props, so opening a row in one group
  // closes the row open in the other. The pause button shows only on a live campaign and the
  // resume button only on a paused one, while archiving is offered in either state.
  return (
    <section className="ah-stack ah-campaign" aria-label={campaign.name}>
      <GroupHeader
        campaign={campaign}
        items={tested}
        name="Тест"
        tag={campaign.status === 'paused' && <Pill tone="lim">Пауза</Pill>}
      />
      <div className="ah-spread">
        <p className="ah-hint">
          <b>Стан</b> і <b>витрату за сьогодні</b> переносите з Ads Manager. <b>Замовлення</b>, викуп і прибуток Kordyx
          бере з CRM сам.
        </p>
        <fieldset className="ah-row" disabled={isBusy}>
          {campaign.status === 'live' && (
            <Button
              icon={Pause}
              onClick={() => mark('paused', 'Кампанію позначено «Пауза». Вимкніть її і в Ads Manager')}
            >
              Пауза кампанії
            </Button>
          )}
          {campaign.status === 'paused' && (
            <Button icon={Play} onClick={() => mark('live', 'Кампанію позначено «Активна»')}>
              Увімкнути
            </Button>
          )}
          <Button icon={Archive} title="Сховати зі списку" onClick={archive}>
            В архів
          </Button>
        </fieldset>
      </div>
      {tested.length > 0 ? <CampaignItemsTable {...props} items={tested} /> : <Note>Усі креативи вже в Масштабі.</Note>}
      <GroupHeader campaign={campaign} items={scaled} name="Масштаб" tag={<Pill tone="ok">Переможці</Pill>} />
      {scaled.length > 0 ? (
        <CampaignItemsTable {...props} items={scaled} />
      ) : (
        <Note>
          Сюди переходять креативи-переможці: 3+ замовлення дешевше цілі. Ми підкажемо, коли.
          <br />
          <small>{nearestWinners(tested)}</small>
        </Note>
      )}
    </section>
  )
}
