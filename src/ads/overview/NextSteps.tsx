/*
 * Shows the setup checklist of the ads hub: a count of finished steps, a progress bar and a row
 * for each step it has texts for. The order and the done flags come from the overview record,
 * while titles, notes and target tabs come from a table in this module, joined by step key. The
 * first unfinished step is marked as next and gets the primary button. A click only passes the
 * step's tab to go.
 */
import { Check } from 'lucide-react'
import { SITE_HOST } from '@/core/ownPages'
import { Button } from '@/ui_kit/Button'
import { Figure } from '../hub/parts'
import type { AdsHubTab, TabProps } from '../hub/tabs'
import type { AdsHubOverviewRecord } from '../hubRecords'

interface Step {
  title: string
  button: string
  tab: AdsHubTab
  open: string
  /**
   * Builds the note of a finished step from the overview's figures. A step without it, such as
   * domain, keeps showing its open text even when done.
   */
  done?: (overview: AdsHubOverviewRecord) => string
}
const ADS_HUB_NEXT_STEPS: Record<string, Step> = {
  domain: {
    title: 'Підключити домен',
    button: 'Детальніше',
    tab: 'settings',
    open: `Скоро. Поки лендинги відкриваються як попередній перегляд на ${SITE_HOST}`,
  },
  pixel: {
    title: 'Піксель Meta',
    button: 'Вказати',
    tab: 'settings',
    open: 'Вкажіть ID пікселя з Events Manager — Meta бачитиме замовлення',
    done: ({ pixel_id }) => `ID ${pixel_id}`,
  },
  landing_published: {
    title: 'Опублікувати перший лендинг',
    button: 'Обрати товар',
    tab: 'products',
    open: 'Оберіть товар — зберемо сторінку з формою замовлення',
    done: ({ landings_published }) => `${landings_published} опубліковано`,
  },
  creatives: {
    title: 'Завантажити креативи',
    button: 'Додати',
    tab: 'creatives',
    open: 'Відео і фото товару — без них кампанію не зібрати',
    done: ({ creatives }) => `${creatives} ${creatives === 1 ? 'файл' : 'файлів'} з номерами`,
  },
  campaign: {
    title: 'Запустити кампанію',
    button: 'Відкрити',
    tab: 'campaigns',
    open: 'Зібрати кампанію і пакет для Ads Manager — 5 кроків',
    done: () => 'Запущено — вписуйте витрату раз на день у Кампаніях',
  },
}

export function NextSteps({ overview, go }: { overview: AdsHubOverviewRecord; go: TabProps['go'] }) {
  const steps = overview.next_steps
  const doneCount = steps.filter(({ done }) => done).length
  // Undefined once all steps are done, and then no row's key equals it, so nothing is highlighted.
  const next = steps.find(({ done }) => !done)?.key
  return (
    <section className="ah-stack">
      <div className="ah-spread">
        <h2 className="ah-title">Наступний крок</h2>
        <span className="ah-label">
          {doneCount} з {steps.length} готово
        </span>
      </div>
      <progress className="ah-progress" value={doneCount} max={steps.length || 1} aria-label="Наступний крок" />
      <ul className="ah-next-steps">
        {steps.map(({ key, done }, place) => {
          const step = ADS_HUB_NEXT_STEPS[key]
          // The server may send a key the table lacks, which the Record type does not reveal. Such
          // a step draws no row, but numbers come from the position in the full list: skipping the
          // second of three leaves 01 and 03.
          if (!step) return null
          return (
            <li key={key} data-next={key === next} data-done={done}>
              <span className="ah-mark" data-done={done}>
                {done ? <Check size={15} /> : String(place + 1).padStart(2, '0')}
              </span>
              <Figure note={(done && step.done?.(overview)) || step.open}>{step.title}</Figure>
              {!done && (
                <Button kind={key === next ? 'primary' : undefined} onClick={() => go(step.tab)}>
                  {step.button}
                </Button>
              )}
            </li>
          )
        })}
      </ul>
    </section>
  )
}
