/*
 * Guides the user through launching a saved campaign by hand in Ads Manager: a ZIP to download,
 * then six steps with the exact values and buttons that copy them. What must match the saved
 * campaign, such as names, budgets and links, comes from the campaign record, while the ticks and
 * the ad texts come from the wizard's state. Two local helpers build the repeated parts:
 * copyButton makes a button with a toast, and step makes a list item with a tick.
 */
import { Check, Copy, Download } from 'lucide-react'
import type { ReactNode } from 'react'
import { toggled } from '@/core/collections'
import { Button } from '@/ui_kit/Button'
import { Note } from '../AdsControls'
import { adsFormatMoney, creativesCount } from '../adsFormat'
import { copyToClipboard } from '../adsRequests'
import { AD_TEXT_KINDS, type AdCampaignRecord, filledTexts } from '../campaign'
import { downloadPackage } from '../campaignData'
import { Figure } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import type { Wizard } from './useCampaignWizard'

export function LaunchStep({
  wizard,
  campaign,
  toast,
  go,
}: { wizard: Wizard; campaign: AdCampaignRecord } & Pick<TabProps, 'toast' | 'go'>) {
  const { name, pixel_id, currency } = campaign
  // done holds the indexes of the ticked steps, counted from zero. It lives in the wizard's state,
  // so the ticks outlast this component when the user goes back a step.
  const { done, texts } = wizard.state
  // This isBusy covers the ZIP download alone and is separate from the wizard's own.
  const { run, isBusy } = useToastedWrite(toast)
  // Mapping to an empty array drops an item without a creative, so the steps below can rely on a
  // number for each set. The same number names the ad group, the file in the ZIP and the link,
  // which is how the user pairs them up.
  const sets = campaign.items.flatMap((item) =>
    item.creative ? { ...item, number: `№${item.creative.code_str}` } : [],
  )
  const numbers = sets.map(({ number }) => number)
  // The instruction gives one sum for all the groups, so it is read from the first set and holds
  // as long as the sets have equal budgets. The total is really added up: three sets of 5 read 3 ×
  // 5 = 15.
  const budget = adsFormatMoney(sets[0]?.daily_budget, currency)
  const total = adsFormatMoney(
    sets.reduce((sum, set) => sum + set.daily_budget, 0),
    currency,
  )
  // Unpacked by position, so AD_TEXT_KINDS must list the main texts first, then headlines, then
  // descriptions. Only filled texts are kept, so the counts named in the fifth step match what the
  // buttons copy.
  const [primary = [], headlines = [], descriptions = []] = AD_TEXT_KINDS.map((kind) => filledTexts(texts[kind]))

  // The toast waits for the result of the copy, and a failure asks the user to select and copy by
  // hand. Lists arrive here already joined: main texts with a blank line between them, the others
  // one to a line.
  const copyButton = (label: string, text: string, doneText = 'Скопійовано') => (
    <Button
      icon={Copy}
      onClick={async () =>
        toast((await copyToClipboard(text)) ? doneText : 'Не вдалося скопіювати — виділіть і скопіюйте вручну')
      }
    >
      {label}
    </Button>
  )
  // The index is both the label and the key stored in done: index 0 shows as 01. Moving a step to
  // another index would therefore move existing ticks to a different instruction. The zero is
  // simply put in front, which suits numbers up to 09.
  const step = (index: number, text: ReactNode, tools?: ReactNode) => (
    <li data-done={done.includes(index)}>
      <button
        type="button"
        className="ah-mark"
        data-done={done.includes(index)}
        aria-pressed={done.includes(index)}
        aria-label={`Відмітити крок ${index + 1}`}
        onClick={() => wizard.update({ done: toggled(done, index) })}
      >
        {done.includes(index) ? <Check size={15} /> : `0${index + 1}`}
      </button>
      <div className="ah-stack">
        <p>{text}</p>
        {tools && <div className="ah-row">{tools}</div>}
      </div>
    </li>
  )

  // Without a pixel the third step names a general placeholder and offers the way to the settings
  // instead of a copy button. In the fourth step each link has its own button, since a link
  // belongs to one creative and orders are told apart by it. The button for descriptions is left
  // out when there are none to copy.
  return (
    <>
      {campaign.project?.landing_preview && (
        <Note label="[ ДОМЕН ]" tone="warn">
          Власний домен ще не підключено — лендинг відкривається з банером «Попередній перегляд», і Meta може відхилити
          рекламу. Для справжнього запуску підключіть домен у Налаштуваннях.
        </Note>
      )}
      <div className="ah-spread ah-large ah-package">
        <Figure note={`${creativesCount(campaign.items.length)} (назва файлу = номер) · texts.txt · instruction.txt`}>
          {campaign.slug}-campaign.zip
        </Figure>
        <Button
          size="lg"
          kind="primary"
          icon={Download}
          isBusy={isBusy}
          onClick={() => run(() => downloadPackage(campaign))}
        >
          Завантажити ZIP
        </Button>
      </div>
      <ul className="ah-launch">
        {step(
          0,
          <>
            Ads Manager → <b>Створити</b> → мета <b>Продажі</b> → <b>Ручне налаштування</b>. Назва кампанії:{' '}
            {copyButton(name, name)} Бюджет на рівні кампанії (Advantage) <b>не вмикайте</b> — він буде в кожній групі
            окремо.
          </>,
        )}
        {step(
          1,
          <>
            Для <b>кожного креативу — окрема група оголошень</b>. Назва групи = номер креативу:{' '}
            <b>{numbers.join(', ')}</b>. Бюджет кожної групи — <b>{budget} на день</b> (разом {sets.length} × {budget} ={' '}
            {total} на день).
          </>,
          copyButton('Номери груп', numbers.join('\n')),
        )}
        {step(
          2,
          <>
            У кожній групі: місце конверсії <b>Вебсайт</b>, піксель <b>{pixel_id || 'ваш піксель з Events Manager'}</b>,
            подія <b>Покупка (Purchase)</b>. Аудиторія — <b>Україна, 22–55</b>, без інтересів (Advantage+). Розміщення —
            автоматичні.
          </>,
          pixel_id ? (
            copyButton('ID пікселя', pixel_id)
          ) : (
            <Button onClick={() => go('settings')}>Вказати піксель</Button>
          ),
        )}
        {step(
          3,
          <>
            В кожній групі одне оголошення: завантажте файл з ZIP з тим самим номером. У полі <b>Вебсайт</b> вставте
            посилання <b>саме цього креативу</b> — номер у кінці посилання каже CRM, звідки замовлення.
          </>,
          sets.map(({ id, number, url }) => (
            <div key={id} className="ah-link">
              <b>{number}</b>
              <span className="ah-label">{url}</span>
              {copyButton('Копіювати', url, `Посилання ${number} скопійовано`)}
            </div>
          )),
        )}
        {step(
          4,
          `Вставте ${primary.length} основних текстів, ${headlines.length} заголовків і ${descriptions.length} описи — Meta сама підбере, яке поєднання працює краще.`,
          <>
            {copyButton('Основні тексти', primary.join('\n\n'))}
            {copyButton('Заголовки', headlines.join('\n'))}
            {descriptions.length > 0 && copyButton('Описи', descriptions.join('\n'))}
          </>,
        )}
        {step(
          5,
          <>
            Натисніть <b>Опублікувати</b>, а тут — <b>«Я запустив»</b>. Далі раз на день вписуйте витрату кожної групи з
            Ads Manager (стовпчик «Витрачена сума») — замовлення, викуп і прибуток ми порахуємо самі.
          </>,
        )}
      </ul>
    </>
  )
}
