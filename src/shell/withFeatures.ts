import { type ComponentType, createElement } from 'react'
import type { FeatureEntry } from '@/core/shell'
import { FEATURES } from './features'

type Entries = readonly FeatureEntry[]

const loadFeatureEntries = async (): Promise<Entries> => (await FEATURES.load()).FEATURE_ENTRIES

/** A public page that comes together with props which are loaded beside it. */
export const withProps =
  <Props extends object>(
    load: () => Promise<{ default: ComponentType<Props> }>,
    loadProps: () => Promise<NoInfer<Props>>,
  ) =>
  async () => {
    const [{ default: Page }, props] = await Promise.all([load(), loadProps()])
    return { default: () => createElement(Page, props) }
  }

export const changelogProps = async (): Promise<{ entries?: Entries }> => ({ entries: await loadFeatureEntries() })

/** The landing is whole without its news. */
export const landingProps = async (): Promise<{ newsEntries?: Entries }> => ({
  newsEntries: await loadFeatureEntries().catch(() => []),
})
