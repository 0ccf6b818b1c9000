/*
 * Walks the seller through a change made by hand in Ads Manager, then records the same change
 * here. guideOf turns the mode and a starting budget into the steps, the button, the change to
 * send and the message for afterwards. AdSetGuide holds that budget still while it is open, sends
 * the change on confirmation and closes itself once the write has succeeded.
 */
import { useState } from 'react'
import { Button } from '@/ui_kit/Button'
import { adsFormatMoney } from '../adsFormat'
import { type AdCampaignItemRecord, type AdCampaignRecord, raisedBudget } from '../campaign'
import { changeAdSet } from '../campaignData'
import { creativeNumber } from '../creative'
import type { Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'

interface Props {
  mode: 'up' | 'pause' | 'scale'
  campaign: AdCampaignRecord
  item: AdCampaignItemRecord
  toast: Toast
  onClose: () => void
}

/**
 * Takes the budget as its own argument because item.daily_budget may move with a poll while the
 * guide is open.
 */
function guideOf({ mode, campaign: { name, currency }, item }: Props, budget: number) {
  const number = creativeNumber(item.creative)
  // Worked out once, so the steps, the message and the saved change name the same sum. Rounded to
  // hundredths: 10.33 becomes 12.40.
  const daily_budget = raisedBudget(budget)
  const raised = adsFormatMoney(daily_budget, currency)
  const way = (
    <>
      Ads Manager → кампанія <b>{name}</b> → вкладка <b>Групи оголошень</b>
    </>
  )
  // Changes the budget alone; slot and status stay as they were.
  if (mode === 'up')
    return {
      label: '[ ЯК ЗБІЛЬШИТИ БЮДЖЕТ ]',
      button: 'Готово, збільшив',
      change: { daily_budget },
      doneText: `${number}: бюджет ${raised} на день`,
      steps: (
        <ol>
          <li>{way}.</li>
          <li>
            У групі <b>{number}</b> змініть бюджет:{' '}
            <b>
              {adsFormatMoney(budget, currency)} → {raised}
            </b>{' '}
            на день (+20%).
          </li>
          <li>
            Не більше +20% за раз і не частіше ніж раз на 2–3 дні — інакше Meta почне навчання заново і замовлення
            подорожчають.
          </li>
        </ol>
      ),
    }
  // Leaves the budget untouched, so the ad set still has it when it is switched on again.
  if (mode === 'pause')
    return {
      label: '[ ЯК ПОСТАВИТИ НА ПАУЗУ ]',
      button: 'Готово, вимкнув',
      change: { status: 'paused' } as const,
      doneText: `${number}: на паузі`,
      steps: (
        <ol>
          <li>{way}.</li>
          <li>
            Вимкніть перемикач зліва від групи <b>{number}</b>. Гроші перестануть витрачатись одразу.
          </li>
          <li>Натисніть «Готово» — ми позначимо креатив як «Пауза».</li>
        </ol>
      ),
    }
  // What remains is the scale mode. Slot and budget go in one write, and it is the same ad set
  // here that moves, although Ads Manager gets a copy of the group.
  return {
    label: '[ ЯК ПЕРЕВЕСТИ В МАСШТАБ ]',
    button: 'Готово, перевів',
    change: { slot: 'scale', daily_budget } as const,
    doneText: `${number}: у Масштабі`,
    steps: (
      <ol>
        <li>
          {way} → поставте галочку біля групи <b>{number}</b> → <b>Дублювати</b>.
        </li>
        <li>
          У копії назвіть групу <b>{number} Масштаб</b> і поставте бюджет <b>{raised}</b> на день. Оголошення і
          посилання не міняйте — номер креативу той самий.
        </li>
        <li>
          Стару групу <b>{number}</b> вимкніть, щоб вони не змагались між собою. Далі додавайте по +20% раз на 2–3 дні,
          поки ціна замовлення нижча за ціль.
        </li>
      </ol>
    ),
  }
}

/** What to do in Ads Manager, and the button that mirrors it here. */
export function AdSetGuide(props: Props) {
  const { mode, item, toast, onClose } = props
  // What was typed into Ads Manager by this guide must not be raised once more by a poll.
  const [budget] = useState(item.daily_budget)
  // Runs on each render, yet always from the budget held above: 20 leads to 24 and stays there,
  // where a polled 24 would have led to 28.80.
  const { label, steps, button, change, doneText } = guideOf(props, budget)
  const { run, isBusy } = useToastedWrite(toast)
  const confirmDone = () =>
    run(async () => {
      // A rejected write never reaches onClose, so the guide stays open and can be confirmed
      // again.
      await changeAdSet(item.id, change)
      // Here, since a group that is scaled leaves this table, and the guide with it.
      onClose()
    }, doneText)
  return (
    <div className="ah-note ah-guide" data-tone={mode === 'pause' ? 'bad' : undefined}>
      <span className="ah-label">{label}</span>
      {steps}
      <div className="ah-row">
        <Button size="lg" kind={mode === 'pause' ? 'danger' : 'primary'} isBusy={isBusy} onClick={confirmDone}>
          {button}
        </Button>
        <Button size="lg" onClick={onClose}>
          Скасувати
        </Button>
      </div>
    </div>
  )
}
