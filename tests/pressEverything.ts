import type { Page } from '@playwright/test'
import { settled } from '../scripts/settled.mjs'

/**
 * Presses each kind of control on the page once, and in all that opens: of a list's many rows, two. Fields are filled in
 * before, so that their form can be sent. Gives what the service has refused for want of a right, and after which press.
 */
export async function pressEverything(page: Page): Promise<string[]> {
  // A press may load the page anew, and a dialog may stay whatever it is told: what has been pressed is known then too.
  for (let turn = 0; turn < 10 && !(await pressOn(page).catch(() => false)); turn++) {
    await page.reload()
    await settled(page)
  }
  return page.evaluate(() => JSON.parse(sessionStorage.getItem('refused') ?? '[]'))
}

/** False when a dialog doesn't close. */
const pressOn = (page: Page): Promise<boolean> =>
  page.evaluate(async () => {
    const kept = (key: string): string[] => JSON.parse(sessionStorage.getItem(key) ?? '[]')
    const pressed = new Set(kept('pressed'))
    const refused = kept('refused')
    const keep = () => {
      sessionStorage.setItem('pressed', JSON.stringify([...pressed]))
      sessionStorage.setItem('refused', JSON.stringify(refused))
    }

    let [last, waiting] = ['', 0]
    const send = window.fetch
    window.fetch = async (...request) => {
      const after = last
      waiting++
      try {
        const answer = await send(...request)
        const text = answer.status === 403 ? await answer.clone().text() : ''
        if (text.includes('Немає права')) refused.push(`${after}: ${new URL(answer.url).pathname} ${text}`)
        keep()
        return answer
      } finally {
        waiting--
      }
    }
    const nothing = () => null
    Object.assign(window, { open: nothing, print: nothing, alert: nothing, confirm: () => true, prompt: () => 'Проба' })
    // Behind another tab the page would not be drawn.
    HTMLAnchorElement.prototype.click = nothing

    const pause = (ms: number) => new Promise((over) => setTimeout(over, ms))
    const drawn = () => new Promise((over) => requestAnimationFrame(() => setTimeout(over)))
    async function calm() {
      await drawn()
      for (let turn = 0; turn < 40 && waiting > 0; turn++) await pause(25)
      await drawn()
    }

    const LAYERS = '[aria-modal="true"], [role="menu"], .kx-popover, .kx-order-panel'
    const isShown = (one: Element) => one.checkVisibility({ visibilityProperty: true }) && !one.closest('[inert]')
    const layer = () => [...document.querySelectorAll(LAYERS)].filter(isShown).at(-1)

    // Numbers tell rows apart, not kinds of controls.
    const plain = (text: string | null = '') =>
      (text ?? '')
        .replace(/[\d\s]+/g, ' ')
        .trim()
        .slice(0, 50)
    const nameOf = (one: Element) => plain(one.ariaLabel || one.textContent || one.getAttribute('title'))
    function placeOf(one: Element, root: Element) {
      const path = [plain(root.ariaLabel || root.querySelector('h1, h2, h3')?.textContent)]
      for (let at: Element | null = one; at && at !== root && path.length < 6; at = at.parentElement)
        path.push(`${at.tagName}.${at.classList[0]}`)
      return path.join(' ')
    }

    const CONTROLS = 'button, [role="tab"], [role="menuitem"], summary, tbody tr, input[type="checkbox"]'
    const SWITCHES = '[role="tab"], [role="radio"], [aria-pressed], [aria-current]'
    const ENDS = /^(Видалити|Скасувати|Прибрати|Відвʼязати)/
    const MOST_OF_A_KIND = 8
    const isUsable = (one: HTMLElement) =>
      isShown(one) &&
      !one.matches(':disabled, [aria-disabled="true"]') &&
      !/^(Вийти|Закрити)/.test(nameOf(one)) &&
      (one.tagName !== 'TR' || getComputedStyle(one).cursor === 'pointer')
    const born = new WeakMap<Element, number>()
    /** What the last press has brought goes first: the next tab would take it away. */
    function nextIn(root: Element): HTMLElement | undefined {
      const found = [...root.querySelectorAll<HTMLElement>(CONTROLS)].filter(isUsable)
      const kinds = new Map<string, number>()
      for (const one of found) {
        if (!born.has(one)) born.set(one, pressed.size)
        kinds.set(placeOf(one, root), (kinds.get(placeOf(one, root)) ?? 0) + 1)
      }
      const isLast = (one: Element) => one.matches(SWITCHES) || ENDS.test(nameOf(one))
      const rank = (one: Element) => (born.get(one) ?? 0) - (isLast(one) ? 0.5 : 0)
      return found
        .sort((a, b) => rank(b) - rank(a))
        .find((one) => {
          const place = placeOf(one, root)
          const isRow = (kinds.get(place) ?? 0) > MOST_OF_A_KIND && !one.closest('[role="menu"]')
          const key = `${place}: ${isRow ? Number(pressed.has(`${place}: 0`)) : nameOf(one)}`
          return pressed.size !== pressed.add(key).size
        })
    }

    const TEXTS: Record<string, string> = { date: '2030-03-07', time: '07:07', email: 'a@b.ua', tel: '0671234567' }
    for (const kind of ['number', 'numeric', 'decimal']) TEXTS[kind] = '3'
    const filled = new WeakSet<Element>()
    function fill(root: Element) {
      for (const one of root.querySelectorAll<HTMLInputElement>('input, textarea, select')) {
        const kind = one.type === 'text' ? one.inputMode : one.type
        const isFigure = TEXTS[kind] === '3'
        if (filled.has(one) || (one.value && !isFigure) || one.matches(':disabled, :read-only, [type="file"]')) continue
        filled.add(one)
        const text = (isFigure && one.value && `${one.value}1`) || (TEXTS[kind] ?? 'Проба')
        Object.getOwnPropertyDescriptor(Object.getPrototypeOf(one), 'value')?.set?.call(one, text)
        one.dispatchEvent(new Event('input', { bubbles: true }))
      }
    }

    const start = location.hash
    for (;;) {
      if (!location.hash.startsWith(start)) {
        location.hash = start
        await calm()
      }
      const open = layer()
      if (open) fill(open)
      await drawn()
      const control = nextIn(open ?? document.querySelector('[data-page]') ?? document.body)
      if (control) {
        last = nameOf(control)
        keep()
        control.click()
        await calm()
      } else if (!open) return true
      else {
        window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
        await calm()
        await pause(200)
        if (layer() === open) return false
      }
    }
  })
