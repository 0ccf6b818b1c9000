import type { UA } from 'jssip'
import type { RTCSession } from 'jssip/lib/RTCSession'
import { errorText, isUnanswered } from '@/core/api/failures'
import { requestSoftphoneAccount } from '../callsData'
import { setSoftphoneWanted, softphoneState, updateSoftphone } from '../softphoneState'

const NO_MEDIA = 'Цей браузер не дає доступ до мікрофона — відкрийте Kordyx у Chrome на компʼютері'
const NO_MICROPHONE =
  'Немає доступу до мікрофона. Натисніть значок налаштувань сайту ліворуч від адреси → «Мікрофон» → «Дозволити», оновіть сторінку й увімкніть ще раз'
const NOT_CONNECTED = 'Viber-телефонію E-chat не підключено (Налаштування → ФОПи)'

const REGISTER_SECONDS = 120
/** The library's own recovery would come back with an old password; ours asks for the account anew. */
const LIBRARY_RECOVERY_SECONDS = 600

const fail = (error: string) => updateSoftphone({ status: 'error', error })

/** Only the permission is wanted here: the microphone is let go at once. */
async function microphoneProblem(): Promise<string | null> {
  if (!navigator.mediaDevices?.getUserMedia) return NO_MEDIA
  try {
    for (const track of (await navigator.mediaDevices.getUserMedia({ audio: true })).getTracks()) track.stop()
    return null
  } catch {
    return NO_MICROPHONE
  }
}

/** Keeps this tab registered at the PBX, and hands on the calls that come. */
export class SoftphoneLine {
  readonly #onCall: (session: RTCSession) => void
  #agent: UA | null = null
  #losses = 0
  #retry: ReturnType<typeof setTimeout> | undefined
  /** Counts every stop: a start that was awaiting something meanwhile goes no further. */
  #turn = 0

  constructor(onCall: (session: RTCSession) => void) {
    this.#onCall = onCall
  }

  async enable(): Promise<boolean> {
    updateSoftphone({ status: 'mic', error: null })
    const turn = this.#turn
    const problem = await microphoneProblem()
    if (turn !== this.#turn) return false
    if (problem) fail(problem)
    else {
      setSoftphoneWanted(true)
      updateSoftphone({ on: true })
      await this.start(true)
    }
    return softphoneState.status !== 'error'
  }
  disable() {
    setSoftphoneWanted(false)
    this.stop()
    this.#losses = 0
    updateSoftphone({ on: false, status: 'off', error: null })
  }

  /** Also ends a call that is on, which frees the microphone. */
  stop() {
    const agent = this.#agent
    this.#turn++
    this.#agent = null
    clearTimeout(this.#retry)
    window.removeEventListener('online', this.#startAnew)
    agent?.stop()
  }

  async start(create: boolean) {
    this.stop()
    const turn = this.#turn
    updateSoftphone({ status: 'connecting', error: null })
    try {
      const account = await requestSoftphoneAccount(create)
      if (turn !== this.#turn) return
      if (!account.available) return updateSoftphone({ status: 'unavailable', error: NOT_CONNECTED })
      if (!account.enabled) return updateSoftphone({ status: 'off' })
      const { UA, WebSocketInterface } = await import('jssip')
      if (turn !== this.#turn) return
      const socket = new WebSocketInterface(account.ws_url)
      socket.via_transport = 'WS'
      this.#run(
        new UA({
          sockets: [socket],
          uri: `sip:${account.extension}@${account.domain}`,
          authorization_user: account.extension,
          password: account.password,
          register: true,
          register_expires: REGISTER_SECONDS,
          session_timers: false,
          connection_recovery_min_interval: LIBRARY_RECOVERY_SECONDS,
          connection_recovery_max_interval: LIBRARY_RECOVERY_SECONDS,
        }),
      )
    } catch (problem) {
      if (turn !== this.#turn) return
      // What has cut the socket cuts this request too, as does a server that a page loaded anew comes too early for.
      if (!create && isUnanswered(problem)) this.#reconnect()
      else fail(errorText(problem))
    }
  }

  #run(agent: UA) {
    const isCurrent = () => this.#agent === agent
    this.#agent = agent
    agent.on('registered', () => {
      if (!isCurrent()) return
      this.#losses = 0
      updateSoftphone({ status: 'ready', error: null })
    })
    agent.on('registrationFailed', ({ response, cause }) => {
      if (!isCurrent()) return
      // Nobody has refused it: after an outage the old socket may still count as open, with nobody at its other end.
      if (response) fail(`Не вдалося зареєструвати трубку: ${cause || 'помилка'}`)
      else this.#reconnect()
    })
    agent.on('disconnected', () => isCurrent() && this.#reconnect())
    agent.on('newRTCSession', ({ originator, session }: { originator: string; session: RTCSession }) => {
      if (originator === 'remote') this.#onCall(session)
    })
    agent.start()
  }

  #reconnect() {
    this.stop()
    this.#losses++
    updateSoftphone({ status: 'connecting', error: null })
    this.#retry = setTimeout(this.#startAnew, Math.min(30_000, 2_000 * this.#losses))
    window.addEventListener('online', this.#startAnew)
  }
  #startAnew = () => void this.start(false)
}
