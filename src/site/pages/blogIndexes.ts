/*
 * Describes the two blog index pages, Ukrainian and Russian, as data. Their cards are gathered
 * from the written pages when the module loads, so an article joins the index by having a topic
 * and a path in that language.
 */
import { isoToDmy } from '@/core/time'
import type { Block } from '../prose/blocks'
import { type Language, languageOf, type SitePage } from './sitePage'
import { WRITTEN_PAGES } from './writtenPages'

/**
 * `filter` returns a new array, so sorting it leaves `WRITTEN_PAGES` in its order. ISO dates
 * compare correctly as text: "2026-11-03" comes before "2026-10-30", newest first.
 */
function articleCards(language: Language): Block {
  const articles = WRITTEN_PAGES.filter(({ path, topic }) => topic && languageOf(path) === language)
  return {
    kind: 'cards',
    cards: articles
      .sort((one, other) => other.updated.localeCompare(one.updated))
      .map(({ heading, lead, path, updated, topic }) => [heading, lead, path, `${isoToDmy(updated)} · ${topic}`]),
  }
}

const LEAD = {
  uk: 'Практичні статті для продавців Prom і Rozetka: накладні, склад, чеки, ціни й вибір CRM.',
  ru: 'Практические статьи для продавцов Prom и Rozetka: накладные, склад, чеки, цены и выбор CRM.',
}
/**
 * Spread first in each page, so a page can override any of these fields.
 */
const SHARED = { name: 'Блог', heading: 'Блог Kordyx', faq: [] }

/**
 * The `updated` dates are set by hand and don't follow the newest article.
 */
export const BLOG_INDEXES: readonly SitePage[] = [
  {
    ...SHARED,
    path: '/blog/',
    title: 'Блог Kordyx — про продажі на Prom і Rozetka',
    description: LEAD.uk,
    lead: LEAD.uk,
    updated: '2026-10-15',
    isPlain: true,
    robots: 'index, follow, max-image-preview:large',
    blocks: [articleCards('uk')],
  },
  {
    ...SHARED,
    path: '/ru/blog/',
    title: 'Блог Kordyx — о продажах на Prom и Rozetka',
    description: LEAD.ru,
    lead: LEAD.ru,
    updated: '2026-10-30',
    blocks: [{ kind: 'h2', text: 'Статьи' }, articleCards('ru')],
  },
]
