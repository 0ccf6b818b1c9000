/*
 * Reads the onboarding state and sends changes to the same address. A reply with the whole state
 * goes straight into the read's cache, so its readers see it without another request.
 */
import { refreshKeys, setRead, useRead } from '@/core/api/reads'
import { sendJson } from '@/core/api/requests'
import './assistantContract'
import type { OnboardingChange, OnboardingState } from './onboarding'

export const ONBOARDING_ADDRESS = '/api/onboarding/state'

export const useOnboarding = (refreshInterval = 0) =>
  useRead(ONBOARDING_ADDRESS, { refreshInterval, revalidateOnFocus: true })

/**
 * A reply without `eligible` isn't the whole state; storing it would lose the rest, so the state
 * is read anew instead.
 */
const isWhole = (state: Partial<OnboardingState>): state is OnboardingState => state.eligible !== undefined

/** A change that fails changes nothing: the step stays, with its buttons. */
export const changeOnboarding = (change: OnboardingChange) =>
  sendJson('POST', ONBOARDING_ADDRESS, change).then(
    (state): Promise<unknown> =>
      isWhole(state) ? setRead(ONBOARDING_ADDRESS, state) : refreshKeys(ONBOARDING_ADDRESS),
    () => {},
  )
