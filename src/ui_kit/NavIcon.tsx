/*
 * Draws an icon by its key, and nothing for a name that isn't the table's own, such as an
 * inherited "toString".
 */
import { Box, House, List, Menu, Package, Sparkles } from 'lucide-react'

const ICONS = { home: House, orders: List, cube: Box, box: Package, menu: Menu, sparkles: Sparkles }
export type NavIconName = keyof typeof ICONS

export function NavIcon({ name, size = 20 }: { name: NavIconName; size?: number }) {
  const Icon = Object.hasOwn(ICONS, name) ? ICONS[name] : null
  return Icon && <Icon size={size} strokeWidth={1.4} />
}
