/*
 * Lets a seller send the chosen supplier offers to Prom, Rozetka or the Epicentr feed from one
 * dialog. The shown tab decides what the submit button does, and the button is disabled while that
 * tab still lacks something, such as a shop or categories. Submitting runs the action through
 * useWrite. Prom and Rozetka report in a toast, whereas Epicentr writes its result into the tab.
 */
import { Upload } from 'lucide-react'
import { useState } from 'react'
import { namedFields } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { GradientSpinner } from '@/ui_kit/spinners'
import type { Toast } from '../feeds/SuppliersToast'
import type { PublishResultRecord } from '../supplierFeed'
import { EpicentrTab, PromTab, RozetkaTab } from './MarketTabs'
import { useMarketTarget, usePromTarget } from './marketTargets'
import { addToEpicentrFeed, type ChosenOffers, createOnRozetka, publishToProm, rereadOffers } from './publishData'
import { epicentrResultText, promResultText, rozetkaResultText } from './publishTexts'
import './publish.css'

const TABS = [
  ['prom', 'Prom'],
  ['rozetka', 'Rozetka'],
  ['epicentr', 'Епіцентр'],
] as const
/**
 * Derived from the list of tabs, so a new tab fails to compile until it has an action label too.
 */
type Tab = (typeof TABS)[number][0]

const ACTION_LABELS: Record<Tab, string> = {
  prom: 'Опублікувати на Prom',
  rozetka: 'Створити на Rozetka',
  epicentr: 'Додати в прайс',
}

interface Props {
  offers: ChosenOffers
  /** Why this person may put none of them on sale. */
  refusal: string | null
  toast: Toast
  onDone: () => void
  onClose: () => void
}

export function PublishOffersDialog({ offers, refusal, toast, onDone, onClose }: Props) {
  const [tab, setTab] = useState<Tab>('prom')
  const [epicentrResult, setEpicentrResult] = useState<string | null>(null)
  // Both targets exist whichever tab is shown, so the shop and categories picked in one tab
  // survive a visit to another. The last argument holds back the requests of a hidden tab.
  const prom = usePromTarget(offers, tab === 'prom')
  const rozetka = useMarketTarget('rozetka', offers, tab === 'rozetka')
  const { write, error, forgetFailure } = useWrite({ otherwise: namedFields, reread: rereadOffers })

  // An answer with a count of 0 is a completed request that published nothing, so its toast is
  // marked as not ok.
  const tell = (textOf: typeof promResultText) => (result: PublishResultRecord) =>
    toast({ ok: result.count > 0, msg: textOf(result), long: true })

  /** What the button of the shown tab does; nothing while something is missing for it. */
  function actionOf() {
    // On the Epicentr tab these are Rozetka's values, which is harmless because the branches that
    // use them test the tab first.
    const { shopId, matches } = tab === 'prom' ? prom : rozetka
    const { rows } = matches
    const { groupId } = prom
    // Stands before the refusal check, so a refusal does not stop the feed, and the error shown
    // below leaves it out on this tab as well. Once a result is there the action becomes null, so
    // the same offers are not added twice in a row.
    if (tab === 'epicentr' && !epicentrResult)
      return async () => setEpicentrResult(epicentrResultText(await addToEpicentrFeed(offers)))
    if (refusal) return null
    // An empty list of rows is enough for Prom, while Rozetka below needs at least one row.
    if (tab === 'prom' && shopId && groupId && rows)
      return () => publishToProm(offers, { shop_id: shopId, group_id: groupId }, rows).then(tell(promResultText))
    if (tab === 'rozetka' && shopId && rows?.length)
      return () => createOnRozetka(offers, shopId, rows).then(tell(rozetkaResultText))
    return null
  }
  const action = actionOf()

  async function handleSubmit() {
    // A failed write leaves the dialog as it is and skips onDone, so the choices can be sent
    // again.
    if (!action || !(await write(action))) return false
    onDone()
    // The link of the outgoing feed is still to be copied.
    return tab !== 'epicentr'
  }
  // The result and the failure belong to the tab that was left, and would otherwise appear under
  // the next one.
  function handleTab(next: Tab) {
    setTab(next)
    setEpicentrResult(null)
    forgetFailure()
  }

  return (
    <FormDialog
      isFinal
      icon={Upload}
      title={`Опублікувати ${offers.offerIds.length} товарів`}
      subtitle="Назва, опис, фото й характеристики — від постачальника, ціна — з вашою націнкою"
      maxWidth={600}
      submitLabel={ACTION_LABELS[tab]}
      busyLabel={
        <>
          <GradientSpinner size="sm" />
          {ACTION_LABELS[tab]}
        </>
      }
      cancelLabel={epicentrResult ? 'Готово' : 'Скасувати'}
      canSubmit={action !== null}
      isDirty={prom.matches.isChosen || rozetka.matches.isChosen}
      error={error ?? (tab === 'epicentr' ? null : refusal) ?? prom.matches.error ?? rozetka.matches.error}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <GlassSeg ariaLabel="Маркетплейс" options={TABS} value={tab} onChange={handleTab} />
      {tab === 'prom' && <PromTab target={prom} />}
      {tab === 'rozetka' && <RozetkaTab target={rozetka} />}
      {tab === 'epicentr' && <EpicentrTab result={epicentrResult} />}
    </FormDialog>
  )
}
