import type { RTCSession } from 'jssip/lib/RTCSession'
import { Grid3x3, Mic, MicOff, Phone, PhoneOff } from 'lucide-react'
import { useState } from 'react'
import { useNow } from '@/core/useNow'
import { Button } from '@/ui_kit/Button'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { DIAL_KEYS, formatMmSs, remoteParty } from '../call'
import { refuseInOtherWindows } from '../softphoneState'
import { useRingTone } from './useRingTone'
import '../calls/callCard.css'

export interface ShownCall {
  session: RTCSession
  state: 'ringing' | 'calling' | 'talk'
}

const SIP_CALL_OPTIONS = {
  mediaConstraints: { audio: true, video: false },
  pcConfig: { iceServers: [] },
  sessionTimersExpires: 120,
}

/** The library throws at whatever is asked of a call that has just ended. */
function ifStillOn(work: () => void) {
  try {
    work()
  } catch {}
}
export const answer = (session: RTCSession) => ifStillOn(() => session.answer(SIP_CALL_OPTIONS))

function TalkTime() {
  const [start] = useState(Date.now)
  const seconds = Math.max(0, Math.round((useNow(1000) - start) / 1000))
  return `Розмова · ${formatMmSs(seconds)}`
}

export function CallDialog({ session, state, onGone }: ShownCall & { onGone: () => void }) {
  const { uri, display_name } = session.remote_identity
  const { name, phone } = remoteParty(uri.user, display_name)
  const isRinging = state === 'ringing'
  const [isMuted, setMuted] = useState(false)
  const [hasKeys, setHasKeys] = useState(false)
  useRingTone(isRinging)

  function handleHangUp() {
    ifStillOn(() => session.terminate())
    if (isRinging) refuseInOtherWindows(uri.user)
    onGone()
  }
  function handleMute() {
    if (isMuted) session.unmute({ audio: true })
    else session.mute({ audio: true })
    setMuted(!isMuted)
  }

  return (
    <ThemedPortal>
      <section className="call-card" data-place="top" role="dialog" aria-label="Дзвінок">
        <header>{state === 'talk' ? <TalkTime /> : isRinging ? 'Вхідний дзвінок у браузері' : 'Зʼєднуємо…'}</header>
        <h2>{name || phone || 'Невідомий номер'}</h2>
        {name && <p className="kx-mono">{phone}</p>}
        {hasKeys && !isRinging && (
          <div className="call-card-keys">
            {DIAL_KEYS.map((key) => (
              <Button key={key} onClick={() => ifStillOn(() => session.sendDTMF(key))}>
                {key}
              </Button>
            ))}
          </div>
        )}
        <footer>
          {isRinging ? (
            <Button icon={Phone} data-tone="go" onClick={() => answer(session)}>
              Відповісти
            </Button>
          ) : (
            <>
              <Button
                icon={Grid3x3}
                className="call-card-square"
                aria-label="Клавіатура"
                aria-pressed={hasKeys}
                onClick={() => setHasKeys(!hasKeys)}
              ></Button>
              <Button
                data-tone={isMuted ? 'muted' : undefined}
                aria-label={isMuted ? 'Увімкнути мікрофон' : 'Вимкнути мікрофон'}
                onClick={handleMute}
              >
                {isMuted ? <MicOff size={14} /> : <Mic size={14} />}
                {isMuted ? 'Мікрофон вимкнено' : 'Мікрофон'}
              </Button>
            </>
          )}
          <Button key={String(isRinging)} icon={PhoneOff} data-tone="stop" onClick={handleHangUp}>
            {isRinging ? 'Відхилити' : 'Завершити'}
          </Button>
        </footer>
      </section>
    </ThemedPortal>
  )
}
