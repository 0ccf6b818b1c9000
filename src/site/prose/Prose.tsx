/*
 * Draws the blocks made by `readBlocks` as React elements. `Prose` fills the settings, reads the
 * text and passes the blocks to `Blocks`, which sends each through `drawBlock`; a method holds
 * blocks of its own, so it comes back to `Blocks`. Marked words inside a line are handled
 * separately by `Inline`. Text reaches the page as React children, so HTML in a source is shown as
 * characters.
 */
import { createElement, Fragment, type ReactNode } from 'react'
import { NEW_TAB } from '../content/links'
import { type Block, type Card, readBlocks } from './blocks'
import { withSettings } from './settings'

/** Pieces of a fixed text have nothing but their place, so they need no keys. */
export const inOrder = (pieces: readonly ReactNode[]) => createElement(Fragment, null, ...pieces)

/**
 * Only addresses beginning with `http` get the `NEW_TAB` attributes; `/blog/` and `mailto:` don't.
 * The remaining props are spread last and win over them.
 */
export const Link = ({ href, ...rest }: { href: string; className?: string; title?: string; children: ReactNode }) => (
  <a href={href} {...(href.startsWith('http') && NEW_TAB)} {...rest} />
)

/**
 * The single capturing group makes `split` keep the marked pieces, at odd places: `a **b** c`
 * gives `a `, `**b**`, ` c`. Another capturing group would break that count. Code is tried first,
 * so stars inside backticks stay as they are.
 */
const MARKED = /(`[^`]+`|\*\*.+?\*\*|\*[^*\s][^*]*\*|\[[^\]]+\]\([^)\s]+\))/

/**
 * Two stars must be tested before one, since `**b**` also starts with `*`.
 */
function markedPiece(piece: string) {
  if (piece.startsWith('`')) return <code>{piece.slice(1, -1)}</code>
  if (piece.startsWith('**')) return <b>{piece.slice(2, -2)}</b>
  if (piece.startsWith('*')) return <i>{piece.slice(1, -1)}</i>
  // What is left is a link: `[в](/blog/)` loses its outer signs and splits into `в` and `/blog/`.
  // The label is not searched for further marks.
  const [label, href = ''] = piece.slice(1, -1).split('](')
  return <Link href={href}>{label}</Link>
}

/** A line with `code`, **bold**, *italics* and [links](/). */
export const Inline = ({ text }: { text: string }) =>
  inOrder(text.split(MARKED).map((piece, at) => (at % 2 ? markedPiece(piece) : piece)))

/**
 * A cell is marked by its first character, which also stays in its text. Other characters give
 * undefined, and React then leaves the attribute out.
 */
const MARKS: Record<string, string> = { '✓': 'yes', '—': 'no', '±': 'partly' }

const item = (text: string) => (
  <li>
    <Inline text={text} />
  </li>
)
const cell = (text: string) => (
  <td data-mark={MARKS[text.charAt(0)]}>
    <Inline text={text} />
  </td>
)
const headCell = (text: string) => <th scope="col">{text}</th>
const tableRow = (cells: readonly string[]) => <tr>{inOrder(cells.map(cell))}</tr>

/**
 * The first row is taken off as the head, whose cells are drawn as plain text without `Inline`.
 */
export const Table = ({ rows: [head = [], ...rows] }: { rows: readonly (readonly string[])[] }) => (
  <div className="table">
    <table>
      <thead>
        <tr>{inOrder(head.map(headCell))}</tr>
      </thead>
      <tbody>{inOrder(rows.map(tableRow))}</tbody>
    </table>
  </div>
)

const side = ([title, ...points]: readonly string[]) => (
  <div>
    <h3>{title}</h3>
    <ul>{inOrder(points.map(item))}</ul>
  </div>
)

/**
 * Without an address the box is a `div`. The text skips `Inline`, so a link written there stays
 * plain and never nests inside the card's own `a`.
 */
function card([title, text, href, above]: Card) {
  const Box = href ? 'a' : 'div'
  return (
    <Box href={href}>
      {above && <span>{above}</span>}
      <b>{title}</b>
      {text && <span>{text}</span>}
    </Box>
  )
}

function drawBlock(block: Block) {
  switch (block.kind) {
    case 'h2':
    case 'h3':
      return <block.kind id={block.id}>{block.text}</block.kind>
    case 'paragraph':
    case 'note':
      return (
        <p className={block.kind === 'note' ? 'note' : undefined}>
          <Inline text={block.text} />
        </p>
      )
    // Code bypasses `Inline`, so backticks and stars in an example are shown unchanged.
    case 'code':
      // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reachable by keyboard
      return <pre tabIndex={0}>{block.text}</pre>
    case 'list':
      return <ul>{inOrder(block.items.map(item))}</ul>
    case 'steps':
      return <ol className="steps">{inOrder(block.items.map(item))}</ol>
    case 'table':
      return <Table rows={block.rows} />
    case 'pair':
      return <div className="pair">{inOrder(block.rows.map(side))}</div>
    case 'cards':
      return <div className="cards">{inOrder(block.cards.map(card))}</div>
    case 'method':
      return (
        <section className="method">
          <h3>
            <span data-verb={block.verb}>{block.verb}</span> <code>{block.path}</code>{' '}
            {block.isWrite && <small>запис</small>}
          </h3>
          <Blocks blocks={block.blocks} />
        </section>
      )
  }
}

export const Blocks = ({ blocks }: { blocks: readonly Block[] }): ReactNode => inOrder(blocks.map(drawBlock))

/** One of the site's own texts, in the markup that `readBlocks` reads. */
export const Prose = ({ source }: { source: string }) => <Blocks blocks={readBlocks(withSettings(source))} />
