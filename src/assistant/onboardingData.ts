import { setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import type { OnboardingChange, OnboardingState } from './onboarding'

export const ONBOARDING_ADDRESS = '/api/onboarding/state'

export const useOnboarding = (refreshInterval = 0) =>
  useRead<OnboardingState>(ONBOARDING_ADDRESS, { refreshInterval, revalidateOnFocus: true })

/** A change that fails changes nothing: the step stays, with its buttons. */
export const changeOnboarding = (change: OnboardingChange) =>
  sendJson<OnboardingState>('POST', ONBOARDING_ADDRESS, change).then(
    (state) => setRead(ONBOARDING_ADDRESS, state),
    () => {},
  )
