/*
 * Gives seeded projects that have a landing and a product a fully written draft, with template and
 * brand chosen by category.
 */
import type { Seed } from '../../core/seed'
import { productOfProject } from '../adFacts'
import { blankLanding, writeLanding } from './writeLanding'

function lookFor(category: string) {
  if (/гаджет/i.test(category)) return { template: 'volt', brand: 'Повний заряд' }
  return /посуд/i.test(category) ? { template: 'craft', brand: 'Тепла хата' } : { template: 'clean', brand: 'Затишно' }
}

export default {
  name: 'landings',
  version: 2,
  accounts: ['owner'],
  after: ['ads'],
  run({ store, now }) {
    for (const project of store.adProject.all()) {
      const landing = store.landing.get(project.id)
      const product = productOfProject(store, project, now)
      if (!landing || !product) continue
      const { template, brand } = lookFor(product.category)
      const draft_config = writeLanding(product, { ...blankLanding(product, template), brand })
      // Draft and published config start out equal; an unpublished landing gets null, so nothing
      // of it counts as published.
      store.landing.put({ ...landing, template, draft_config, config: landing.published_at ? draft_config : null })
    }
  },
} satisfies Seed
