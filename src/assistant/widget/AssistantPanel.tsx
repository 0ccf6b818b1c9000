/*
 * Draws the assistant's dialog: a header, a scrolling body whose view follows the panel's mode,
 * and, where they fit the mode, the question bar and the footer. The views share their state
 * through `useAssistant`, so this component adds only what concerns the dialog as a whole:
 * scrolling, focus, covering the page, Escape and dropped files. Escape, the header's button and
 * the cover all close it through the same handler.
 */
import { type DragEvent, type KeyboardEvent, useEffect, useRef } from 'react'
import { isTyping } from '@/ui_kit/isTyping'
import { useCover } from '@/ui_kit/useCover'
import type { Mood } from '../advice'
import { QuickReplyPanel } from '../alerts/QuickReplyPanel'
import { AskBar } from '../chat/AskBar'
import { ChatView } from '../chat/ChatView'
import { AssistantCallbackForm, CallbackDone } from '../steps/AssistantCallbackForm'
import { StepView } from '../steps/StepView'
import { TourView } from '../tour/TourView'
import { report } from './assistantData'
import { PanelFooter } from './PanelFooter'
import { PanelHeader } from './PanelHeader'
import { useAssistant } from './useAssistant'
import './AssistantPanel.css'

export function AssistantPanel({ mood }: { mood: Mood }) {
  const { panel, update, step, chat, scene, stop, isNarrow } = useAssistant()
  const { mode, tourIndex } = panel
  const box = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)

  // Changes with each message and each turn of `isBusy`, for example from "3 true" to "4 false",
  // which runs the effect again. In the chat it is a filled string even with no messages; in other
  // modes it is false, and the body scrolls to its top.
  const chatNews = mode === 'chat' && `${chat.messages.length} ${chat.isBusy}`
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new view begins at its top, the chat at its end
  useEffect(() => {
    body.current?.scrollTo({ top: chatNews ? body.current.scrollHeight : 0 })
  }, [chatNews, mode, tourIndex])

  // Focus goes to the orb because the element that held it leaves together with the panel. `mode`
  // is kept, so the same view can be opened again.
  function handleClose() {
    update({ open: false, openedOnRequest: false })
    report(step, 'minimize')
    document.querySelector<HTMLElement>('.gb-orb')?.focus()
  }
  // What came up unasked is in nobody's way back, and the tour leads through pages itself.
  const isUnasked = panel.openedByItself && mode === 'step'
  // Only a covering panel is announced as modal; on a wide window the page beside it stays in use.
  const isCovering = isNarrow && !isUnasked && mode !== 'tour'
  useCover(box, isCovering, handleClose)
  // Runs on opening and again when `isUnasked` changes: a panel that came by itself takes the
  // focus only once the seller moves on from its step, and not if the focus is already inside.
  useEffect(() => {
    // It may open a while after it was called: who has begun to type elsewhere goes on there.
    if (isUnasked || isTyping() || box.current?.contains(document.activeElement)) return
    box.current?.focus({ preventScroll: true })
  }, [isUnasked])
  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'Escape') return
    event.preventDefault()
    handleClose()
  }
  // Only the first file is taken. A drop without files, such as dragged text, is left to the
  // browser. `onDragOver` has to prevent the default too, else the browser allows no drop here.
  function handleDrop(event: DragEvent) {
    const [file] = event.dataTransfer.files
    if (!file) return
    event.preventDefault()
    chat.sendAssistantFile(file)
  }

  const isWide = mode === 'tour' || (mode === 'step' && Boolean(scene.choices ?? scene.clip))
  return (
    <div
      ref={box}
      className="gb-panel"
      role="dialog"
      aria-modal={isCovering || undefined}
      tabIndex={-1}
      aria-label="Помічник Блимаш"
      data-wide={isWide || undefined}
      onKeyDown={handleKey}
      onDragOver={(event) => event.preventDefault()}
      onDrop={handleDrop}
    >
      <PanelHeader mood={mood} onClose={handleClose} />
      <div ref={body} className="gb-body kx-scroll-thin">
        {mode === 'step' && <StepView />}
        {mode === 'chat' && <ChatView />}
        {stop && <TourView stop={stop} />}
        {mode === 'reply' && <QuickReplyPanel key={panel.replyThreadId} threadId={panel.replyThreadId} />}
        {mode === 'callback' && <AssistantCallbackForm />}
        {mode === 'done' && <CallbackDone />}
        {isNarrow && <PanelFooter />}
      </div>
      {(mode === 'step' || mode === 'chat') && <AskBar />}
      {!isNarrow && <PanelFooter />}
    </div>
  )
}
