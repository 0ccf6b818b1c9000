/*
 * Shows the controls that pick one of several options, each kept by its parent: the control gets
 * the current value and reports a new one. GlassTabBar and GlassGridSegment speak in positions
 * within their list, GlassSeg and MarketplaceSwitch in keys. Samples that share a state move
 * together, and those with an empty handler stay as they are.
 */
import { Home, Menu, MessageCircle, Package, ShoppingCart } from 'lucide-react'
import { useState } from 'react'
import { GlassGridSegment } from '../GlassGridSegment'
import { GlassSeg } from '../GlassSeg'
import { GlassTabBar } from '../GlassTabBar'
import { MarketplaceSwitch } from '../MarketplaceSwitch'
import { Section, Show } from './Show'

/**
 * The order matters, because `page` is a position in this list. The segment bar shows the first
 * three entries, so its positions 0 to 2 mean the same pages as in the dock.
 */
const DOCK = [
  { key: 'overview', label: 'Огляд', icon: <Home size={20} /> },
  { key: 'orders', label: 'Замовлення', icon: <ShoppingCart size={20} /> },
  { key: 'stock', label: 'Склад', icon: <Package size={20} /> },
  { key: 'chats', label: 'Чати', icon: <MessageCircle size={20} />, badge: 3 },
  { key: 'more', label: 'Меню', icon: <Menu size={20} /> },
]
/**
 * Each entry is a key, a label and sometimes an icon. `as const` keeps the keys literal, which the
 * type of `state` below is drawn from. The fixed samples take the first three entries, and one of
 * them needs `all` to be among these.
 */
const STATES = [
  ['all', 'Усі'],
  ['new', 'Нові', ShoppingCart],
  ['ready', 'Готові до відправки', Package],
  ['done', 'Виконані'],
  ['back', 'Повернення'],
] as const
/**
 * Each label is its own key, so labels must not repeat, nor contain a comma, which would split
 * them in two.
 */
const TAGS = 'Усі,Нові,Прийняті,Готові до відправки,Відправлені,У дорозі,На відділенні,Отримані,Повернення,Скасовані'
  .split(',')
  .map((label) => ({ key: label, label }))

export default function Choices() {
  const [page, setPage] = useState(1)
  const [state, setState] = useState<(typeof STATES)[number][0]>('new')
  // A position in `TAGS`, counted from 0: 2 is the third label.
  const [tag, setTag] = useState(2)
  // The type is read off the component's own `value` prop, so the state follows when the accepted
  // values change.
  const [marketplace, setMarketplace] = useState<Parameters<typeof MarketplaceSwitch>[0]['value']>('all')
  return (
    <Section title="Вибір одного з кількох">
      <Show name="GlassTabBar dock" wide>
        <GlassTabBar variant="dock" items={DOCK} activeIndex={page} onSelect={setPage} />
      </Show>
      <Show name="GlassTabBar segment" wide>
        <GlassTabBar variant="segment" items={DOCK.slice(0, 3)} activeIndex={page} onSelect={setPage} />
      </Show>
      <Show name="GlassSeg">
        <GlassSeg options={STATES} value={state} onChange={setState} />
      </Show>
      <Show name="GlassSeg sm">
        <GlassSeg options={STATES} value={state} onChange={setState} size="sm" />
      </Show>
      <Show name="нічого не обрано; вибір не приймається">
        <GlassSeg options={STATES.slice(0, 3)} value={null} onChange={() => {}} size="sm" />
        <GlassSeg options={STATES.slice(0, 3)} value="all" onChange={() => {}} size="sm" />
      </Show>
      <Show name="GlassGridSegment" wide>
        <GlassGridSegment items={TAGS} activeIndex={tag} onSelect={setTag} />
      </Show>
      <Show name="MarketplaceSwitch">
        <MarketplaceSwitch value={marketplace} onChange={setMarketplace} screen="orders" onSetPage={() => {}} />
        <MarketplaceSwitch value="prom" onChange={() => {}} screen="stock" onSetPage={() => {}} />
      </Show>
    </Section>
  )
}
