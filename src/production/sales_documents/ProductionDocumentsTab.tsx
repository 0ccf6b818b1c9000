/*
 * Lists the sales documents under a filter by kind and opens them or starts new ones. One state
 * value decides which window is up, so the editor and the dialog are never open together. A press
 * on a card and a finished save take the same path: both give an id, and the dialog opens on it.
 */
import { FileText, Plus } from 'lucide-react'
import { useState } from 'react'
import { isoToDmy } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Pill } from '@/ui_kit/Pill'
import { Toolbar } from '@/ui_kit/Screen'
import { DOCUMENT_KIND_KEYS, DOCUMENT_KINDS, type DocumentKind, documentKind } from '../documents'
import { formatUahSign } from '../figures'
import { CardList } from '../pieces'
import type { Made } from '../productionContract'
import { useDocuments } from '../productionData'
import { ProductionDocumentDialog } from './ProductionDocumentDialog'
import { ProductionDocumentEditor } from './ProductionDocumentEditor'

/**
 * The kinds come from the shared key list, so a kind added there gets its filter here too.
 */
const FILTERS = [
  ['all', 'Усі'],
  ...DOCUMENT_KIND_KEYS.map((kind) => [kind, DOCUMENT_KINDS[kind].many] as const),
] as const

export default function ProductionDocumentsTab() {
  const [filter, setFilter] = useState('all')
  // A number is the id of a document to show, a kind is a new document to write, and null is no
  // window.
  const [opened, setOpened] = useState<number | DocumentKind | null>(null)
  const documents = useDocuments(filter)
  // After a save this moves from the editor to the dialog; an answer without an id just closes the
  // editor.
  const open = ({ id }: Made) => setOpened(id ?? null)
  const close = () => setOpened(null)
  // The key on the list makes React mount it anew for each filter, so its inner state does not
  // pass from one kind to another.
  return (
    <>
      <Toolbar className="prod-bar">
        <GlassSeg size="sm" ariaLabel="Вид" options={FILTERS} value={filter} onChange={setFilter} />
        <div className="kx-wrap">
          {DOCUMENT_KIND_KEYS.map((kind, place) => (
            <Button key={kind} icon={Plus} kind={place === 0 ? 'primary' : undefined} onClick={() => setOpened(kind)}>
              {DOCUMENT_KINDS[kind].one}
            </Button>
          ))}
        </div>
      </Toolbar>
      <CardList
        key={filter}
        read={documents}
        icon={FileText}
        empty="Документів ще нема."
        emptyHint="Створи рахунок або видаткову накладну — і друкуй / зберігай у PDF."
        cardOf={({ doc_type, number, buyer_name, total, doc_date }) => ({
          title: (
            <>
              <Pill tone={doc_type === 'waybill' ? 'info' : 'accent'}>
                {DOCUMENT_KINDS[documentKind(doc_type)].label}
              </Pill>{' '}
              №&nbsp;<code>{number}</code>
            </>
          ),
          text: buyer_name || '—',
          figure: formatUahSign(total),
          remark: isoToDmy(doc_date),
        })}
        onOpen={open}
      />
      {typeof opened === 'string' && <ProductionDocumentEditor kind={opened} onSaved={open} onClose={close} />}
      {typeof opened === 'number' && <ProductionDocumentDialog documentId={opened} onClose={close} />}
    </>
  )
}
