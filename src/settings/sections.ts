import {
  Bell,
  BookOpen,
  Building2,
  CodeXml,
  Gift,
  History,
  type LucideIcon,
  MessageSquareText,
  Palette,
  PhoneCall,
  ShieldCheck,
  Sparkles,
  User,
  Users,
} from 'lucide-react'
import type { ComponentType } from 'react'
import { storedUser } from '@/core/session'
import type { SettingsSectionProps } from '@/core/shell'

interface SettingsSection {
  key: string
  label: string
  Icon: LucideIcon
  /** Never shown to a team member. */
  ownerOnly?: boolean
  /** Shown to a team member who may change settings. */
  needsSettings?: boolean
  load: () => Promise<{ default: ComponentType<SettingsSectionProps> }>
}

/** In the order of the list. */
export const SETTINGS_SECTIONS: SettingsSection[] = [
  { key: 'profile', label: 'Профіль', Icon: User, load: () => import('./profile/ProfileSection') },
  { key: 'security', label: 'Безпека', Icon: ShieldCheck, load: () => import('./profile/SecuritySection') },
  {
    key: 'shops',
    label: 'ФОПи',
    Icon: Building2,
    needsSettings: true,
    load: () => import('@/shops/ShopsSection'),
  },
  { key: 'notify', label: 'Сповіщення', Icon: Bell, load: () => import('@/automations/TelegramAlertsSettings') },
  {
    key: 'templates',
    label: 'Шаблони чатів',
    Icon: MessageSquareText,
    needsSettings: true,
    load: () => import('./texts/ChatTemplatesSection'),
  },
  { key: 'kb', label: 'AI: База знань', Icon: BookOpen, load: () => import('./texts/KnowledgeBaseSection') },
  { key: 'team', label: 'Команда', Icon: Users, ownerOnly: true, load: () => import('./team/TeamSection') },
  { key: 'referral', label: 'Реферали', Icon: Gift, load: () => import('./referral/ReferralSection') },
  {
    key: 'callback',
    label: "Зворотний зв'язок",
    Icon: PhoneCall,
    load: () => import('./callback/CallbackRequestSection'),
  },
  { key: 'journal', label: 'Журнал дій', Icon: History, load: () => import('./journal/ActionLogSection') },
  { key: 'interface', label: 'Інтерфейс', Icon: Palette, load: () => import('./interface/InterfaceSection') },
  {
    key: 'ai_connect',
    label: 'Claude і ChatGPT',
    Icon: Sparkles,
    ownerOnly: true,
    load: () => import('./access/AiConnectSection'),
  },
  {
    key: 'api',
    label: 'API для інтеграторів',
    Icon: CodeXml,
    ownerOnly: true,
    load: () => import('./access/ApiKeysSection'),
  },
]
/** Shown only when the settings are opened on them. */
export const UNLISTED_SECTIONS: Record<string, SettingsSection['load']> = {
  stock_automation: () => import('@/automations/StockAutomationDialog'),
}

/** The list hides what the viewer can't use; the server refuses it by itself. */
export function maySeeSection({ ownerOnly, needsSettings }: SettingsSection): boolean {
  const user = storedUser()
  if (!user?.is_sub) return true
  // A member whose rights were kept before there were actions has never had this one.
  return !ownerOnly && (!needsSettings || user.permissions?.actions?.includes('settings') === true)
}
