import { ChartNoAxesColumn, Menu, MessageCircle, Package, ReceiptText } from 'lucide-react'
import { GlassTabBar } from '@/ui_kit/GlassTabBar'
import { tellNative } from '../native'
import { usePhone } from './phoneContext'

const DOCK_TABS = [
  { key: 'overview', label: 'Огляд', Icon: ChartNoAxesColumn },
  { key: 'orders', label: 'Замовлення', Icon: ReceiptText },
  { key: 'chats', label: 'Чати', Icon: MessageCircle },
  { key: 'stock', label: 'Склад', Icon: Package },
] as const
const MENU = { key: 'settings', label: 'Меню', Icon: Menu }

export function PhoneTabBar() {
  const { perm, theme, tab, setTab, sheets, counters } = usePhone()
  const tabs = DOCK_TABS.filter(({ key }) => perm.can(key))
  const items = [...tabs, MENU].map(({ key, label, Icon }) => ({
    key,
    label,
    icon: <Icon size={22} strokeWidth={1.7} aria-hidden />,
    lensIcon: <Icon size={22} strokeWidth={2.3} aria-hidden />,
    badge: key === 'chats' && Boolean(counters.chats?.unread),
  }))
  function handleSelect(index: number) {
    const chosen = tabs[index]
    if (chosen) setTab(chosen.key)
    else sheets.open('menu', true)
  }
  return (
    <nav className="ph-dock">
      <GlassTabBar
        variant="dock"
        theme={theme}
        items={items}
        activeIndex={sheets.shown.menu ? tabs.length : tabs.findIndex(({ key }) => key === tab)}
        onSelect={handleSelect}
        onPressStart={() => tellNative('Haptics', 'selectionStart')}
        onHoverIndex={() => tellNative('Haptics', 'selectionChanged')}
        onPressEnd={() => tellNative('Haptics', 'selectionEnd')}
      />
    </nav>
  )
}
