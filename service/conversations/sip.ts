import { createHash } from 'node:crypto'

/** The little of SIP that a handset's peer needs: its messages as text, and the digest of a registration. */
export interface SipMessage {
  /** Of a request; a response names it in its CSeq. */
  method: string
  /** 0 for a request. */
  status: number
  header: (name: string) => string
  body: string
}

export function parseSip(text: string): SipMessage {
  const end = text.indexOf('\r\n\r\n')
  const [first = '', ...lines] = (end < 0 ? text : text.slice(0, end)).split('\r\n')
  function header(name: string) {
    const line = lines.find((one) => one.toLowerCase().startsWith(`${name.toLowerCase()}:`))
    return line?.slice(name.length + 1).trim() ?? ''
  }
  const status = first.startsWith('SIP/') ? Number(first.split(' ')[1]) : 0
  const method = (status ? header('CSeq').split(' ')[1] : first.split(' ')[0]) ?? ''
  return { method, status, header, body: end < 0 ? '' : text.slice(end + 4) }
}

export function sipText(first: string, headers: Record<string, string>, body = ''): string {
  const lines = Object.entries({ ...headers, 'Content-Length': Buffer.byteLength(body) }).map((pair) => pair.join(': '))
  return [first, ...lines, '', body].join('\r\n')
}

export function sipResponse(to: SipMessage, status: string, headers: Record<string, string> = {}): string {
  const echoed = Object.fromEntries(['Via', 'From', 'To', 'Call-ID', 'CSeq'].map((name) => [name, to.header(name)]))
  return sipText(`SIP/2.0 ${status}`, { ...echoed, ...headers })
}

/** The address between the angle brackets of a header. */
export const uriIn = (header: string) => /<([^>]+)>/.exec(header)?.[1] ?? ''

const md5 = (...parts: string[]) => createHash('md5').update(parts.join(':')).digest('hex')

interface Secret {
  user: string
  realm: string
  password: string
  nonce: string
}
export function knowsPassword(request: SipMessage, { user, realm, password, nonce }: Secret): boolean {
  const said = (name: string) => new RegExp(`\\b${name}="([^"]*)"`).exec(request.header('Authorization'))?.[1] ?? ''
  return said('response') === md5(md5(user, realm, password), nonce, md5(request.method, said('uri')))
}
