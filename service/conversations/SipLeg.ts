import type { WebSocket } from 'ws'
import { randomCode } from '../core/secrets'
import { type SipMessage, sipText, uriIn } from './sip'
import { type Handset, sipDomain } from './softphoneLines'

interface Ends {
  call: number
  handset: Handset
  phone: WebSocket
  buyer: WebSocket
  /** The buyer's number in digits, and their name where it is known. */
  number: string
  name: string
}

/** One call as it is offered to one handset. Only the signalling passes here: the audio goes from page to page. */
export class SipLeg {
  readonly id = randomCode()
  readonly ends: Ends
  state: 'preparing' | 'ringing' | 'talking' | 'over' = 'preparing'
  /** CANCEL and the ACK of a refusal belong to the INVITE's transaction. */
  readonly #inviteBranch = randomCode()
  #to: string
  #target: string

  constructor(ends: Ends) {
    const { extension, account, contact } = ends.handset
    this.ends = ends
    this.#to = `<sip:${extension}@${sipDomain(account)}>`
    this.#target = contact
    this.#tellBuyer({ type: 'offer' })
  }

  #tellBuyer(news: { type: 'offer' | 'answer' | 'end'; sdp?: string }) {
    this.ends.buyer.send(JSON.stringify({ ...news, leg: this.id }))
  }
  #request(method: string, branch: string, sdp = '') {
    const { number, name, handset, phone } = this.ends
    const domain = sipDomain(handset.account)
    const headers = {
      Via: `SIP/2.0/WS ${domain};branch=z9hG4bK${branch}`,
      'Max-Forwards': '70',
      From: `"${name.replace(/[^\p{L}\p{N} .ʼ-]/gu, '') || number}" <sip:${number}@${domain}>;tag=${this.id}`,
      To: this.#to,
      'Call-ID': this.id,
      CSeq: `${method === 'BYE' ? 2 : 1} ${method}`,
      ...(sdp && { Contact: `<sip:${number}@${domain};transport=ws>`, 'Content-Type': 'application/sdp' }),
    }
    phone.send(sipText(`${method} ${this.#target} SIP/2.0`, headers, sdp))
  }

  ring(offer: string) {
    if (this.state !== 'preparing') return
    this.state = 'ringing'
    this.#request('INVITE', this.#inviteBranch, offer)
  }
  /** The handset's last word on the INVITE; true when it has taken the call. */
  settle(response: SipMessage): boolean {
    const isTaken = response.status < 300
    this.#to = response.header('To')
    if (isTaken) this.#target = uriIn(response.header('Contact')) || this.#target
    this.#request('ACK', isTaken ? randomCode() : this.#inviteBranch)
    if (isTaken && this.state === 'ringing') this.#tellBuyer({ type: 'answer', sdp: response.body })
    if (isTaken) this.state = 'talking'
    return isTaken
  }
  /** `isByHandset`: it has ended the call itself, and needs no telling. */
  hangUp(isByHandset = false) {
    if (this.state === 'over') return
    if (!isByHandset && this.state === 'ringing') this.#request('CANCEL', this.#inviteBranch)
    if (!isByHandset && this.state === 'talking') this.#request('BYE', randomCode())
    this.state = 'over'
    this.#tellBuyer({ type: 'end' })
  }
}
