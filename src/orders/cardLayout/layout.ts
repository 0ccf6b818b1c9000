/*
 * Defines the blocks of the order card and works out its layouts without touching storage. A
 * stored value of any shape goes through `normalizeOrderCardLayout` first, which makes it a
 * complete layout with every block in its order. The functions that move a block or change its
 * visibility rely on that and return a new layout instead of changing the one they get. Presets
 * are complete layouts too, recognised by comparing their contents.
 */
import type { OrderCardLayout } from '../order'

/**
 * A stored layout with a higher number is set aside whole; one with a lower number or none is
 * still read and fitted.
 */
const ORDER_CARD_LAYOUT_VERSION = 1
/**
 * The sequence matters: it is the usual order, and it decides where a block missing from a stored
 * layout goes in. The block type is derived from it, so a new name here also demands a title
 * below.
 */
const ORDER_CARD_BLOCKS = ['items', 'shipment', 'buyer', 'payment', 'finance', 'labels', 'details'] as const
export type OrderCardBlock = (typeof ORDER_CARD_BLOCKS)[number]
export const ORDER_CARD_BLOCK_TITLES: Readonly<Record<OrderCardBlock, string>> = {
  items: 'Товари',
  shipment: 'Відправлення',
  buyer: 'Покупець',
  payment: 'Оплата',
  finance: 'Фінанси замовлення',
  labels: 'Мітки',
  details: 'Деталі',
}

/** A layout whose blocks are all known: each stands in `order` once. */
export interface CardLayout extends OrderCardLayout {
  /**
   * Hidden blocks stand here as well, so a block shown again returns to its old place.
   */
  order: OrderCardBlock[]
  hidden: OrderCardBlock[]
  collapsed: OrderCardBlock[]
}

/**
 * Copies each list, so that no two layouts share an array.
 */
const makeOrderCardLayout = (
  order: readonly OrderCardBlock[],
  hidden: readonly OrderCardBlock[],
  collapsed: readonly OrderCardBlock[],
): CardLayout => ({
  v: ORDER_CARD_LAYOUT_VERSION,
  order: [...order],
  hidden: [...hidden],
  collapsed: [...collapsed],
})

/**
 * The freeze is shallow: the fields cannot be replaced, but the arrays inside could still be
 * changed. Code that edits a layout has to copy them.
 */
export const DEFAULT_ORDER_CARD_LAYOUT: Readonly<CardLayout> = Object.freeze(
  makeOrderCardLayout(ORDER_CARD_BLOCKS, [], ['finance', 'details']),
)

/**
 * Each preset has to name all the blocks in its order, even those it hides. A normalized layout
 * always has them all and would never match a shorter one.
 */
export const ORDER_CARD_PRESETS = [
  { key: 'standard', label: 'Стандарт', layout: DEFAULT_ORDER_CARD_LAYOUT },
  {
    key: 'warehouse',
    label: 'Склад',
    layout: makeOrderCardLayout(
      ['items', 'shipment', 'labels', 'buyer', 'payment', 'details', 'finance'],
      ['finance'],
      ['buyer', 'payment', 'details'],
    ),
  },
  {
    key: 'manager',
    label: 'Менеджер',
    layout: makeOrderCardLayout(
      ['buyer', 'items', 'shipment', 'payment', 'finance', 'labels', 'details'],
      [],
      ['finance', 'details'],
    ),
  },
  {
    key: 'owner',
    label: 'Власник',
    layout: makeOrderCardLayout(
      ['items', 'finance', 'shipment', 'buyer', 'payment', 'labels', 'details'],
      [],
      ['details'],
    ),
  },
] as const
type OrderCardPresetKey = (typeof ORDER_CARD_PRESETS)[number]['key']

type BlockVisibility = 'show' | 'collapsed' | 'hidden'
export const BLOCK_VISIBILITY_OPTIONS: readonly (readonly [BlockVisibility, string])[] = [
  ['show', 'Показувати'],
  ['collapsed', 'Згорнуто'],
  ['hidden', 'Сховано'],
]

const isBlock = (value: unknown): value is OrderCardBlock => ORDER_CARD_BLOCKS.includes(value as OrderCardBlock)

/** The known blocks of a stored list, each once. */
const sanitizeOrderCardBlocks = (list: unknown): OrderCardBlock[] =>
  Array.isArray(list) ? [...new Set(list.filter(isBlock))] : []

/**
 * Fits a stored layout to the blocks that there are now: one that it does not know yet comes after its neighbour of the
 * usual order, as visible as it usually is. A layout from a later version counts as none.
 */
export function normalizeOrderCardLayout(
  stored: unknown,
  defaults: Readonly<CardLayout> = DEFAULT_ORDER_CARD_LAYOUT,
): CardLayout {
  // The cast checks nothing; it only lets the fields be read as unknown values, and each is tested
  // before use.
  const known = stored as Partial<Record<keyof OrderCardLayout, unknown>> | null | undefined
  const isUsable =
    known &&
    typeof known === 'object' &&
    !Array.isArray(known) &&
    !(typeof known.v === 'number' && known.v > defaults.v)
  if (!isUsable) return { ...makeOrderCardLayout(defaults.order, defaults.hidden, defaults.collapsed), v: defaults.v }

  const order = sanitizeOrderCardBlocks(known.order).filter((block) => defaults.order.includes(block))
  // Missing blocks come in the usual order, so one just inserted can be the neighbour of the next.
  // From buyer, items, labels the steps are: shipment after items, payment after buyer, finance
  // after payment, details after labels. A block with no neighbour before it, such as items, goes
  // to the very start.
  const missing = defaults.order.filter((block) => !order.includes(block))
  for (const block of missing) {
    const before = defaults.order.slice(0, defaults.order.indexOf(block))
    const neighbour = before.findLast((one) => order.includes(one))
    order.splice(neighbour ? order.indexOf(neighbour) + 1 : 0, 0, block)
  }
  // `missing` was worked out before the insertions and still names the added blocks. Whatever the
  // stored lists say about a block absent from the stored order is dropped, and the defaults
  // decide whether it is collapsed.
  const stayed = (list: unknown) => sanitizeOrderCardBlocks(list).filter((block) => !missing.includes(block))
  return {
    v: defaults.v,
    order,
    hidden: stayed(known.hidden),
    collapsed: [...stayed(known.collapsed), ...missing.filter((block) => defaults.collapsed.includes(block))],
  }
}

/**
 * Compares regardless of order. Equal length and one-way membership are enough only because
 * neither list repeats a block.
 */
const sameBlocks = (a: readonly string[], b: readonly string[]) =>
  a.length === b.length && a.every((block) => b.includes(block))
function sameOrderCardLayout(a?: OrderCardLayout | null, b?: OrderCardLayout | null): boolean {
  if (!a || !b) return false
  return a.order.join() === b.order.join() && sameBlocks(a.hidden, b.hidden) && sameBlocks(a.collapsed, b.collapsed)
}
export const orderCardPresetOf = (layout: OrderCardLayout): OrderCardPresetKey | null =>
  ORDER_CARD_PRESETS.find((preset) => sameOrderCardLayout(preset.layout, layout))?.key ?? null

export function orderCardBlockVisibility(layout: OrderCardLayout, block: OrderCardBlock): BlockVisibility {
  // A stored layout may name a block in both lists, and normalizing keeps both; hidden then wins.
  if (layout.hidden.includes(block)) return 'hidden'
  return layout.collapsed.includes(block) ? 'collapsed' : 'show'
}
export function setOrderCardBlockVisibility(
  layout: CardLayout,
  block: OrderCardBlock,
  visibility: BlockVisibility,
): CardLayout {
  // The block is first taken out of both lists and then added to the one chosen, so it cannot end
  // up in both; 'show' adds it to neither. Hiding finance in the usual layout gives hidden finance
  // and collapsed details.
  const listed = (name: 'hidden' | 'collapsed') => [
    ...layout[name].filter((one) => one !== block),
    ...(visibility === name ? [block] : []),
  ]
  return { ...layout, hidden: listed('hidden'), collapsed: listed('collapsed') }
}
export function moveOrderCardBlock(layout: CardLayout, block: OrderCardBlock, step: -1 | 1): CardLayout {
  const from = layout.order.indexOf(block)
  const neighbour = layout.order[from + step]
  // An unknown block has index -1, and a step of 1 would then find the first block as its
  // neighbour, hence the check of `from` itself. Past either end the neighbour is undefined, and
  // the same object is returned.
  if (from < 0 || !neighbour) return layout
  const order = [...layout.order]
  order[from] = neighbour
  order[from + step] = block
  return { ...layout, order }
}
