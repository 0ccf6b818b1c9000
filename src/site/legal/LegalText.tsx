import { boldPieces, readLine } from './markup'
import './legal.css'

function Line({ line }: { line: string }) {
  const { kind: Kind, text } = readLine(line)
  if (Kind === 'gap') return <div className="legal-gap" />
  if (Kind !== 'item' && Kind !== 'paragraph') return <Kind>{text}</Kind>
  // biome-ignore lint/suspicious/noArrayIndexKey: a fixed text; its pieces have nothing but their place
  const pieces = boldPieces(text).map((piece, at) => (piece.isBold ? <b key={at}>{piece.text}</b> : piece.text))
  return <p className={Kind === 'item' ? 'legal-item' : undefined}>{pieces}</p>
}

export function LegalText({ content }: { content: string }) {
  // biome-ignore lint/suspicious/noArrayIndexKey: a fixed text; its lines have nothing but their place
  const lines = content.split('\n').map((line, at) => <Line key={at} line={line} />)
  return <div className="legal-text">{lines}</div>
}
