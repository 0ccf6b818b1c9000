import { byStatus } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { normKey } from '@/core/format'
import { InlineInput, useInlineEdit } from '@/ui_kit/InlineInput'
import { saveTtnName, useTtnNames } from './parcelData'
import './pieces.css'

/** What waybills call an article, edited in place. */
export function TtnNameInline({ sku }: { sku: string | null | undefined }) {
  const name = useTtnNames().data?.items[normKey(sku)] ?? ''
  const edit = useInlineEdit()
  const { write } = useWrite({ notice: 'Не збережено', otherwise: byStatus })
  if (!sku?.trim()) return null
  if (edit.isEditing)
    return (
      <InlineInput
        className="kx-input stk-inline stk-ttn-name"
        aria-label="Назва для ТТН"
        placeholder="Назва для ТТН"
        maxLength={90}
        initial={name}
        onSave={(text) => write(() => saveTtnName(sku, text))}
        onClose={edit.close}
      />
    )
  return (
    <button
      ref={edit.opener}
      type="button"
      className="stk-quiet"
      data-dotted={!name || undefined}
      title={
        name
          ? 'Опис посилки в ТТН — натисніть, щоб змінити'
          : 'Коротка назва для ТТН і для пошуку в «Новому замовленні»'
      }
      onClick={(event) => {
        event.stopPropagation()
        edit.open()
      }}
    >
      {name ? `ТТН: ${name}` : 'назва для ТТН'}
    </button>
  )
}
