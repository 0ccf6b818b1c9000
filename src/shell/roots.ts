import type { ComponentType } from 'react'
import { standIn } from './standin/standIn'

type Load<Props = object> = () => Promise<{ default: ComponentType<Props> }>

/** The faces of the client beside the workspace. Only the one that is shown is loaded. */
export const ROOTS = {
  phone: standIn('Kordyx у телефоні', 'Застосунок ще готується. Поки що відкрийте Kordyx у браузері.'),
  dropper: standIn('Кабінет дропера', 'Тут дропери бачитимуть товари й передаватимуть замовлення.'),
  landing: () => import('./standin/LandingStandIn'),
} satisfies Record<string, Load>
export type RootKey = keyof typeof ROOTS | 'workspace'

/** Where a signed-in person lets an outside assistant in. */
export const CONSENT_PAGE: Load = standIn('Доступ для ШІ-асистента')

/** A page of experiments with pictures in space. */
export const EXPERIMENT_PAGE: Load = standIn('Експеримент')

/** The chat with support, which a blocked account needs as well. */
export const SUPPORT_CHAT: { load?: Load<{ open: boolean; onOpen: () => void; onClose: () => void }> } = {}
