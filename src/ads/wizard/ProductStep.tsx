/*
 * Draws the first wizard step, where the user picks the product to advertise and sees its price,
 * landing and maximum order price. The choice goes to wizard.chooseProject, and the project and
 * the calculation's answer come back through the wizard. Notes appear for a restored draft, for an
 * empty list of products and for a landing that isn't published, each with a button that leads
 * onward.
 */
import { dotted } from '@/core/format'
import { canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Note } from '../AdsControls'
import { type AdProjectRecord, landingStatus, projectName } from '../adProject'
import { adsFormatUah, adsFormatUsd } from '../adsFormat'
import type { AdCalcResult } from '../campaign'
import { Field, Figure, ReadState } from '../hub/parts'
import type { TabProps } from '../hub/tabs'
import type { Wizard } from './useCampaignWizard'

/**
 * Gives false for an unknown price, so dotted receives it in the same form as the absent "not
 * published" mark. The test is against null, so a price of 0 is still formatted.
 */
const priceOf = ({ product: { price } }: AdProjectRecord) => price !== null && adsFormatUah(price)

/**
 * The order of the checks matters: a user without the right to see costs gets a dash even when the
 * answer is there, and only then come the waiting and missing-cost cases.
 */
function maxPriceText(calc: AdCalcResult | undefined) {
  if (!canSeeCosts()) return '—'
  if (!calc) return '…'
  // A maximum of zero or below is still printed as a number here, and its colour marks it as bad.
  return calc.max_cpa_uah === null
    ? 'немає собівартості'
    : `${adsFormatUsd(calc.max_cpa_usd)} · ${adsFormatUah(calc.max_cpa_uah)}`
}

/**
 * Undefined leaves the figure without a colour, both while waiting and for users who may not see
 * costs, so the colour gives nothing away beside the dash.
 */
function maxPriceInk(calc: AdCalcResult | undefined) {
  if (!calc || !canSeeCosts()) return undefined
  // A null maximum counts as 0 and turns out bad. Zero itself is bad too, in line with the budget
  // step, which calls it a loss.
  return (calc.max_cpa_uah ?? 0) > 0 ? 'good' : 'bad'
}

/**
 * The select works with string values, and its first option passes an empty one to chooseProject.
 * The restart button shows only for a draft that was restored.
 */
export function ProductStep({
  wizard,
  go,
  onOpenProject,
}: { wizard: Wizard } & Pick<TabProps, 'go' | 'onOpenProject'>) {
  const {
    projects,
    eligible,
    project,
    calc: { answer },
  } = wizard
  // Falsy also when no project is chosen, so the warning below tests project first and doesn't
  // appear before a choice. When the landing is ready, the regex cuts the scheme off its preview
  // address and leaves the host and path.
  const isReady = project && landingStatus(project).key === 'pub'
  return (
    <>
      {wizard.isRestored && (
        <Note label="[ ЧЕРНЕТКА ]" action={<Button onClick={wizard.restart}>Почати заново</Button>}>
          Продовжуємо кампанію, яку ви не дозаповнили.
        </Note>
      )}
      <ReadState read={projects} />
      {projects.data && eligible.length === 0 && (
        <Note label="[ НЕМАЄ ТОВАРІВ ]" tone="warn" action={<Button onClick={() => go('products')}>До товарів</Button>}>
          Спершу оберіть товар у вкладці «Товари» і натисніть «Створити рекламу» — ми зберемо лендинг.
        </Note>
      )}
      {eligible.length > 0 && (
        <Field label="Товар">
          <select
            className="ah-input"
            value={project?.id ?? ''}
            onChange={({ target }) => wizard.chooseProject(target.value)}
          >
            <option value="">— оберіть товар —</option>
            {eligible.map((one) => (
              <option key={one.id} value={one.id}>
                {dotted(projectName(one), priceOf(one), !one.landing?.published_at && 'лендинг не опубліковано')}
              </option>
            ))}
          </select>
        </Field>
      )}
      {project && (
        <div className="ah-columns">
          <Figure label="Артикул і ціна">{dotted(project.product.sku, priceOf(project))}</Figure>
          <Figure label="Лендинг">
            {isReady ? project.landing?.preview_url.replace(/^\w+:\/\//, '') : 'Не опубліковано'}
          </Figure>
          <Figure label="Макс. ціна замовлення" ink={maxPriceInk(answer)}>
            {maxPriceText(answer)}
          </Figure>
        </div>
      )}
      {project && !isReady && (
        <Note
          label="[ ЛЕНДИНГ ]"
          tone="warn"
          action={<Button onClick={() => onOpenProject(project)}>Відкрити редактор</Button>}
        >
          Лендинг цього товару ще не опубліковано — реклама вела б на порожню сторінку. Відкрийте редактор, перевірте
          сторінку і натисніть «Опублікувати». Кампанія збережеться — повернетесь до неї кнопкою «Нова кампанія».
        </Note>
      )}
      <p className="ah-hint">
        Макс. ціна замовлення — скільки найбільше можна віддати рекламі за одне замовлення і не піти в мінус. З нею ми
        порівнюватимемо кожен креатив.
      </p>
    </>
  )
}
