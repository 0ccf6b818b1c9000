/*
 * Starts the gallery page: styles and page-wide helpers are set up first, then React draws the
 * header and the sections. The section list becomes lazy components once, the address may narrow
 * them to one, and the theme class on the outermost element colours them all.
 */
import { lazy, StrictMode, Suspense, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { CurrencyProvider } from '@/core/currencyState'
import { guardDoublePresses } from '@/core/doublePress'
import { selectFigures } from '@/core/fieldEntry'
import { readText, writeText } from '@/core/storage'
import { showQuestions } from '../askInDialog'
import { BrandMark } from '../BrandMark'
import { Button } from '../Button'
import { injectDesignCss } from '../designCss'
import { watchGlass } from '../plainGlass'
import './gallery.css'
import { SECTIONS } from './sections'

/**
 * Made once, outside rendering: a lazy component created during a render would be a new type each
 * time and lose its section's state. Loading begins only when a Body is first drawn, so sections
 * filtered out are never fetched through it.
 */
const BODIES = SECTIONS.map((section) => ({ key: section.key, Body: lazy(section.load) }))
/**
 * With ?only=surfaces just that section is drawn; without the parameter all are, and an unknown
 * key leaves the page empty below its header.
 */
const only = new URLSearchParams(location.search).get('only')

/** Every control of the kit in every state: the place to look at it while changing it. */
function Gallery() {
  const [theme, setTheme] = useState(() => (readText('theme') === 'dark' ? 'dark' : 'light'))
  return (
    <div className={theme === 'dark' ? 'kx-root dark' : 'kx-root'}>
      <header className="gallery-head">
        <BrandMark size={16} />
        <Button
          onClick={() => {
            const next = theme === 'dark' ? 'light' : 'dark'
            // Stored as well as set, because the state's first value is read from storage on the
            // next load.
            writeText('theme', next)
            setTheme(next)
          }}
        >
          {theme === 'dark' ? 'Світла тема' : 'Темна тема'}
        </Button>
      </header>
      <main className="gallery">
        <Suspense>
          {BODIES.filter(({ key }) => !only || key === only).map(({ key, Body }) => (
            <Body key={key} />
          ))}
        </Suspense>
      </main>
    </div>
  )
}

injectDesignCss()
watchGlass()
guardDoublePresses()
showQuestions()
selectFigures()
const root = document.getElementById('root')
if (root)
  createRoot(root).render(
    <StrictMode>
      <CurrencyProvider>
        <Gallery />
      </CurrencyProvider>
    </StrictMode>,
  )
