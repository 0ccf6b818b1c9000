/*
 * Renders the campaigns screen from one read of the campaign list: drafts come first as warning
 * strips, launched campaigns follow as cards, and a loaded but empty list gives an introduction in
 * three steps. The tab holds two pieces of state, the open panel that all cards share and the
 * wizard, which is null while closed. Continuing a draft reads it anew before the wizard receives
 * it, whereas a new campaign opens the wizard without a draft. Writes report their outcome through
 * the toast that comes in with the tab's props.
 */
import { Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { dotted } from '@/core/format'
import { clockOf } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { Note } from '../AdsControls'
import { adsCount, adsParseTime, creativesCount } from '../adsFormat'
import type { AdCampaignRecord } from '../campaign'
import { deleteDraft, readCampaign, useCampaigns } from '../campaignData'
import { Figure, Panel, ReadState } from '../hub/parts'
import type { TabProps, Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import { invalidateAdsHubData } from '../hubData'
import { CampaignWizard } from '../wizard/CampaignWizard'
import { forgetStoredWizard } from '../wizard/wizardState'
import { CampaignCard } from './CampaignCard'
import type { OpenPanel } from './CampaignItemsTable'
import './campaigns.css'

/**
 * The strip of one draft, with buttons to continue and to delete it. onContinue has to return its
 * promise, so that opening.run covers the whole reading and not just the click.
 */
function DraftStrip({
  draft,
  toast,
  onContinue,
}: {
  draft: AdCampaignRecord
  toast: Toast
  onContinue: () => Promise<unknown>
}) {
  // Deleting and opening have a write state each, so the busy mark appears on the button that was
  // pressed and not on both.
  const { run, isBusy } = useToastedWrite(toast)
  const opening = useToastedWrite(toast)
  // A refused confirm() gives false, and && then stops before anything is sent.
  const remove = () =>
    confirm(`Видалити чернетку «${draft.name}»?`) &&
    run(async () => {
      // What the wizard has stored is forgotten after the deletion, not before: if the request
      // throws, the draft still exists and so does its stored progress.
      await deleteDraft(draft.id)
      forgetStoredWizard(draft.id)
    })
  const actions = (
    <>
      <Button isBusy={opening.isBusy} onClick={() => opening.run(onContinue)}>
        Продовжити
      </Button>
      <Button icon={Trash2} title="Видалити чернетку" isBusy={isBusy} onClick={remove} />
    </>
  )
  return (
    <Note label="[ ЧЕРНЕТКА ]" tone="warn" action={actions}>
      <b>{draft.name}</b>
      <br />
      <small>{dotted(draft.project?.name, creativesCount(draft.items.length), 'ще не запущено в Ads Manager')}</small>
    </Note>
  )
}

const NoCampaigns = ({ onCreate }: { onCreate: () => void }) => (
  <Panel
    label="[ ПОЧАТОК ]"
    title="Ще немає кампаній"
    hint="Кампанія — це реклама одного товару в Instagram і Facebook. Ми підготуємо все, вам лишиться перенести це в Ads Manager."
  >
    <div className="ah-columns">
      <Figure label="01" note="Ми порахуємо, скільки можна платити рекламі за одне замовлення і лишатись у плюсі.">
        Оберіть товар
      </Figure>
      <Figure label="02" note="Креативи, тексти і бюджет уже готові. Можна поправити під себе.">
        Перевірте рекламу
      </Figure>
      <Figure label="03" note="Покрокова інструкція для Ads Manager. Замовлення з CRM підтягнуться самі.">
        Запустіть і стежте
      </Figure>
    </div>
    <div>
      <Button size="lg" kind="primary" onClick={onCreate}>
        Створити першу кампанію
      </Button>
    </div>
  </Panel>
)

export default function CampaignsTab(frame: TabProps) {
  const { toast } = frame
  const read = useCampaigns()
  const [panel, setPanel] = useState<OpenPanel | null>(null)
  // Null is closed, an empty object is a new campaign, and an object with a draft continues that
  // draft. The render below relies on the empty object being truthy.
  const [wizard, setWizard] = useState<{ draft?: AdCampaignRecord } | null>(null)
  const campaigns = read.data?.items ?? []
  // Whatever is not a draft counts as launched, so a record with a new kind of status would appear
  // here as a card.
  const launched = campaigns.filter(({ status }) => status !== 'draft')
  const updatedAt = adsParseTime(read.data?.updated_at)

  /** Its figures and the pixel go from here into Ads Manager: the list may be older than they are. */
  async function continueDraft({ id }: AdCampaignRecord) {
    const draft = await readCampaign(id)
    // The draft may have been launched or removed since the list was read. Then no wizard opens on
    // it, and the list is refreshed to show how things stand.
    if (draft?.status !== 'draft') return invalidateAdsHubData()
    // The reading takes time, and the seller may have opened a wizard meanwhile. That one stays:
    // the fresh draft goes in only when nothing is open.
    setWizard((open) => open ?? { draft })
  }

  return (
    <>
      <div className="ah-spread">
        <div className="ah-heading">
          <h2 className="ah-title">Кампанії</h2>
          <p className="ah-hint">Тут ваші рекламні кампанії. Нова кампанія — 5 кроків, ми все підготуємо.</p>
        </div>
        <Button size="lg" kind="primary" icon={Plus} onClick={() => setWizard({})}>
          Нова кампанія
        </Button>
      </div>
      <Note>
        Зараз: ви запускаєте в Ads Manager за нашою інструкцією, витрати вписуєте самі. Після схвалення Meta — запуск і
        статистика тут автоматично.
      </Note>
      <ReadState read={read} />
      {updatedAt && launched.length > 0 && (
        <p className="ah-label">
          {adsCount(launched.length, 'кампанія', 'кампанії', 'кампаній')} · замовлення з CRM оновлено{' '}
          {clockOf(updatedAt)}
        </p>
      )}
      {campaigns
        .filter(({ status }) => status === 'draft')
        .map((draft) => (
          <DraftStrip key={draft.id} draft={draft} toast={toast} onContinue={() => continueDraft(draft)} />
        ))}
      {launched.map((campaign) => (
        <CampaignCard key={campaign.id} {...{ campaign, panel, toast }} onPanel={setPanel} />
      ))}
      {read.data && campaigns.length === 0 && <NoCampaigns onCreate={() => setWizard({})} />}
      {/* A new campaign begins with the currency of those before it. */}
      {wizard && (read.data || read.error) && (
        <CampaignWizard {...frame} draft={wizard.draft} onClose={() => setWizard(null)} />
      )}
    </>
  )
}
