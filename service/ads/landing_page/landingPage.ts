/*
 * Builds the whole HTML answer for a landing: theme variables, styles, sections and script in one
 * document, sent with its own security headers. The page facts go through the section builders to
 * make the body, and the body is then wrapped together with the theme of the config. The page for
 * a missing landing takes the same last step, with an almost empty config and status 404.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { contrastRatio, inkOn, mixHexColors } from '@/ads/colors'
import type { LandingConfig } from '@/ads/landingConfig'
import { dotted } from '@/core/format'
import { SpecialAnswer } from '../../core/answers'
import { isSectionType, templateOf } from '../landings/templates'
import { BLOCKS } from './blocks'
import { fontPairOf, fontRules } from './fonts'
import { html, isColor, Markup } from './html'
import { orderLink, type PageFacts, priceTag } from './pageFacts'

/**
 * Read once when the module loads, so a changed style or script file shows only after a restart.
 */
const beside = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8')
const STYLES = ['page.css', 'blocks.css', 'templates.css'].map(beside).join('')
/**
 * The same string is hashed for the policy and written into the page. The browser compares the
 * exact characters between the script tags, so even a space added there would stop the script.
 */
const SCRIPT = beside('page.js')

/** Only our own script runs, whatever a text may smuggle in. */
const POLICY = [
  "default-src 'none'",
  `script-src 'sha256-${createHash('sha256').update(SCRIPT).digest('base64')}'`,
  "style-src 'unsafe-inline'",
  "img-src 'self' data: https: http:",
  "font-src 'self'",
  "connect-src 'self'",
  "form-action 'none'",
  "base-uri 'none'",
  "frame-ancestors 'self'",
].join('; ')

/** The accent as a colour of text: moved towards the ground's opposite until it can be read. */
function readableOn(ground: string, accent: string) {
  // Shares are tried from small to large and the first mix with a contrast of at least 4.5 wins,
  // which keeps the text as near to the accent as the steps allow. If all six fail, the plain ink
  // is used.
  const steps = [0, 0.15, 0.3, 0.45, 0.6, 0.75].map((share) => mixHexColors(accent, inkOn(ground), share))
  return steps.find((color) => contrastRatio(color, ground) >= 4.5) ?? inkOn(ground)
}

/**
 * The result goes into the style element unescaped, so each value is narrowed first: the accent
 * must be a six-digit hex colour, the radius passes through Number, and the font key only selects
 * a listed pair.
 */
function themeRules({ template, theme = {} }: LandingConfig) {
  const usual = templateOf(template).theme
  const accent = theme.accent && isColor(theme.accent) ? theme.accent : usual.accent
  const fonts = fontPairOf(theme.font_pair ?? usual.font_pair)
  const values = {
    accent,
    'on-accent': contrastRatio(accent, '#ffffff') >= 3 ? '#ffffff' : '#000000',
    'accent-on-light': readableOn('#ffffff', accent),
    'accent-on-dark': readableOn('#16171a', accent),
    radius: `${Number(theme.radius ?? usual.radius)}px`,
    headings: fonts.headings[0],
    weight: fonts.headings[1],
    scale: fonts.scale,
    text: fonts.text,
  }
  // The keys become CSS custom properties, for example --on-accent:#ffffff, so renaming one here
  // means renaming it in the style sheets too.
  const declared = Object.entries(values).map(([name, value]) => `--${name}:${value}`)
  return `${fontRules(fonts)}:root{${declared.join(';')}}`
}

/**
 * Styles and script are wrapped in Markup because browsers don't decode entities inside those
 * elements, so escaped quotes would break them. The title and the photo address are escaped as
 * usual.
 */
function documentOf(title: string, config: LandingConfig, body: Markup, status = 200) {
  const { text } = html`<!doctype html><html lang="uk"><head><meta charset="utf-8">
<meta name="viewport" content="width=device-width,initial-scale=1"><meta name="robots" content="noindex">
<title>${title}</title><link rel="icon" href="${config.photos?.[0] ?? 'data:,'}">
<style>${new Markup(themeRules(config) + STYLES)}</style></head>
<body data-template="${templateOf(config.template).key}" data-button="${config.theme?.button}">${body}
<script type="module">${new Markup(SCRIPT)}</script></body></html>`
  return new SpecialAnswer((reply) =>
    reply
      .code(status)
      .type('text/html; charset=utf-8')
      .headers({ 'content-security-policy': POLICY, 'cache-control': 'no-store', 'referrer-policy': 'no-referrer' })
      .send(text),
  )
}

function blocksOf(page: PageFacts) {
  const { tones } = templateOf(page.config.template)
  const shown = (page.config.sections ?? []).filter(({ enabled }) => enabled)
  // Order links point at #order and an id may stand only once in a document, so just the first
  // enabled form gets it. The comparison below is by identity and relies on the same section
  // objects being mapped.
  const firstForm = shown.find(({ type }) => type === 'order_form')
  return shown.map((section) => {
    const { type, variant, tone, content = {} } = section
    if (!isSectionType(type)) return false
    const inner = BLOCKS[type](content, page, section)
    // The section's own tone comes first, then the template's tone for this type, then "plain".
    const look = html`class="${type}" data-variant="${variant}" data-tone="${tone ?? tones[type] ?? 'plain'}"`
    const anchor = section === firstForm && html`id="order"`
    return inner && html`<section ${look} ${anchor}><div class="column">${inner}</div></section>`
  })
}

export function landingPage(page: PageFacts) {
  const { config, product, settings, shop, orderAddress } = page
  const phone = settings.landing_phone && html`<a href="tel:${settings.landing_phone}">${settings.landing_phone}</a>`
  const seller = [shop?.legal_name || shop?.name, shop?.edrpou && `код ${shop.edrpou}`, shop?.legal_address]
  const body = html`
    <p class="banner">Попередній перегляд${!orderAddress && ' · чернетка, замовлень не приймає'}</p>
    <nav class="column"><b>${config.brand?.trim() || product.brand}</b>${phone}${orderLink(page)}</nav>
    <main>${blocksOf(page)}</main>
    <footer class="column"><p>Продавець: ${dotted(...seller)}</p>${phone}</footer>
    <div class="dock">${priceTag(page)}${orderLink(page)}</div>`
  return documentOf(product.name, config, body)
}

const GONE = 'Сторінка недоступна'
export const missingPage = () =>
  documentOf(
    GONE,
    { template: '' },
    html`<main class="gone"><h1>${GONE}</h1><p class="lead">Пропозиція вже не діє або в адресі є помилка.</p></main>`,
    404,
  )
