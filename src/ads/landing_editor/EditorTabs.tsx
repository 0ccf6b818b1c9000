/*
 * Lays out the side column of the landing editor: the tabs, the notes about errors and moderation,
 * and the panel of the chosen tab. Where the seller is comes in as place and changes only through
 * onPlace, so the parent can move the editor too. The config flows down into the panels, and their
 * edits go back through the session's update. Errors and warnings live in the session state and
 * are dismissed by setting them to undefined.
 */
import { X } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { ErrorNote } from '../AdsControls'
import type { ModerationIssue } from '../adProject'
import type { LandingConfig, LandingTemplate } from '../landingConfig'
import { useLandingTemplates } from '../projectData'
import { BlocksPanel } from './BlocksPanel'
import { EditorIconButton } from './EditorControls'
import { LandingPhotosPanel } from './LandingPhotosPanel'
import type { LandingSession, SessionState } from './LandingSession'
import { LandingStylePanel } from './LandingStylePanel'
import { issuePlace } from './landingBlocks'
import { reorderLandingPhotos } from './landingPhotos'
import { ModerationNotice } from './ModerationNotice'
import { SellerSettingsPanel } from './SellerSettingsPanel'
import { TemplatePicker } from './TemplatePicker'

/**
 * The keys also form the type of EditorPlace.tab, so a new entry here widens that type and needs a
 * matching panel below.
 */
const EDITOR_TABS = [
  ['template', 'Шаблон'],
  ['style', 'Стиль'],
  ['blocks', 'Блоки'],
  ['photos', 'Фото'],
  ['seller', 'Продавець'],
] as const

/** Where in the editor the seller is. */
export interface EditorPlace {
  tab: (typeof EDITOR_TABS)[number][0]
  /**
   * Id of the section being edited, or null for the list. It may name a section that no longer
   * exists, so check it with hasBlock before relying on it.
   */
  openId: string | null
}

const ClosableNote = ({ tone, text, onClose }: { tone: 'bad' | 'warn'; text: string; onClose: () => void }) => (
  <div className="le-note" data-tone={tone} role="alert">
    <div className="le-line">
      <span className="ah-label">{tone === 'bad' ? '[ Помилка ]' : '[ Увага ]'}</span>
      <EditorIconButton icon={X} title="Закрити" onClick={onClose} />
    </div>
    <p>{text}</p>
  </div>
)

interface Props {
  session: LandingSession
  state: SessionState
  config: LandingConfig
  meta: NonNullable<SessionState['meta']>
  place: EditorPlace
  isMobile: boolean
  onPlace: (place: EditorPlace) => void
  onTemplate: (template: LandingTemplate) => void
}

export function EditorTabs({ session, state, config, meta, place, isMobile, onPlace, onTemplate }: Props) {
  const templates = useLandingTemplates()
  // Until the templates are there, items is empty and schema undefined. The panels must cope with
  // that; the photo limit, for example, falls back to a constant.
  const { items = [], schema } = templates.data ?? {}
  const { error, warning, saveState, issues } = state
  const { tab, openId } = place
  const { update, set } = session
  const shared = { cfg: config, schema }
  // Gives a falsy answer for null, for an unknown id and for a config without sections.
  const hasBlock = (id: string | null | undefined) => config.sections?.some((section) => section.id === id)

  // All tabs share this one scrolling element, so without the reset the scroll offset of a long
  // panel would carry over to the next one. A layout effect does it before the browser paints.
  const column = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another place begins at its top
  useLayoutEffect(() => void column.current?.scrollTo(0, 0), [tab, openId])

  // An issue may outlast its section, so the section is looked up before it is opened. Without
  // one, an issue about the brand leads to the style tab, and for the rest nothing moves.
  function goToIssue({ section_id, field }: ModerationIssue) {
    if (section_id && hasBlock(section_id)) onPlace({ tab: 'blocks', openId: section_id })
    else if (field === 'brand') onPlace({ tab: 'style', openId: null })
  }
  // The change is applied to the photos of the draft at that moment, and the result goes through
  // reorderLandingPhotos together with the draft. Sections may depend on photo positions, as
  // addPhoto in the blocks panel hands out an index, so do not replace this by setting photos
  // alone.
  const setPhotos = (change: (photos: string[]) => string[]) =>
    update((draft) => reorderLandingPhotos(draft, change(draft.photos ?? [])))
  // Added to the error text only when saving is what failed; after other errors a promise to save
  // again would be out of place.
  const kept = saveState === 'error' ? ' Зміни залишились тут — виправте, і ми збережемо автоматично.' : ''

  // Pressing the blocks tab while already there keeps the open section, whereas any other tab
  // clears it, so coming back starts at the list. The overall moderation notice is left out while
  // a section is open, because that section's editor shows its own issues.
  return (
    <section className="le-side">
      <div className="le-tabs" role="tablist">
        {EDITOR_TABS.map(([key, label]) => (
          <button
            key={key}
            type="button"
            role="tab"
            aria-selected={key === tab}
            onClick={() => onPlace({ tab: key, openId: key === 'blocks' ? openId : null })}
          >
            {label}
          </button>
        ))}
      </div>
      <div className="le-column le-stack" role="tabpanel" ref={column}>
        {error && <ClosableNote tone="bad" text={error + kept} onClose={() => set({ error: undefined })} />}
        {warning && <ClosableNote tone="warn" text={warning} onClose={() => set({ warning: undefined })} />}
        {!schema && <ErrorNote error={templates.error} onRetry={templates.mutate} />}
        {!hasBlock(openId) && (
          <ModerationNotice
            mod={state.moderation}
            issues={issues}
            sectionName={(issue) => issuePlace(issue, config.sections, schema)}
            onGo={goToIssue}
          />
        )}
        {tab === 'template' && (
          <TemplatePicker templates={items} current={config.template} busy={Boolean(state.busy)} onPick={onTemplate} />
        )}
        {tab === 'style' && (
          <LandingStylePanel
            {...shared}
            tplTheme={items.find(({ key }) => key === config.template)?.theme}
            update={update}
          />
        )}
        {tab === 'blocks' && (
          <BlocksPanel
            {...shared}
            product={meta.product}
            update={update}
            openId={openId}
            setOpenId={(id) => onPlace({ tab, openId: id })}
            isMobile={isMobile}
            issues={issues}
          />
        )}
        {tab === 'photos' && (
          <LandingPhotosPanel {...shared} setPhotos={setPhotos} setErr={(text) => set({ error: text })} />
        )}
        {/* It has a button of its own: what is typed there must outlast a look at another tab. */}
        <div hidden={tab !== 'seller'}>
          <SellerSettingsPanel initial={meta.settings} onSaved={() => session.showPreview()} />
        </div>
      </div>
    </section>
  )
}
