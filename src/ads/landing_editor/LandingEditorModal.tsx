/*
 * Runs the full-screen landing editor for one project: it obtains a session, shows the loading or
 * failure screen, and then the tabs beside a live preview. The session owns the config, the saving
 * and the requests; this component owns only what concerns the view, namely the place in the tabs,
 * the phone's pane and the published address. Actions that replace texts ask first, and leaving
 * tries to save first. On a phone one pane is shown at a time, so refused actions switch to the
 * settings, where the reason is told.
 */
import { useLayoutEffect, useState } from 'react'
import { askFirst } from '@/core/askFirst'
import { safeHref } from '@/core/safeLink'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { LiquidGlassModal } from '@/ui_kit/LiquidGlassModal'
import { holdBodyClass } from '@/ui_kit/layers'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { Spinner } from '../AdsControls'
import type { AdProjectRecord } from '../adProject'
import { openAdsLook } from '../adsLook'
import type { LandingTemplate } from '../landingConfig'
import { ChipChoice } from './EditorControls'
import { PublishedDialog } from './EditorDialogs'
import { type EditorPlace, EditorTabs } from './EditorTabs'
import { EditorTopBar } from './EditorTopBar'
import { LandingPreview } from './LandingPreview'
import { useLandingSession } from './useLandingSession'
import './landingEditor.css'
import './editorControls.css'

/**
 * The starting place, and also where publishing leads when there are issues: with no section open,
 * the overall moderation notice is visible.
 */
const BLOCK_LIST: EditorPlace = { tab: 'blocks', openId: null }
const PHONE_VIEWS = [
  ['edit', 'Налаштування'],
  ['preview', 'Превʼю'],
] as const

const Waiting = ({ text, hint }: { text: string; hint?: string }) => (
  <div className="le-state" role="status">
    <Spinner />
    <b>{text}</b>
    {hint && <p className="ah-hint">{hint}</p>}
  </div>
)

const LoadFailure = ({ text, onRetry }: { text: string; onRetry: () => void }) => (
  <div className="le-state" role="alert">
    <span className="ah-label" data-ink="bad">
      [ Помилка ]
    </span>
    <h2 className="ah-title">Не вдалося відкрити лендинг</h2>
    <p className="ah-hint">{text}</p>
    <Button size="lg" onClick={onRetry}>
      Спробувати ще раз
    </Button>
  </div>
)

/** Mount it while a project is open, with the project's id as its key. */
export default function LandingEditorModal({ project, onClose }: { project: AdProjectRecord; onClose: () => void }) {
  const { session, state } = useLandingSession(project.id)
  const { config, meta, busy, loadError } = state
  const isMobile = useIsMobile()
  const [place, setPlace] = useState(BLOCK_LIST)
  const [phoneView, setPhoneView] = useState<'edit' | 'preview'>('edit')
  const [publishedAddress, setPublishedAddress] = useState<string>()
  // The product name from the session wins once it has loaded; until then the name in the project
  // record fills in.
  const title = meta?.product.name || project.product.name || 'Лендинг'

  // What holdBodyClass returns is passed to React as the cleanup, so it runs when the editor
  // unmounts.
  useLayoutEffect(() => {
    openAdsLook()
    return holdBodyClass('lp-editor-open')
  }, [])

  // Closes at once after a successful save. If the save fails, the editor closes only when the
  // seller agrees to lose the changes, and otherwise stays as it is.
  async function saveAndLeave() {
    if (await session.saveDraft()) return onClose()
    const text = 'Останні зміни не вдалося зберегти. Вийти без них?'
    if (await askFirst({ title: 'Зміни не збережено', text, verb: 'Вийти', isDanger: true })) onClose()
  }
  /** False tells the layer that the editor stays for now. */
  function leave() {
    // The layer needs its answer immediately, but saving takes time. So unsaved work answers false
    // now, and saveAndLeave calls onClose later if it comes to that.
    if (session.isSaved) return onClose()
    void saveAndLeave()
    return false
  }

  // Without a template the texts are made anew for the current one; with a key the landing is
  // rebuilt for that template. Success keeps the tab but closes the open section. Failure brings a
  // phone to the settings, where the error note is.
  async function generate(template?: string) {
    if (await session.generateLanding(template)) setPlace(({ tab }) => ({ tab, openId: null }))
    else setPhoneView('edit')
  }
  async function askToGenerate() {
    const question = {
      title: 'Згенерувати тексти ШІ?',
      text: 'Усі тексти блоків буде замінено новими з назви й опису товару. Шаблон, колір і фото залишаться. Ручні правки текстів пропадуть.',
      verb: 'Згенерувати',
    }
    if (await askFirst(question)) await generate()
  }
  async function askToChangeTemplate({ key, name }: LandingTemplate) {
    const question = {
      title: `Змінити шаблон на «${name}»?`,
      text: 'Блоки перебудуються під новий шаблон, тексти перегенеруються з опису товару (ручні правки текстів пропадуть). Колір, шрифти і фото збережуться.',
      verb: 'Змінити',
    }
    if (await askFirst(question)) await generate(key)
  }

  async function openPreview() {
    // Within the press: a tab that is opened after the save would be blocked.
    const tab = window.open('', '_blank')
    // The browser may refuse the tab and return null; then there is nowhere to show the preview.
    if (!tab) return
    // Cut by hand, because asking window.open for noopener would return null and leave no tab to
    // direct later.
    tab.opener = null
    // The save may change the address, so it is read afterwards from getState; state still belongs
    // to the render in which the button was pressed. The outcome of the save is not consulted: the
    // tab opens whatever address there is.
    await session.saveDraft()
    const address = safeHref(session.getState().previewAddress)
    // A relative address is resolved against the editor's own page. replace keeps the blank page
    // out of the new tab's history.
    if (address) tab.location.replace(new URL(address, location.href))
    else tab.close()
  }

  async function publish() {
    const { address, hasIssues } = await session.publishLanding()
    // Without an address this also clears an earlier one, so no success dialog is shown after a
    // refusal.
    setPublishedAddress(address)
    if (hasIssues) setPlace(BLOCK_LIST)
    // The refusal is told above the tabs.
    if (!address) setPhoneView('edit')
  }

  // The order matters. A load error comes first, since otherwise a missing config would show as
  // endless loading; the first preparation comes before the general wait, as it has its own
  // explanation.
  function body() {
    if (loadError) return <LoadFailure text={loadError} onRetry={session.open} />
    if (busy === 'init') return <Waiting text="Готуємо лендинг…" hint="Пишемо тексти з опису товару — до хвилини" />
    if (!config || !meta) return <Waiting text="Завантажую…" />
    // While texts are being generated the panes stay mounted but inert: nothing in them can be
    // pressed or focused, and what was typed in the seller tab is not lost.
    return (
      <>
        <div className="le-panes" data-kept data-view={isMobile ? phoneView : undefined} inert={busy === 'generate'}>
          {isMobile && <ChipChoice options={PHONE_VIEWS} value={phoneView} onChange={setPhoneView} />}
          <EditorTabs
            {...{ session, state, config, meta, place, isMobile }}
            onPlace={setPlace}
            onTemplate={askToChangeTemplate}
          />
          <LandingPreview address={state.previewAddress} isMobile={isMobile} />
        </div>
        {busy === 'generate' && <Waiting text="Пишемо тексти…" />}
      </>
    )
  }

  // The published dialog stands beside the editor's modal, not inside it, and is mounted only
  // while there is an address to show.
  return (
    <ThemedPortal>
      <LiquidGlassModal open fullscreen label={`Редактор лендинга: ${title}`} onClose={leave}>
        <div className="ah-look le-editor">
          <EditorTopBar
            {...{ title, state, isMobile }}
            onLeave={leave}
            onGenerate={askToGenerate}
            onPreview={openPreview}
            onPublish={publish}
          />
          <div className="le-body">{body()}</div>
        </div>
      </LiquidGlassModal>
      {publishedAddress && (
        <PublishedDialog address={publishedAddress} onClose={() => setPublishedAddress(undefined)} />
      )}
    </ThemedPortal>
  )
}
