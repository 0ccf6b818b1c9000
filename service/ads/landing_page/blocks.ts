/*
 * Turns the stored content of a landing section into markup, with one builder for each section
 * type. The content is loosely typed, so the small readers at the top first reduce it to trimmed
 * texts and non-empty cards, and the builders put the results into shared pieces such as the
 * heading and the card. A builder receives the content, the facts of the page and the section
 * itself, whose variant can change the look. Stock, price and photos come from the page facts and
 * not from the content.
 */
import {
  asContent,
  asList,
  galleryPhotos,
  HERO_PHOTOS,
  type LandingSection,
  type SectionContent,
} from '@/ads/landingConfig'
import { isInStock } from '../adProducts'
import type { SectionType } from '../landings/templates'
import { html, type Markup } from './html'
import { icon } from './icons'
import { orderForm } from './orderForm'
import { orderLink, type PageFacts, photoAt, priceTag } from './pageFacts'

/**
 * Anything that is not a string counts as empty, so a number stored in the content shows nothing;
 * it has to be stored as text.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
/** An empty text leaves no empty element behind. */
const line = (tag: string, value: unknown, look = '') =>
  textOf(value) && html`<${tag} class="${look}">${textOf(value)}</${tag}>`
/**
 * A card stays if at least one of its values is a non-blank string, even if that is only its icon
 * key. { title: ' ', text: '' } is dropped here, before the places are counted, so serial numbers
 * have no gaps.
 */
const cardsOf = (value: unknown) =>
  asList(value)
    .map(asContent)
    .filter((card) => Object.values(card).some(textOf))
const textsOf = (value: unknown) => asList(value).map(textOf).filter(Boolean)
/**
 * Places count from 0: place 0 gives "01", place 9 gives "10".
 */
const serial = (place: number) => String(place + 1).padStart(2, '0')

const heading = ({ kicker, title, intro }: SectionContent) =>
  html`<header>${line('p', kicker, 'kicker')}${line('h2', title)}${line('p', intro, 'lead')}</header>`

const card = (mark: unknown, { title, text }: SectionContent) =>
  html`<li class="card">${mark}<div>${line('h3', title)}${line('p', text)}</div></li>`

/**
 * Works on places in the photo list, not on addresses, and leaves the lookup to photoAt. Place 0
 * is falsy, so the first slide alone loads eagerly. Slides and thumbs must keep the same order,
 * because the page script scrolls to a slide by the place of the pressed thumb.
 */
function heroPhotos(page: PageFacts) {
  const places = [...(page.config.photos ?? []).keys()].slice(0, HERO_PHOTOS)
  const thumbs = places.map(
    (place) => html`<button type="button" aria-label="Фото ${place + 1}">${photoAt(page, place)}</button>`,
  )
  return html`<div class="photos">
    <div class="slides">${places.map((place) => photoAt(page, place, place ? 'lazy' : 'eager'))}</div>
    ${places.length > 1 && html`<div class="thumbs">${thumbs}</div>`}
  </div>`
}

/**
 * Gives a falsy value when the product is out of stock or no cutoff is set. The hero then leaves
 * the line out, while delivery falls back to its general text.
 */
const cutoffLine = ({ product, settings: { ship_cutoff } }: PageFacts) =>
  isInStock(product) && ship_cutoff && `Відправимо сьогодні, якщо замовите до ${ship_cutoff}`

function hero(content: SectionContent, page: PageFacts) {
  const figures = cardsOf(content.highlights).map(
    ({ value, unit, label }) => html`<li><b>${textOf(value)} ${line('small', unit)}</b>${textOf(label)}</li>`,
  )
  return html`<div class="pair">${heroPhotos(page)}<div class="pitch">
    ${line('p', content.kicker, 'kicker')}
    <h1>${textOf(content.headline) || page.product.name}</h1>
    ${line('p', content.subheadline, 'lead')}
    <div class="offer">${priceTag(page)}${orderLink(page, textOf(content.cta_text) || undefined)}</div>
    ${line('p', cutoffLine(page), 'cutoff')}
    <ul class="ticks">${textsOf(content.bullets).map((text) => html`<li>${icon('check')}${text}</li>`)}</ul>
    <ul class="figures">${figures}</ul>
  </div></div>`
}

/**
 * The filter can only remove the warranty card, since the other three terms have a text of their
 * own in every case. The "bar" variant shows the cards without a heading.
 */
function delivery(content: SectionContent, page: PageFacts, { variant }: LandingSection) {
  const terms = [
    { key: 'truck', title: 'Нова Пошта', text: cutoffLine(page) || 'У відділення по Україні' },
    { key: 'card', title: 'Оплата при отриманні', text: 'Після огляду посилки' },
    { key: 'return', title: 'Повернення', text: 'Протягом 14 днів' },
    { key: 'shield', title: 'Гарантія', text: page.settings.warranty_text },
  ].filter(({ text }) => text)
  return html`${variant !== 'bar' && heading(content)}<ul class="cards">${terms.map((term) => card(icon(term.key), term))}</ul>`
}

/**
 * A builder answers false when it has nothing to show, and the caller then leaves out the whole
 * section with its wrapper.
 */
type Block = (content: SectionContent, page: PageFacts, section: LandingSection) => Markup | false

export const BLOCKS: Record<SectionType, Block> = {
  hero,
  delivery,
  benefits: (content, _page, { variant }) => {
    // With the "numbers" variant the mark is the card's place; otherwise it is the icon, and an
    // unknown icon key leaves the card without a mark.
    const cards = cardsOf(content.items).map((item, place) =>
      card(variant === 'numbers' ? line('b', serial(place), 'serial') : icon(item.icon), item),
    )
    return html`${heading(content)}<ul class="cards">${cards}</ul>`
  },
  problem_solution: (content) => html`<div class="pair">
      <div class="card">${line('h2', content.problem_title)}${line('p', content.problem)}</div>
      <div class="card">${line('h2', content.solution_title)}${line('p', content.solution)}</div>
    </div>${line('blockquote', content.pull)}`,
  feature: (content, page) =>
    html`<div class="pair">${photoAt(page, content.image)}
      <div>${heading(content)}${line('p', content.text, 'lead')}${line('p', content.fact, 'fact')}</div>
    </div>`,
  gallery: (content, page, section) => {
    // photoAt gives a falsy value for a place without a photo. If no place yields one, the builder
    // answers false, so a heading never stands over an empty wall.
    const photos = galleryPhotos(section, page.config.photos?.length ?? 0).map((place) => photoAt(page, place))
    return photos.some(Boolean) && html`${heading(content)}<div class="wall">${photos}</div>`
  },
  specs: (content) => {
    const rows = cardsOf(content.rows).map(({ k, v }) => html`<div>${line('dt', k)}${line('dd', v)}</div>`)
    return html`<div class="aside">${heading(content)}<dl>${rows}</dl></div>`
  },
  steps: (content) => {
    // The item's own k wins over its place. In a list of three where only the second has k "A",
    // the marks are 01, A, 03.
    const cards = cardsOf(content.items).map((item, place) =>
      card(line('b', textOf(item.k) || serial(place), 'serial'), item),
    )
    return html`${heading(content)}<ol class="cards">${cards}</ol>`
  },
  not_for: (content) =>
    html`<div class="aside">${heading(content)}<ul class="crosses">${textsOf(content.items).map((text) => line('li', text))}</ul></div>`,
  // The heading reads its lead from intro, so the section's text is handed over under that name.
  guarantee: (content, { settings }) =>
    html`${icon('shield')}${heading({ ...content, intro: content.text })}${line('p', settings.warranty_text, 'fact')}`,
  faq: (content) => {
    const answers = cardsOf(content.items).map(
      ({ q, a }) => html`<details><summary>${textOf(q)}</summary>${line('p', a)}</details>`,
    )
    return html`<div class="aside">${heading(content)}<div>${answers}</div></div>`
  },
  order_form: (content, page) => orderForm(page, heading(content), textOf(content.cta_text) || 'Замовити'),
}
