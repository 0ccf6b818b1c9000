/*
 * Holds the state of the campaign wizard and gives the step components one object to read and act
 * through. It starts from a stored state, else from the opened draft, else from a new campaign,
 * and an effect stores what changes. The state also drives two questions to the server, about the
 * budget and the texts, whose answers feed `lacks` and so decide how far goToStep goes. Going
 * forward to the launch step means saving first; launching then works on `saved`, the opened draft
 * or what the save returned.
 */
import { useEffect, useMemo, useState } from 'react'
import { useLateAnswer } from '@/core/api/useLateAnswer'
import { landingStatus } from '../adProject'
import { adsParseNumber } from '../adsFormat'
import { refusalOf } from '../adsRequests'
import { type AdCampaignRecord, EMPTY_AD_TEXTS, filledTexts } from '../campaign'
import { calculateBudget, checkAdTexts, setCampaignStatus, useCampaigns } from '../campaignData'
import { useCreatives } from '../creativeData'
import type { Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import { useAdProjectsAnew } from '../projectData'
import { overColleagues, sendCampaign } from './sendCampaign'
import { useTextGeneration } from './useTextGeneration'
import {
  budgetOf,
  type CampaignWizardState,
  campaignBody,
  forgetStoredWizard,
  isEligible,
  newWizardState,
  restoredWizardState,
  STEP,
  wizardStateFromCampaign,
  wizardStore,
} from './wizardState'

/**
 * Indexed by step, like `lacks`: the order of both must follow STEP.
 */
const FIRST_THINGS = [
  'Спершу оберіть товар з опублікованим лендингом',
  'Спершу оберіть креативи',
  'Спершу перевірте тексти',
  'Спершу перевірте бюджет',
]

export function useCampaignWizard(draft: AdCampaignRecord | undefined, toast: Toast, onClose: () => void) {
  const campaigns = useCampaigns().data?.items
  // Read once, on the first render. A stored state is dropped when its campaign is listed with a
  // status other than draft; while the list is not loaded, or the state has no campaign yet, it
  // counts as a draft.
  const [restored, setRestored] = useState(() => {
    const stored = restoredWizardState(draft?.id)
    // A colleague may have launched it since.
    const status = campaigns?.find(({ id }) => id === stored?.campaignId)?.status ?? 'draft'
    return status === 'draft' ? stored : null
  })
  // A seller's campaigns are paid from one advertising account, in its currency.
  const currency = campaigns?.[0]?.currency ?? newWizardState.currency
  const newCampaign = { ...newWizardState, currency }
  const [state, setState] = useState(restored ?? (draft ? wizardStateFromCampaign(draft) : newCampaign))
  // A restored state may hold edits that were never saved, so there is no record to launch until
  // the next save.
  const [saved, setSaved] = useState(restored ? undefined : draft)
  const { run, isBusy } = useToastedWrite(toast)
  // Merges into the latest state, so two updates in a row do not undo each other.
  const update = (change: Partial<CampaignWizardState>) => setState((known) => ({ ...known, ...change }))
  // Made once, because the store remembers which stored campaign is its own.
  const [store] = useState(() => wizardStore(draft))
  const [isKept, setKept] = useState(true)
  useEffect(() => setKept(store(state)), [store, state])
  const generation = useTextGeneration(state, setState, toast)

  const { step, projectId, texts, calcIn } = state
  const projects = useAdProjectsAnew()
  const creatives = useCreatives()
  const eligible = projects.data?.items.filter(isEligible) ?? []
  const project = eligible.find(({ id }) => String(id) === projectId)
  if (!projectId && eligible.length === 1) update({ projectId: String(eligible[0]?.id) })
  // A stored choice may hold creatives that were archived meanwhile.
  const sel = state.sel.filter((id) => creatives.data?.items.some((one) => one.id === id) ?? true)
  // With no creative chosen the budget is still worked out, as if for one.
  const count = Math.max(1, sel.length)

  // Without a product this is Number(''), which is 0, and neither question below is asked.
  const project_id = Number(projectId)
  // The function stays the same one until the product, the count or the figures change, so an
  // unrelated render does not look like a new question.
  const askCalc = useMemo(
    () => (project_id ? () => calculateBudget({ project_id, creatives: count, ...calcIn }) : null),
    [project_id, count, calcIn],
  )
  const askCheck = useMemo(
    () => (project_id && texts.primary.length > 0 ? () => checkAdTexts(project_id, texts) : null),
    [project_id, texts],
  )
  const calc = useLateAnswer(askCalc, 350)
  const check = useLateAnswer(askCheck, 600)
  const issues = check.answer?.issues ?? []
  const budget = budgetOf(state, calc.answer)

  // Descriptions may all stay empty; a primary text and a headline may not.
  const hasTexts = filledTexts(texts.primary).length > 0 && filledTexts(texts.headlines).length > 0
  const isBlocked = issues.some(({ severity }) => severity === 'block')
  /** For each step, what keeps it from being complete. */
  const lacks = [
    !(project && landingStatus(project).key === 'pub') && 'Оберіть товар з опублікованим лендингом',
    sel.length === 0 && 'Оберіть хоча б один креатив',
    isBlocked
      ? 'Виправте заборонені формулювання в текстах'
      : !hasTexts && 'Потрібен хоча б один основний текст і заголовок',
    !(calc.answer && budget.daily > 0) && 'Перевірте бюджет',
  ]

  // Clearing campaignId makes the next save a new campaign instead of moving the saved one to
  // another product. Delivery and refund costs stay in calcIn, while the price, cost and buyout
  // are cleared.
  function chooseProject(id: string) {
    // A name that came with the saved campaign is that campaign's.
    update({
      projectId: id,
      sel: [],
      texts: EMPTY_AD_TEXTS,
      campaignId: null,
      opened: undefined,
      sent: undefined,
      done: [],
      // Typed for one product, these say nothing of another.
      calcIn: { ...calcIn, price_uah: undefined, cost_uah: undefined, buyout_pct: undefined },
      name: state.campaignId ? '' : state.name,
    })
    setSaved(undefined)
    generation.askAnew()
    calc.replace()
  }
  // The currency found in the campaign list is kept, and clearing `restored` turns isRestored off.
  function restart() {
    setState(newCampaign)
    setRestored(null)
    setSaved(undefined)
    generation.askAnew()
  }

  // The order matters: the daily figure is settled first, then a colleague's changes are taken in,
  // then the result is sent. A typed budget wins over the advised one, so the calculation is
  // awaited only when `per` holds no number.
  async function save() {
    const { per } = state
    try {
      // The answer on the screen may still be the one to the figures before.
      const { daily } = adsParseNumber(per) === null ? budgetOf(state, await askCalc?.()) : budget
      // Sends the filtered `sel`, so creatives that are no longer listed are not saved again.
      const body = await overColleagues(state, campaignBody({ ...state, sel }, daily))
      const campaign = await sendCampaign(state, body, (sent) => update({ sent }))
      setSaved(campaign)
      // Fields are taken back from `body`, which may hold a colleague's values by now. `per` stays
      // as typed, even when blank, if the figure sent is the one settled above; otherwise it shows
      // the figure sent.
      update({
        campaignId: campaign.id,
        sent: undefined,
        opened: wizardStateFromCampaign(campaign).opened,
        name: campaign.name,
        step: STEP.launch,
        projectId: String(body.project_id),
        sel: body.creative_ids,
        texts: body.texts,
        currency: body.currency,
        calcIn: body.calc,
        per: body.per_creative_daily === daily ? per : String(body.per_creative_daily),
      })
    } catch (problem) {
      // When the refusal names issues, they replace the last check's answer and the texts step
      // opens, where they show under their boxes.
      const refusal = refusalOf(problem)
      if (refusal.issues) {
        check.replace({ issues: refusal.issues })
        update({ step: STEP.texts })
      }
      // Thrown on, so that `run` sees the failure too.
      throw problem
    }
  }
  // The stored copy is dropped and the wizard closed only after the campaign went live; on failure
  // both stay for another try.
  async function launch({ id, name }: AdCampaignRecord) {
    if (
      !(await run(
        () => setCampaignStatus(id, 'live'),
        `Кампанію «${name}» запущено. Раз на день вписуйте витрату з Ads Manager`,
      ))
    )
      return
    forgetStoredWizard(id)
    onClose()
  }

  // Going back, or to the same step, is free. Going forward looks at the steps before the target:
  // from 0 to 3 without creatives, the first gap is index 1, so its message is shown and step 1
  // opens. The launch step is not set here, as a successful save sets it.
  function goToStep(next: number) {
    if (next <= step) return update({ step: next })
    const unfinished = lacks.slice(0, next).findIndex(Boolean)
    if (unfinished >= 0) {
      toast(FIRST_THINGS[unfinished] ?? '', true)
      update({ step: unfinished })
    } else if (next === STEP.launch) void run(save)
    else update({ step: next })
  }
  const advance = () => (step === STEP.launch ? saved && launch(saved) : goToStep(step + 1))

  return {
    state,
    setState,
    update,
    generation,
    saved,
    isKept,
    isRestored: !draft && restored !== null,
    isBusy,
    projects,
    eligible,
    project,
    creatives,
    sel,
    count,
    calc,
    issues,
    budget,
    lack: lacks[step],
    chooseProject,
    restart,
    goToStep,
    advance,
  }
}
/**
 * Derived from what the hook returns, so the step components follow any change to it.
 */
export type Wizard = ReturnType<typeof useCampaignWizard>
