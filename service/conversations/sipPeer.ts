/*
 * Runs the server's end of the browser softphone over WebSockets. Handsets register over SIP,
 * buyers' pages supply the audio description, and a SipLeg joins one handset with one buyer's page
 * for one call. The journal in the store decides which calls exist: follow compares the legs with
 * it after each HTTP response, new socket and registration, while answers and hang-ups from
 * handsets are written back to it. The maps of connected sockets are shared with softphoneLines.
 */
import type { FastifyInstance } from 'fastify'
import { type WebSocket, WebSocketServer } from 'ws'
import { clock } from '../core/clock'
import { hasEntryKey } from '../core/entryKey'
import { type Store, storeOf } from '../core/facts'
import { randomCode, unseal } from '../core/secrets'
import type { Records } from '../core/store'
import { answerCall, type CallFacts, endCall, liveCalls, ringsAt } from './callFacts'
import { callRecord } from './callViews'
import { SipLeg } from './SipLeg'
import { knowsPassword, parseSip, type SipMessage, sipResponse, uriIn } from './sip'
import { accountOfDomain, BUYER_PATH, buyerLineOf, buyerLines, handsets, handsetsOf, SIP_PATH } from './softphoneLines'

/** Plays E-chat's PBX for the softphone: it registers handsets, and offers them the calls of the journal that ring. */
class SipPeer {
  readonly #records: Records
  /**
   * Keyed by the leg's id, which handsets send back as Call-ID. A leg that is over stays here
   * until all legs of its call are, so that #offer does not ring the same handset again.
   */
  readonly #legs = new Map<string, SipLeg>()

  constructor(records: Records) {
    this.#records = records
  }

  #inStore<Result>(account: number, work: (store: Store) => Result) {
    return this.#records.change((open) => work(storeOf(open, account)))
  }
  /**
   * Reads the call afresh and leaves it alone if it is gone or already has an end. That lets #end
   * run for a call that the journal has closed without ending it twice.
   */
  #changeCall({ ends }: SipLeg, change: (store: Store, call: CallFacts, at: string) => unknown) {
    this.#inStore(ends.handset.account, (store) => {
      const call = store.call.get(ends.call)
      if (call && !call.ended_at) change(store, call, clock.now().toISOString())
    })
  }
  /**
   * Calls are looked up in the store of one account, so a call's id identifies it only together
   * with the account.
   */
  #legsOf(call: number, account: number) {
    return [...this.#legs.values()].filter(({ ends }) => ends.call === call && ends.handset.account === account)
  }
  /** The call rings on at its other handsets, and ends with the last of them. */
  #end(leg: SipLeg, isByHandset = false) {
    leg.hangUp(isByHandset)
    const all = this.#legsOf(leg.ends.call, leg.ends.handset.account)
    // With two handsets ringing, the first to decline changes nothing in the journal. When the
    // second is over too, both legs are dropped and the call ends.
    if (all.some(({ state }) => state !== 'over')) return
    for (const { id } of all) this.#legs.delete(id)
    this.#changeCall(leg, endCall)
  }

  /** Brings the handsets in line with the journal, whatever has changed it. */
  follow() {
    // #end may delete legs during this walk; a Map's iterator allows that.
    for (const leg of this.#legs.values()) {
      const call = this.#inStore(leg.ends.handset.account, (store) => store.call.get(leg.ends.call))
      if (!call || call.ended_at) this.#end(leg)
    }
    // Several open pages of one account count once. Accounts without a page are skipped, since a
    // leg needs the buyer's audio.
    for (const account of new Set(buyerLines.values()))
      this.#inStore(account, (store) => {
        for (const call of liveCalls(store)) this.#offer(store, account, call)
      })
  }
  #offer(store: Store, account: number, call: CallFacts) {
    // A call whose script already has an answer time will be taken elsewhere, so it is not offered
    // to browsers.
    const isWaiting = call.provider === 'echat' && !call.answered_at && !call.script?.answers_at
    const buyer = buyerLineOf(account)
    if (!isWaiting || !buyer) return
    const { phone_normalized, customer } = callRecord(store, call)
    const caller = { number: phone_normalized || 'anonymous', name: customer?.name ?? '' }
    // follow runs very often, so handsets that already have a leg for this call must be left out,
    // or each run would add another.
    const offered = this.#legsOf(call.id, account).map(({ ends }) => ends.phone)
    for (const [phone, handset] of handsetsOf(account, (extension) => ringsAt(store, call, extension))) {
      if (offered.includes(phone)) continue
      // The leg starts to ring only when the buyer's page sends its audio description, in
      // hearBuyer.
      const leg = new SipLeg({ call: call.id, handset, phone, buyer, ...caller })
      this.#legs.set(leg.id, leg)
    }
  }

  /**
   * Registration takes two rounds. A request without Authorization gets a 401 with this socket's
   * nonce; the handset then repeats it with a digest made from that nonce and its password.
   */
  #register(socket: WebSocket, request: SipMessage, nonce: string) {
    const [, user = '', realm = ''] = /^sip:(\w+)@([\w.]+)/.exec(uriIn(request.header('To'))) ?? []
    const account = accountOfDomain(realm)
    const challenge = { 'WWW-Authenticate': `Digest realm="${realm}", nonce="${nonce}", algorithm=MD5` }
    if (!request.header('Authorization')) return socket.send(sipResponse(request, '401 Unauthorized', challenge))
    // A domain that cannot be read gives account 0, so no store is opened for it and the answer is
    // 403.
    const known = account > 0 && this.#inStore(account, (store) => store.softphone.find('extension', user))
    if (!known || !knowsPassword(request, { user, realm, nonce, password: unseal(known.password) }))
      return socket.send(sipResponse(request, '403 Forbidden'))
    const contact = request.header('Contact')
    // "expires=0" signs the handset off, while "expires=600" registers it: \b demands that the
    // number end after the 0.
    if (/expires=0\b/.test(contact)) handsets.delete(socket)
    else handsets.set(socket, { account, extension: user, contact: uriIn(contact) })
    socket.send(sipResponse(request, '200 OK', { Contact: contact }))
    // A handset that registers while a call is ringing is offered that call at once.
    this.follow()
  }

  hearHandset(socket: WebSocket, text: string, nonce: string) {
    const message = parseSip(text)
    const found = this.#legs.get(message.header('Call-ID'))
    // A leg counts as found only if the message came over the socket of its own handset; knowing a
    // Call-ID is not enough.
    const leg = found?.ends.phone === socket ? found : undefined
    if (message.status) {
      // Statuses below 200 only report progress, so the leg waits for a final one.
      if (!leg || message.method !== 'INVITE' || message.status < 200) return
      if (!leg.settle(message)) return this.#end(leg, true)
      // The first handset to answer wins: the legs of the others are hung up before its extension
      // is written to the journal.
      for (const other of this.#legsOf(leg.ends.call, leg.ends.handset.account)) if (other !== leg) other.hangUp()
      return this.#changeCall(leg, (store, call, at) => answerCall(store, call, leg.ends.handset.extension, at))
    }
    if (message.method === 'REGISTER') return this.#register(socket, message, nonce)
    // SIP allows no response to an ACK, and without a Via there is nothing to address one by.
    if (!message.header('Via') || message.method === 'ACK') return
    socket.send(sipResponse(message, leg ? '200 OK' : '481 Call Does Not Exist'))
    if (leg && message.method === 'BYE') this.#end(leg, true)
  }
  hearBuyer(socket: WebSocket, text: string) {
    const { leg: id, sdp } = JSON.parse(text)
    const leg = this.#legs.get(id)
    if (leg?.ends.buyer === socket && typeof sdp === 'string') leg.ring(sdp)
  }
  lose(socket: WebSocket) {
    handsets.delete(socket)
    buyerLines.delete(socket)
    // A leg cannot go on without either of its two sockets, so losing one ends it.
    for (const leg of this.#legs.values()) if (leg.ends.phone === socket || leg.ends.buyer === socket) this.#end(leg)
  }
}

/** Whatever comes over a socket, the service goes on. */
function guarded(work: () => void) {
  try {
    work()
  } catch (problem) {
    console.error('The played PBX failed', problem)
  }
}

export function serveSip(app: FastifyInstance, records: Records) {
  const peer = new SipPeer(records)
  // With noServer the library opens no port and waits for handleUpgrade. A message may have 64 KiB
  // at most.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 })

  app.server.on('upgrade', (request, wire, head) => {
    const [path, query] = (request.url ?? '').split('?')
    const account = Number(new URLSearchParams(query).get('account'))
    // A missing account reads as 0 and is turned down. Handsets need no entry key here, because
    // #register asks for their password.
    const isBuyer = path === BUYER_PATH && hasEntryKey(request.headers) && account > 0
    // This cuts every upgrade to a path other than these two, so a new WebSocket path on the same
    // server has to be let through here.
    if (!isBuyer && path !== SIP_PATH) return wire.destroy()

    sockets.handleUpgrade(request, wire, head, (socket) => {
      const nonce = randomCode()
      const hear = (text: string) => (isBuyer ? peer.hearBuyer(socket, text) : peer.hearHandset(socket, text, nonce))
      socket.on('message', (data) => guarded(() => hear(String(data))))
      socket.on('close', () => guarded(() => peer.lose(socket)))
      socket.on('error', () => socket.terminate())
      // The page must be listed before follow runs, or calls that are already ringing would not
      // find it.
      if (isBuyer) buyerLines.set(socket, account)
      guarded(() => peer.follow())
    })
  })
  // Any request may have changed the journal, so the handsets are brought in line after each
  // response.
  app.addHook('onResponse', async () => guarded(() => peer.follow()))
  app.addHook('preClose', async () => {
    // Open sockets would otherwise hold up the closing of the server.
    for (const socket of sockets.clients) socket.terminate()
  })
}
