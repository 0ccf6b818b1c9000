import type { ComponentType } from 'react'

type Load<Props = object> = () => Promise<{ default: ComponentType<Props> }>

/** The faces of the client beside the workspace. Only the one that is shown is loaded. */
export const ROOTS = {
  phone: () => import('@/phone/MobileNativeApp'),
  dropper: () => import('@/dropship/DropPage'),
  landing: () => import('@/site/LandingPage'),
} satisfies Record<string, Load>
export type RootKey = keyof typeof ROOTS | 'workspace'

/** Where a signed-in person lets an outside assistant in. */
export const CONSENT_PAGE: Load = () => import('@/settings/OAuthConsentPage')

/** A page of experiments with pictures in space. */
export const EXPERIMENT_PAGE: Load = () => import('@/site/ExperimentPage')
