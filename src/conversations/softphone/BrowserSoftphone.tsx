import type { RTCSession } from 'jssip/lib/RTCSession'
import { useEffect, useRef, useState } from 'react'
import { whileBusy } from '@/core/events'
import { REFUSED_CALLER_KEY, SOFTPHONE_FLAG_KEY, softphoneState, updateSoftphone } from '../softphoneState'
import { answer, CallDialog, type ShownCall } from './CallDialog'
import { SoftphoneLine } from './SoftphoneLine'

const BUSY_HERE = 486

function playInto(speaker: HTMLAudioElement | null, connection: RTCPeerConnection) {
  connection.addEventListener('track', ({ streams: [stream] }) => {
    if (!speaker || !stream) return
    speaker.srcObject = stream
    speaker.play().catch(() => {})
  })
}

/** Makes this tab a handset of the seller's Viber telephony, once it is switched on. */
export function BrowserSoftphone() {
  const speaker = useRef<HTMLAudioElement>(null)
  const [call, setCall] = useState<ShownCall | null>(null)

  useEffect(() => {
    let current: RTCSession | null = null

    function take(session: RTCSession) {
      if (current && !current.isEnded()) return session.terminate({ status_code: BUSY_HERE })
      current = session
      if (session.connection) playInto(speaker.current, session.connection)
      else session.on('peerconnection', ({ peerconnection }) => playInto(speaker.current, peerconnection))

      const handleTalk = () => setCall((shown) => (shown?.session === session ? { session, state: 'talk' } : shown))
      session.on('accepted', handleTalk)
      session.on('confirmed', handleTalk)
      const over = new Promise((done) => {
        session.on('ended', done)
        session.on('failed', done)
      })
      void whileBusy(over).then(() => setCall((shown) => (shown?.session === session ? null : shown)))

      const isAskedFor = Date.now() < softphoneState.expectUntil
      softphoneState.expectUntil = 0
      setCall({ session, state: isAskedFor ? 'calling' : 'ringing' })
      if (isAskedFor) answer(session)
    }

    const line = new SoftphoneLine(take)
    updateSoftphone({ enable: () => line.enable(), disable: () => line.disable() })
    if (softphoneState.on) void line.start(false)
    // Switched off or refused in another window: this one would go on ringing.
    const follow = ({ key, newValue }: StorageEvent) => {
      if (key === SOFTPHONE_FLAG_KEY && newValue === null) line.disable()
      const isRefused = key === REFUSED_CALLER_KEY && newValue === current?.remote_identity.uri.user
      if (isRefused && current?.isInProgress()) current.terminate()
    }
    window.addEventListener('storage', follow)
    return () => {
      window.removeEventListener('storage', follow)
      line.stop()
      updateSoftphone({ status: 'off', enable: undefined, disable: undefined })
    }
  }, [])

  return (
    <>
      {/* biome-ignore lint/a11y/useMediaCaption: a live call has no captions */}
      <audio ref={speaker} autoPlay playsInline hidden data-softphone />
      {call && <CallDialog key={call.session.id} {...call} onGone={() => setCall(null)} />}
    </>
  )
}
