/*
 * Plays several tabs over one fake localStorage, to check who may write to the single place for a
 * new campaign and what the store answers.
 */
import { expect, test, vi } from 'vitest'
import type { AdCampaignRecord } from '../campaign'
import { type CampaignWizardState, newWizardState, restoredWizardState, wizardStore } from './wizardState'

/**
 * A product is required, because a stored state without one is read back as nothing.
 */
const campaign = (projectId: string, change: Partial<CampaignWizardState> = {}) => ({
  ...newWizardState,
  projectId,
  ...change,
})

test('a new campaign takes the place of none that another tab has begun, and is not called kept then', () => {
  const kept = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
    removeItem: (key: string) => kept.delete(key),
  })
  // The second store is made after this one has written, so it takes that entry for its own and
  // replaces it. This tab then finds foreign content and answers false.
  const tab = wizardStore()
  expect([tab(campaign('1')), tab(campaign('1', { name: 'Літо' }))]).toEqual([true, true])
  expect(wizardStore()(campaign('2'))).toBe(true)
  expect(tab(campaign('1', { name: 'Літо 2' }))).toBe(false)
  expect(wizardStore({ id: 7 } as AdCampaignRecord)(campaign('3'))).toBe(false)
  expect(restoredWizardState()?.projectId).toBe('2')
  // The server has it.
  expect(tab(campaign('1', { campaignId: 8 }))).toBe(true)
})
