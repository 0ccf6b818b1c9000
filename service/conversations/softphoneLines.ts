import type { WebSocket } from 'ws'

/** Who is connected to the played PBX just now. It lives and ends with the sockets, so none of it is stored. */

export const SIP_PATH = '/api/echat-voip/sip'
/** The socket by which an open /outside page is the buyer's end of the audio. */
export const BUYER_PATH = '/outside/line'

export const sipDomain = (account: number) => `a${account}.pbx.invalid`
export const accountOfDomain = (domain: string) => Number(/^a(\d{1,9})\.pbx\.invalid$/.exec(domain)?.[1] ?? 0)

/** A browser that has proved to know its extension's password. */
export interface Handset {
  account: number
  extension: string
  contact: string
}
export const handsets = new Map<WebSocket, Handset>()
/** Each with its account. */
export const buyerLines = new Map<WebSocket, number>()

/** Of several, the one that was opened last. */
export const buyerLineOf = (account: number) => [...buyerLines].findLast(([, own]) => own === account)?.[0]
export const handsetsOf = (account: number, isWanted: (extension: string) => boolean) =>
  [...handsets].filter(([, one]) => one.account === account && isWanted(one.extension))

export const canRingBrowser = (account: number, extension: string) =>
  Boolean(buyerLineOf(account)) && handsetsOf(account, (one) => one === extension).length > 0
