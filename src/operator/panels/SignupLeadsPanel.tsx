/*
 * Gathers the people worth a call into four tabs, one for each kind of lead, inside a fold. The
 * chosen tab is stored and picked up again on the next mount. The lists come from one read;
 * shownLeads cuts and orders the current one with the help of ranks, and SignupLeadRow draws each
 * lead.
 */
import { PhoneCall } from 'lucide-react'
import { useState } from 'react'
import { readText, writeText } from '@/core/storage'
import { Fold, PillToggles, UnreadBlock, useKeptFold } from '../consoleParts'
import type { LeadKind, SignupLeadRecord } from '../panelRecords'
import { shownLeads } from './leads'
import { leadsOf, useLeads } from './panelData'
import { SignupLeadRow } from './SignupLeadRow'

/**
 * Sets the order of the tabs and is also the list that a stored tab name is checked against.
 */
const KINDS: LeadKind[] = ['callback', 'stuck', 'contact', 'signup']
/**
 * For each kind, the tab label comes first and the explanation under the tabs second.
 */
const TABS = {
  callback: [
    'Зробіть за мене',
    'Просять налаштувати за них (помічник Блимаш або чат підтримки) — у колонці дати час, на який просили набрати',
  ],
  stuck: [
    'Застрягли',
    'Новачки, що застрягли: за добу не підключили магазин або підключили й 2 дні не заходять. Список нових — щодня о 10:00 у Telegram',
  ],
  contact: ['Заявки з сайту', 'Залишили заявку через форму на сайті — чекають дзвінка'],
  signup: ['Не завершили реєстрацію', 'Почали реєстрацію (імʼя і телефон), але не дійшли до кінця'],
}

export function SignupLeadsPanel({ onUserClick }: { onUserClick: (id: number) => void }) {
  const read = useLeads()
  const fold = useKeptFold('admin_leads_collapsed')
  // A stored value that is absent or no longer a known kind falls back to contact.
  const [kind, setKind] = useState(() => KINDS.find((one) => one === readText('admin_leads_tab2')) ?? 'contact')
  // shownLeads writes into this Map during render, and that causes no new render. It lives in
  // state so that the same Map survives between renders and a lead keeps its place.
  const [ranks, setRanks] = useState(() => new Map<SignupLeadRecord['id'], number>())
  const { data } = read
  if (!data) return <UnreadBlock read={read} what="лідів" />

  const listOf = (one: LeadKind) => leadsOf(data, one)
  // Counters come ready from the server answer and may differ from the list lengths. The fold
  // title shows the sum of all four.
  const todoOf = (one: LeadKind) => data[`todo_${one}`]
  // Hides the panel only when all four lists are empty. One empty tab still shows, with a short
  // text in place of the table.
  if (KINDS.every((one) => listOf(one).length === 0)) return null
  const leads = shownLeads(listOf(kind), kind, ranks)
  // Counts over the full contact list, not over the shortened one that is shown.
  const registered = kind === 'contact' ? listOf(kind).filter(({ user_id }) => user_id).length : 0

  function handleTab(chosen: LeadKind) {
    writeText('admin_leads_tab2', chosen)
    setKind(chosen)
    // A new Map makes the opened tab rank its leads by their present marks, and keeps ids of the
    // previous list from lending their ranks to this one.
    setRanks(new Map())
  }

  return (
    <Fold
      icon={PhoneCall}
      title={`Ліди — кому подзвонити (${KINDS.reduce((sum, one) => sum + todoOf(one), 0)})`}
      {...fold}
    >
      <PillToggles
        value={kind}
        onChange={handleTab}
        options={KINDS.map(
          (one) =>
            [
              one,
              <>
                {TABS[one][0]} {todoOf(one) > 0 && <b data-ink="warning">{todoOf(one)}</b>}
              </>,
            ] as const,
        )}
      />
      <p className="adm-dim">
        {TABS[kind][1]} {registered > 0 && `· зареєструвались у Kordyx: ${registered}`}
      </p>
      {leads.length === 0 ? (
        <p className="adm-dim">Поки порожньо</p>
      ) : (
        <ul className="adm-leads">
          <li className="adm-lead head adm-dim" aria-hidden>
            <span>Хто</span>
            <span>Що хотів · звідки</span>
            <span>Замітка</span>
          </li>
          {leads.map((lead) => (
            <SignupLeadRow key={`${kind} ${lead.id}`} lead={lead} kind={kind} onUserClick={onUserClick} />
          ))}
        </ul>
      )}
    </Fold>
  )
}
