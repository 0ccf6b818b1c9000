/** A card leads somewhere when it has an address. */
export type Card = readonly [title: string, text: string, href?: string, above?: string]

export type Block =
  | { kind: 'h2' | 'h3'; text: string; id?: string }
  | { kind: 'paragraph' | 'note' | 'code'; text: string }
  | { kind: 'list' | 'steps'; items: readonly string[] }
  /** A table's first row is its head; each row of a pair is one side: its title, then its points. */
  | { kind: 'table' | 'pair'; rows: readonly (readonly string[])[] }
  | { kind: 'cards'; cards: readonly Card[] }
  | { kind: 'method'; verb: string; path: string; isWrite: boolean; blocks: readonly Block[] }

const cellsOf = (line: string) => line.split(' | ').map((cell) => cell.trim())

function readPassage(passage: string): Block {
  const lines = passage.split('\n').map((line) => line.slice(line.indexOf(' ') + 1))
  const [, text = '', id] = /^(.*?)(?: \{#([\w-]+)\})?$/.exec(lines.join(' ')) ?? []
  switch (passage.split(' ', 1)[0]) {
    case '##':
      return { kind: 'h2', text, id }
    case '###':
      return { kind: 'h3', text, id }
    case '>':
      return { kind: 'note', text }
    case '-':
      return { kind: 'list', items: lines }
    case '1.':
      return { kind: 'steps', items: lines }
    case '|':
      return { kind: 'table', rows: lines.map(cellsOf) }
    case '~':
      return { kind: 'pair', rows: lines.map(cellsOf) }
    case '+':
      return { kind: 'cards', cards: lines.map(cellsOf).map(([title = '', words = '', href]) => [title, words, href]) }
    default:
      return { kind: 'paragraph', text: passage }
  }
}

const PASSAGE =
  /^::: (?<verb>[A-Z]+) (?<path>\S+)(?<write> write)?\n(?<inner>[\s\S]*?)\n:::$|^```\n(?<code>[\s\S]*?)\n```$|^.+(?:\n.+)*/gm

/**
 * Reads the site's own texts. Passages are parted by a blank line and told by their first sign: `##` and `###` headings
 * (`{#anchor}` at the end), `-` a list, `1.` steps, `>` a note, `|` a table, `~` a before/after pair, `+` cards, three
 * backticks around code, `::: GET /path` … `:::` around a method of an API.
 */
export function readBlocks(source: string): Block[] {
  return [...source.matchAll(PASSAGE)].map(({ 0: passage, groups = {} }) => {
    const { verb, path = '', write, inner = '', code } = groups
    if (verb) return { kind: 'method', verb, path, isWrite: Boolean(write), blocks: readBlocks(inner) }
    return code ? { kind: 'code', text: code } : readPassage(passage)
  })
}
