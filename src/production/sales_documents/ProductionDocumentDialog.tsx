/*
 * Shows one sales document with its lines and total, and offers to save it as PDF, print it, send
 * it to Вчасно, edit or delete it. The document is read by id, and the actions wait for that read
 * because they stand inside Loaded. Opening a PDF, sending and deleting go through one shared
 * write, so they have a common busy flag and error note. Editing swaps the whole dialog for the
 * editor, while the status check keeps its own state.
 */
import { Download, FileText, Pencil, Printer, Send } from 'lucide-react'
import { useState } from 'react'
import { errorText, isRefusal } from '@/core/api/failures'
import { ONLY_ONCE } from '@/core/api/useWrite'
import { canDo } from '@/core/rights'
import { isoToDmy } from '@/core/time'
import { Button } from '@/ui_kit/Button'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Loaded } from '@/ui_kit/Loaded'
import type { Tone } from '@/ui_kit/Pill'
import { showPdfs } from '@/ui_kit/pdfTabs'
import { DOCUMENT_KINDS, documentKind, type ProductionDocumentRecord } from '../documents'
import { formatQty, formatUahSign } from '../figures'
import { Rows, Toned, TotalBox } from '../pieces'
import { printHtml } from '../printDocument'
import {
  deleteDocument,
  readDocumentPdf,
  readVchasnoStatus,
  sendToVchasno,
  useDocument,
  useProductionWrite,
} from '../productionData'
import { ProductionDocumentEditor } from './ProductionDocumentEditor'

const titleOf = ({ doc_type, number }: ProductionDocumentRecord) =>
  `${DOCUMENT_KINDS[documentKind(doc_type)].title} № ${number}`

/**
 * The id alone comes from the caller, so title and subtitle fall back to placeholders until the
 * record has been read.
 */
export function ProductionDocumentDialog({ documentId, onClose }: { documentId: number; onClose: () => void }) {
  const read = useDocument(documentId)
  const known = read.data
  const [isEditing, setEditing] = useState(false)
  const { write, isBusy, error } = useProductionWrite()
  // Serves both saving and cancelling: either way the editor gives place to this dialog, which
  // stays open on the same document.
  const stopEditing = () => setEditing(false)

  // The job carries a function instead of a ready file, so the PDF is requested when showPdfs
  // calls load. The title also names the file, with the kind's title and the number in it.
  function openPdf(document: ProductionDocumentRecord) {
    const title = titleOf(document)
    const job = { title, name: `${title}.pdf`, load: () => readDocumentPdf(documentId) }
    return write(() => showPdfs([job], () => alert('Не вдалося сформувати PDF')))
  }
  function send() {
    if (!confirm('Надіслати документ у Вчасно? Далі підпишеш його КЕП у Вчасно.')) return
    // The success message belongs to the written job itself and comes after the await, so a failed
    // send skips it and goes to the write's error handling.
    const sending = async () => {
      await sendToVchasno(documentId)
      alert('Документ надіслано у Вчасно. Зайди у кабінет Вчасно, щоб підписати КЕП і відправити покупцю.')
    }
    return write(sending, { ...ONLY_ONCE, key: 'vchasno', otherwise: 'Помилка надсилання у Вчасно' })
  }
  async function remove() {
    // The order matters: a declined question stops before anything is deleted, and the dialog
    // closes only when write returns a truthy result. Otherwise it stays open with the error note.
    if (confirm('Видалити документ?') && (await write(() => deleteDocument(documentId)))) onClose()
  }

  // Both conditions are needed, since the editor copies the record into its draft when it mounts
  // and must not start without one.
  if (known && isEditing)
    return (
      <ProductionDocumentEditor
        kind={documentKind(known.doc_type)}
        document={known}
        onSaved={stopEditing}
        onClose={stopEditing}
      />
    )
  return (
    <Dialog
      icon={FileText}
      title={known ? titleOf(known) : 'Документ'}
      subtitle={known ? known.buyer_name || '—' : '…'}
      onClose={onClose}
    >
      <Loaded read={read}>
        {(document) => (
          <>
            <div className="lg-body prod-body">
              <Content document={document} />
              <div className="prod-document-actions">
                <Button icon={Download} size="lg" kind="primary" disabled={isBusy} onClick={() => openPdf(document)}>
                  Скачати PDF
                </Button>
                <Button icon={Printer} size="lg" onClick={() => printHtml(document)}>
                  Друк
                </Button>
                <Button icon={Send} size="lg" disabled={isBusy} onClick={send}>
                  Надіслати у Вчасно (ЕДО)
                </Button>
              </div>
              <VchasnoStatus documentId={documentId} />
              <ErrorNote error={error} />
            </div>
            <DialogFooter>
              <div className="kx-dialog-aside">
                {canDo('stock_edit') && <DeleteButton disabled={isBusy} onClick={remove} />}
              </div>
              <Button icon={Pencil} size="lg" onClick={() => setEditing(true)}>
                Редагувати
              </Button>
            </DialogFooter>
          </>
        )}
      </Loaded>
    </Dialog>
  )
}

/**
 * The lines have no id, so their place serves as the key. Total and its wording are taken from the
 * record as they are, not summed up from the lines shown.
 */
const Content = ({ document }: { document: ProductionDocumentRecord }) => (
  <>
    <p className="prod-quiet">
      {isoToDmy(document.doc_date)} · продавець: {document.seller?.name || '—'}
    </p>
    <Rows>
      {document.items?.map(({ name, qty, unit, sum }, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines are replaced as a whole
        <li key={place}>
          <span>
            {name} · {formatQty(qty)} {unit}
          </span>
          <span>{formatUahSign(sum)}</span>
        </li>
      ))}
    </Rows>
    <TotalBox label="Усього">{formatUahSign(document.total)}</TotalBox>
    <i className="prod-quiet">{document.total_words}</i>
  </>
)

/**
 * The status is asked for by a press, not on opening. Keeping it here lets a failed check show
 * beside its button without touching the dialog's error note.
 */
function VchasnoStatus({ documentId }: { documentId: number }) {
  const [status, setStatus] = useState<{ text: string; tone?: Tone | false }>({ text: '' })
  async function check() {
    // Replaces the whole state, so the colour of an earlier result goes together with its text.
    setStatus({ text: 'Перевіряю…' })
    try {
      const { label, signed, rejected } = await readVchasnoStatus(documentId)
      // Signed is looked at first and wins over rejected. A document that is neither shows its
      // label with the tone false.
      setStatus(signed ? { text: `✓ ${label}`, tone: 'positive' } : { text: label, tone: rejected && 'negative' })
    } catch (problem) {
      // A refusal carries an error text worth showing; any other failure is told as a connection
      // problem.
      setStatus({ text: isRefusal(problem) ? errorText(problem, 'Помилка') : "Помилка зв'язку" })
    }
  }
  return (
    <div className="kx-wrap">
      <Button onClick={check}>Статус у Вчасно</Button>
      <span role="status">
        <Toned tone={status.tone}>{status.text}</Toned>
      </span>
    </div>
  )
}
