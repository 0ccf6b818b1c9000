/*
 * Places the mascot on the page and decides what shows beside it: the open panel, an alert, a
 * follow-up or a hint. The shared assistant state goes into the hooks, which return the flight,
 * the keyboard's state and whether the corner is free; from these come the dock's attributes and
 * its inline position. The orb is the one control that stays in every state, and pressing it
 * dismisses a hint or toggles the panel.
 */
import { type CSSProperties, useRef } from 'react'
import { draftOf } from '@/conversations/drafts'
import { Button } from '@/ui_kit/Button'
import { AlertBubble, FollowupBubble, SpeechBubble } from '../alerts/bubbles'
import type { Followups } from '../alerts/useFollowupBubble'
import { isPeekPage } from '../alerts/useNudges'
import { MascotOrb } from '../mascot/MascotOrb'
import { MascotPeek } from '../mascot/MascotPeek'
import { useFlight } from '../tour/useFlight'
import { useFreeCorner } from '../useFreeCorner'
import { AssistantPanel } from './AssistantPanel'
import { report } from './assistantData'
import { moodOf } from './mood'
import { useAssistant } from './useAssistant'
import { useKeyboard } from './useKeyboard'
import { useMakingRoom } from './useMakingRoom'
import { attentionKeyOf } from './useOpening'
import { useRestWhileScrolling } from './useRestWhileScrolling'
import './Dock.css'

/** The mascot with its bubbles and its panel: in the corner, or flown to what it points at. */
export function Dock({ followups }: { followups: Followups }) {
  const assistant = useAssistant()
  const { panel, update, step, isNarrow, alerts, tips, shell, quiet } = assistant
  const { open, mode, bubble, guideHint } = panel
  const dock = useRef<HTMLDivElement>(null)
  // Null on a narrow window, and wherever there is neither a tour stop for the open panel nor a
  // hint for the closed one.
  const flight = useFlight(assistant, dock)
  const keyboard = useKeyboard(isNarrow)
  const mood = moodOf(assistant)
  const { isFree, pageEnd } = useFreeCorner()
  useMakingRoom(assistant, dock)
  useRestWhileScrolling(dock)

  // With a hint showing, the press only dismisses it; opening the panel takes a second press.
  function handleOrb() {
    if (guideHint) return update({ guideHint: null })
    // Nor does a buyer who has been answered get another suggestion.
    const isWaiting = alerts.some(({ reply }) => reply === panel.replyThreadId)
    // A finished view is not shown again: a reply whose alert has gone gives way to 'step', unless
    // a draft for that thread is still kept.
    const isOver = mode === 'done' || (mode === 'reply' && !isWaiting && !draftOf(panel.replyThreadId))
    update({ open: !open, mode: isOver ? 'step' : mode })
    // `open` is the value from before the press, so true means that the panel is now closing.
    report(step, open ? 'minimize' : 'open')
  }

  // A newcomer in the wizard has to see whom to ask; anywhere else the mascot covers nothing of the page.
  const isInTheWay = isNarrow || isPeekPage(shell.page) || !(isFree || quiet)
  // Tucked away only while there is nothing to say: an open panel, a flight or a bubble brings the
  // mascot out even where it is in the way.
  const isTucked = !open && !flight && !bubble && !followups.shown && isInTheWay
  const hasNews = Boolean(attentionKeyOf(assistant)) || alerts.length + tips.length > 0 || followups.hasChatMessage
  // The keyboard's measures matter only to an open panel, and `keyboard` can also be a plain word
  // such as 'away'.
  const typing = open && typeof keyboard === 'object' ? keyboard : null
  // A flight outranks the keyboard. The orb's offset is counted from the dock's own top: an orb at
  // 669 in a dock at 368 gives 301px. It is never below 0, so the orb cannot rise above the dock.
  const place = flight
    ? { left: flight.left, top: flight.top, '--orb-top': `${Math.max(0, flight.orbTop - flight.top)}px` }
    : typing && { '--keyboard': `${typing.inset}px`, '--visible': `${typing.visible}px` }
  // The empty element before the dock is the mark of the page's end that `useFreeCorner` observes.
  return (
    <>
      <div ref={pageEnd} />
      <div
        ref={dock}
        className="gb-dock"
        hidden={!open && keyboard === 'away'}
        data-open={open || undefined}
        data-tucked={isTucked || undefined}
        data-flight={flight?.side}
        data-typing={typing ? true : undefined}
        style={(place ?? undefined) as CSSProperties | undefined}
      >
        {open && <AssistantPanel mood={mood} />}
        {!open && bubble && !guideHint && <AlertBubble alert={bubble} />}
        {followups.shown && (
          <FollowupBubble followup={followups.shown} onOpen={followups.open} onDismiss={followups.dismiss} />
        )}
        {!open && guideHint && flight && (
          <SpeechBubble text={guideHint.text}>
            <Button size="lg" kind="primary" onClick={() => update({ guideHint: null })}>
              Зрозумів
            </Button>
          </SpeechBubble>
        )}
        <div className="gb-perch">
          <MascotOrb
            mood={mood}
            size={isNarrow ? 60 : 74}
            talking={open ? mode !== 'callback' : Boolean(bubble)}
            flip={open ? mood === 'right' || mood === 'look' : flight?.side === 'left'}
            badge={!open && hasNews}
            label={open ? 'Згорнути помічника' : 'Відкрити помічника'}
            onClick={handleOrb}
          />
        </div>
      </div>
      {!isNarrow && !flight && <MascotPeek isPanelOpen={open} />}
    </>
  )
}
