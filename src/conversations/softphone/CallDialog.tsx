import type { RTCSession } from 'jssip/lib/RTCSession'
import { Grid3x3, Mic, MicOff, Phone, PhoneOff } from 'lucide-react'
import { useState } from 'react'
import { useNow } from '@/core/useNow'
import { ThemedPortal } from '@/ui_kit/ThemedPortal'
import { DIAL_KEYS, formatMmSs, remoteParty } from '../call'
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
              <button key={key} type="button" className="kx-btn" onClick={() => ifStillOn(() => session.sendDTMF(key))}>
                {key}
              </button>
            ))}
          </div>
        )}
        <footer>
          {isRinging ? (
            <button type="button" className="kx-btn" data-tone="go" onClick={() => answer(session)}>
              <Phone size={14} />
              Відповісти
            </button>
          ) : (
            <>
              <button
                type="button"
                className="kx-btn call-card-square"
                aria-label="Клавіатура"
                aria-pressed={hasKeys}
                onClick={() => setHasKeys(!hasKeys)}
              >
                <Grid3x3 size={14} />
              </button>
              <button
                type="button"
                className="kx-btn"
                data-tone={isMuted ? 'muted' : undefined}
                aria-label={isMuted ? 'Увімкнути мікрофон' : 'Вимкнути мікрофон'}
                onClick={handleMute}
              >
                {isMuted ? <MicOff size={14} /> : <Mic size={14} />}
                {isMuted ? 'Мікрофон вимкнено' : 'Мікрофон'}
              </button>
            </>
          )}
          <button key={String(isRinging)} type="button" className="kx-btn" data-tone="stop" onClick={handleHangUp}>
            <PhoneOff size={14} />
            {isRinging ? 'Відхилити' : 'Завершити'}
          </button>
        </footer>
      </section>
    </ThemedPortal>
  )
}
