import { escapeHtml } from '@/core/format'
import { redirect } from './answers'
import type { DueCall } from './due'
import { needEntryKey } from './entryKey'
import type { Common, Store } from './facts'
import { field } from './fields'
import { Refusal, refuse } from './refusal'
import { type Route, route } from './route'
import { servicePage } from './servicePage'

interface OutsideField {
  label: string
  initial?: string
  /** Makes it a choice among these. */
  options?: (store: Store) => readonly { value: string | number; label: string }[]
  isLong?: boolean
}

/** Something that a buyer, a bank or a messenger does to an account. */
export interface OutsideForm<Name extends string = string> {
  /** The form is sent to `POST /outside/<key>`, with `account` and its fields. */
  key: string
  title: string
  button: string
  fields: Record<Name, OutsideField>
  /** Markup of its own, at the form's end. */
  html?: (account: number) => string
  /** Says what has happened, leads the browser on to an address, or refuses. */
  act(call: DueCall & { values: Record<Name, string> }): string | { goTo: string }
}

/** For the `outside` of a module. */
export const outsideForm = <Name extends string>(form: OutsideForm<Name>): OutsideForm => form

/** The page with these words beside one of its forms. */
export const outsideAddress = (account: number, form: string, said: string) =>
  `/outside?${new URLSearchParams({ account: String(account), form, said })}#${form}`

const STYLE = `<style>
form.act{margin:12px 0 0;padding:14px 18px;border:1px solid var(--line);border-radius:14px;background:light-dark(#fff,#1b1b22)}
form.act h2{margin:0}label{display:block;margin-top:10px;color:var(--quiet);font-size:13px}
label>*{display:block;box-sizing:border-box;width:100%;margin-top:4px;padding:8px 12px;border:1px solid var(--line);border-radius:10px;background:light-dark(#fff,#1b1b22);color:light-dark(#15140f,#f2f0ea);font:15px/1.5 system-ui,sans-serif}
form.act button{width:auto;margin-top:14px;padding:9px 16px;border:0;border-radius:10px;background:#5b5bd6;color:#fff;font-weight:600}
[role=status]{margin-top:10px;font-weight:600}</style>`

const optionHtml = (value: string | number, label: string, isChosen: boolean) =>
  `<option value="${escapeHtml(String(value))}"${isChosen ? ' selected' : ''}>${escapeHtml(label)}</option>`

function controlHtml(name: string, { initial = '', options, isLong }: OutsideField, store: Store) {
  if (options) {
    const choices = options(store).map(({ value, label }) => optionHtml(value, label, String(value) === initial))
    return `<select name="${name}">${choices.join('')}</select>`
  }
  if (isLong) return `<textarea name="${name}" rows="3">${escapeHtml(initial)}</textarea>`
  return `<input name="${name}" value="${escapeHtml(initial)}">`
}

function formHtml({ key, title, button, fields, html }: OutsideForm, account: number, store: Store, said?: string) {
  const controls = Object.entries(fields).map(
    ([name, one]) => `<label>${escapeHtml(one.label)}${controlHtml(name, one, store)}</label>`,
  )
  return `<form class="act" id="${key}" method="post" action="/outside/${key}" aria-label="${escapeHtml(title)}">
<h2>${escapeHtml(title)}</h2><input type="hidden" name="account" value="${account}">${controls.join('')}
<button>${escapeHtml(button)}</button>${said ? `<p role="status">${escapeHtml(said)}</p>` : ''}${html?.(account) ?? ''}</form>`
}

function accountsHtml(common: Common, chosen: number) {
  const owners = common.account.where('is_sub', false).toSorted((one, other) => one.id - other.id)
  const choices = owners.map(({ id, email }) => optionHtml(id, email, id === chosen))
  return `<form><label>Акаунт<select name="account" onchange="this.form.submit()">${choices.join('')}</select></label></form>`
}

const ownerOf = (common: Common, account: number) =>
  common.account.get(account)?.owner ?? refuse(404, 'Акаунт не знайдено')

const ACCOUNT = field.id().default(1)

const textsOf = (body: object) => Object.fromEntries(Object.entries(body).map(([name, value]) => [name, String(value)]))

function formRoute(form: OutsideForm): Route {
  const texts = Object.fromEntries(Object.keys(form.fields).map((name) => [name, field.text(4_000).default('')]))
  const body = field.object({ ...texts, account: ACCOUNT })
  return route(
    `POST /outside/${form.key}`,
    { right: 'public', body },
    ({ body, headers, common, storeOf, now, at }) => {
      needEntryKey(headers)
      const account = ownerOf(common, body.account)
      const backWith = (said: string) => redirect(outsideAddress(account, form.key, said))
      try {
        const outcome = form.act({ store: storeOf(account), common, now, at, values: textsOf(body) })
        return typeof outcome === 'string' ? backWith(outcome) : redirect(outcome.goTo)
      } catch (problem) {
        // A person reads the refusal beside the form; a program gets it as any other.
        if (!(problem instanceof Refusal) || !headers.accept?.includes('text/html')) throw problem
        throw new Refusal(problem.status, problem.detail, { ...problem.aftermath, answer: backWith(problem.message) })
      }
    },
  )
}

/** The page on which one plays the outside world. */
export function outsideRoutes(forms: readonly OutsideForm[]): Route[] {
  const query = { account: ACCOUNT, form: field.text().optional(), said: field.text(2_000).optional() }
  const page = route('GET /outside', { right: 'public', query }, ({ query, headers, common, storeOf }) => {
    needEntryKey(headers)
    const account = ownerOf(common, query.account)
    const shown = forms.map((form) =>
      formHtml(form, account, storeOf(account), form.key === query.form ? query.said : undefined),
    )
    return servicePage(
      'Зовнішній світ',
      `<p class="quiet">Тут можна побути покупцем, банком чи месенджером. Надіслані листи — у <a href="/outbox">вихідних</a>.</p>
${accountsHtml(common, account)}${shown.join('')}${STYLE}`,
    )
  })
  return [page, ...forms.map(formRoute)]
}
