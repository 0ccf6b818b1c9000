/*
 * Lists the gallery's sections in the order the page draws them, each with a function that imports
 * its module on demand.
 */
import type { ComponentType } from 'react'

interface GallerySection {
  /**
   * Matched against the address's "only" parameter and used as the React key, so it must be
   * unique.
   */
  key: string
  /**
   * A function, not a promise, so that nothing is fetched until it is called; the module must
   * export its component as default, as React's lazy expects.
   */
  load: () => Promise<{ default: ComponentType }>
}

/** One line per section of the kit's page. */
export const SECTIONS: GallerySection[] = [
  { key: 'tokens', load: () => import('./Tokens') },
  { key: 'buttons', load: () => import('./Buttons') },
  { key: 'fields', load: () => import('./Fields') },
  { key: 'forms', load: () => import('./Forms') },
  { key: 'lists', load: () => import('./Lists') },
  { key: 'choices', load: () => import('./Choices') },
  { key: 'dates', load: () => import('./Dates') },
  { key: 'brands', load: () => import('./Brands') },
  { key: 'surfaces', load: () => import('./Surfaces') },
  { key: 'service', load: () => import('./Service') },
  { key: 'overlays', load: () => import('./Overlays') },
  { key: 'motion', load: () => import('./Motion') },
]
