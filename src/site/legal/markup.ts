/**
 * Reads the small line markup of the legal texts: `readLine` finds a line's kind by its opening,
 * then `boldPieces` cuts the remaining text at its `**` pairs.
 */
type LineKind = 'h1' | 'h2' | 'h3' | 'item' | 'gap' | 'paragraph'

const OPENINGS = [
  ['### ', 'h3'],
  ['## ', 'h2'],
  ['# ', 'h1'],
  ['- ', 'item'],
] as const

export function readLine(line: string): { kind: LineKind; text: string } {
  for (const [opening, kind] of OPENINGS)
    if (line.startsWith(opening)) return { kind, text: line.slice(opening.length) }
  return line.trim() ? { kind: 'paragraph', text: line } : { kind: 'gap', text: '' }
}

export function boldPieces(text: string): { text: string; isBold: boolean }[] {
  // The capturing group makes `split` keep the bold pieces: "a **b** c" gives "a ", "**b**", " c".
  return text.split(/(\*\*[^*]+\*\*)/).map((piece) => {
    const isBold = piece.startsWith('**') && piece.endsWith('**')
    return { text: isBold ? piece.slice(2, -2) : piece, isBold }
  })
}
