// Runs in the buyer's browser, as part of every landing.
const NO_ANSWER = 'Немає звʼязку. Спробуйте ще раз — замовлення не подвоїться.'
/** A network that hangs says nothing for minutes: the buyer would load the page anew, and that form makes a second order. */
const PATIENCE_MS = 20_000
const all = (selector, within = document) => [...within.querySelectorAll(selector)]

function element(tag, textContent, more) {
  return Object.assign(document.createElement(tag), { textContent }, more)
}

/** A field whose value is chosen from Nova Poshta's directory. Editing the text forgets the choice. */
function lookup(form, name, { cityRef = () => '', emptyText, onChange }) {
  const box = form.querySelector(`[data-lookup="${name}"]`)
  const [input, choices] = all('input, .choices', box)
  const chosen = { ref: '', input }
  let asked = 0
  let answered = 0
  /** What Enter takes. */
  let meant
  /** What the text names whole: «Львів», «9». */
  let named

  function take({ ref, name }) {
    asked++
    chosen.ref = ref
    input.value = name
    choices.hidden = true
    onChange?.(ref)
  }
  function choose(one) {
    chosen.ref = one.ref
    input.focus()
    take(one)
  }
  /** Whoever has typed it whole goes on without a look at the list. */
  function leave() {
    choices.hidden = true
    if (named && !chosen.ref && answered === asked) take(named)
  }

  async function search() {
    if (chosen.ref) return
    const turn = ++asked
    const found = await fetch(`/lp/places/${name}?${new URLSearchParams({ q: input.value, city: cityRef() })}`)
      .then((answer) => answer.json())
      .catch(() => ({}))
    if (turn !== asked) return
    answered = turn
    const buttons = (found.items ?? []).map((one) =>
      element('button', one.name, { type: 'button', onclick: () => choose(one) }),
    )
    meant = found.is_first_meant === false ? undefined : buttons[0]
    named = found.named
    const nothing = element('p', found.items ? emptyText() : 'Не вдалося завантажити список. Спробуйте ще раз.')
    choices.replaceChildren(...(buttons.length ? buttons : [nothing]))
    choices.hidden = false
    if (!box.contains(document.activeElement)) leave()
  }

  input.addEventListener('focus', search)
  input.addEventListener('input', () => {
    chosen.ref = ''
    onChange?.('')
    search()
  })
  // Safari gives a pressed button no focus: the list would close before the click.
  choices.addEventListener('mousedown', (event) => event.preventDefault())
  box.addEventListener('focusout', ({ relatedTarget }) => {
    if (!box.contains(relatedTarget)) leave()
  })
  box.addEventListener('keydown', (event) => {
    const stops = [input, ...all('button', choices)]
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const isTakingFirst = event.key === 'Enter' && event.target === input
    if (choices.hidden || !(step || isTakingFirst)) return
    event.preventDefault()
    if (!isTakingFirst) stops[stops.indexOf(event.target) + step]?.focus()
    // What is shown may still belong to the text before.
    else if (answered === asked && input.value.trim()) meant?.click()
  })
  return chosen
}

async function sendOrder(address, order) {
  const request = { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(order) }
  const signal = AbortSignal.timeout?.(PATIENCE_MS)
  try {
    const { number, detail } = await (await fetch(address, { ...request, signal })).json()
    return { number, price: detail?.price, problem: detail?.[0]?.msg ?? detail?.message ?? detail ?? NO_ANSWER }
  } catch {
    return { problem: NO_ANSWER }
  }
}

function showPrice(price) {
  for (const form of forms) form.dataset.price = price
  for (const tag of all('.price')) tag.replaceChildren(element('b', `${price.toLocaleString('uk')} грн`))
}

function takeOrders(form) {
  const [fields, problemLine, button, thanks] = all('fieldset, .problem, .button, .thanks', form)
  const form_key = crypto.getRandomValues(new Uint32Array(4)).join('-')
  const city = lookup(form, 'city', {
    emptyText: () => (city.input.value ? 'Такого міста не знайдено' : 'Введіть перші літери назви'),
    onChange(ref) {
      if (branch.ref) branch.input.value = ''
      branch.ref = ''
      if (ref && document.activeElement === city.input) branch.input.focus()
      // Its number may have been typed before the town was known.
      else if (ref) branch.input.dispatchEvent(new Event('input'))
    },
  })
  const branch = lookup(form, 'branch', {
    cityRef: () => city.ref,
    emptyText: () => (city.ref ? 'Такого відділення не знайдено' : 'Спершу оберіть місто'),
  })

  form.elements.size?.addEventListener('change', ({ target }) => {
    const price = Number(target.selectedOptions[0].dataset.price)
    if (price !== Number(form.dataset.price)) showPrice(price)
  })

  form.addEventListener('submit', async (event) => {
    event.preventDefault()
    const { address } = form.dataset
    problemLine.textContent = address ? '' : 'Це чернетка: замовлення приймає лише опублікована сторінка.'
    if (!address) return
    const label = button.textContent
    button.disabled = true
    button.textContent = 'Надсилаємо…'
    const { number, price, problem } = await sendOrder(address, {
      form_key,
      name: form.elements.buyer.value,
      phone: form.elements.phone.value,
      city_ref: city.ref,
      branch_ref: branch.ref,
      utm_content: new URLSearchParams(location.search).get('utm_content') ?? '',
      shown_price: form.dataset.price,
      size: form.elements.size?.value,
    })
    button.disabled = false
    button.textContent = label
    problemLine.textContent = number ? '' : problem
    if (price) showPrice(price)
    if (!number) return
    thanks.querySelector('b').textContent = number
    fields.hidden = true
    thanks.hidden = false
    thanks.focus()
  })
}

const forms = all('form')
forms.forEach(takeOrders)

// No step in the history: inside the editor's frame it would take the seller's Back.
for (const link of all('a[href="#order"]'))
  link.addEventListener('click', (event) => {
    event.preventDefault()
    document.getElementById('order')?.scrollIntoView({ behavior: 'smooth' })
  })

const slides = document.querySelector('.slides')
for (const [place, thumb] of all('.thumbs button').entries())
  thumb.addEventListener('click', () => slides.scrollTo({ left: place * slides.clientWidth, behavior: 'smooth' }))

// The pinned button would lie over the form that it leads to.
const formWatcher = new IntersectionObserver((changes) => {
  for (const { target, isIntersecting } of changes) target.toggleAttribute('data-in-view', isIntersecting)
})
for (const form of forms) formWatcher.observe(form)
