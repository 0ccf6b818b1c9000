import { inOrder } from '../prose/Prose'
import { boldPieces, readLine } from './markup'

/** The page's title is the first level, so every heading of the document goes one lower. */
const TAGS = { h1: 'h2', h2: 'h3', h3: 'h4', item: 'p', paragraph: 'p' } as const

const piece = ({ text, isBold }: { text: string; isBold: boolean }) => (isBold ? <b>{text}</b> : text)

function line(source: string) {
  const { kind, text } = readLine(source)
  if (kind === 'gap') return null
  const Tag = TAGS[kind]
  return <Tag className={kind === 'item' ? 'item' : undefined}>{inOrder(boldPieces(text).map(piece))}</Tag>
}

export const OfferLines = ({ content }: { content: string }) => inOrder(content.trim().split('\n').map(line))
