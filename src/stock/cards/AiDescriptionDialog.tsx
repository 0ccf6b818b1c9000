import { Pencil, Sparkles } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { errorText, isOffline } from '@/core/api/failures'
import { useWrite } from '@/core/api/useWrite'
import { isSameValue } from '@/core/merged'
import { Button } from '@/ui_kit/Button'
import { TextAreaField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { GlassSeg } from '@/ui_kit/GlassSeg'
import { Note } from '@/ui_kit/Note'
import { changedContent } from '../cardRules'
import type { ListedCard, MarketplaceCardRecord } from '../stock'
import { draftContent, saveContent } from './cardData'
import '../pieces.css'

type Language = 'uk' | 'ru'
const LANGUAGES = [
  ['uk', 'Українською'],
  ['ru', 'Російською'],
] as const
const LANGUAGE_NAMES = { uk: 'Українська', ru: 'Російська' }
const LONGEST_TITLE = 110
const NOT_WRITTEN = 'ШІ не зміг написати опис — спробуйте ще раз'
const ASK_ANEW = 'Теперішній опис буде замінено новим, разом з вашими правками. Продовжити?'
const WRITING_TEXT = 'ШІ вивчає товар і пише опис українською й російською — це до хвилини…'

const failing =
  (otherwise: string, lead = '') =>
  (problem: unknown): never => {
    throw new Error(isOffline(problem) ? 'Немає звʼязку — спробуйте ще раз' : lead + errorText(problem, otherwise))
  }

interface Props {
  card: ListedCard & Partial<MarketplaceCardRecord>
  /** The draft is asked for on opening. */
  ai?: boolean
  onSaved?: () => void
  onClose: () => void
}

/** Name and description of a card at Prom, in both its languages. */
export default function AiDescriptionDialog({ card, ai, onSaved, onClose }: Props) {
  const [language, setLanguage] = useState<Language>('uk')
  const [titles, setTitles] = useState({ uk: card.name_uk || card.name || '', ru: card.name_ru || card.name || '' })
  const [descriptions, setDescriptions] = useState({ uk: '', ru: '' })
  const [opened] = useState(titles)
  /** As the AI wrote them last. */
  const [written, setWritten] = useState(descriptions)
  const [news, setNews] = useState('')
  const { write, isRunning, error } = useWrite()
  const isWriting = isRunning('draft')

  async function draft() {
    const { uk, ru, name_uk, name_ru, old_len } = await draftContent(card).catch(failing(NOT_WRITTEN))
    if (!uk && !ru) throw new Error(NOT_WRITTEN)
    setTitles((typed) => ({ uk: typed.uk || name_uk, ru: typed.ru || name_ru }))
    const next = { uk: uk || descriptions.uk, ru: ru || descriptions.ru }
    setDescriptions(next)
    setWritten(next)
    const before = old_len ? `, було ${old_len}` : ''
    setNews(
      `ШІ написав опис українською й російською (${uk.length} символів${before}). Перегляньте обидві мови й збережіть.`,
    )
  }
  function askForDraft() {
    const hasOwn = Object.values(descriptions).some((text) => text.trim()) && !isSameValue(descriptions, written)
    if (!hasOwn || confirm(ASK_ANEW)) void write(draft, { key: 'draft' })
  }
  const handleOpened = useEffectEvent(() => void (ai && askForDraft()))
  useEffect(() => handleOpened(), [])

  async function save() {
    for (const texts of changedContent(opened, titles, descriptions))
      await saveContent(card, texts).catch(failing('не вдалося зберегти', `${LANGUAGE_NAMES[texts.language]}: `))
    onSaved?.()
  }

  return (
    <FormDialog
      isFinal
      icon={Pencil}
      title="Назва й опис на Prom"
      subtitle={`${card.shop_name || 'Prom'} · товар #${card.product_id}`}
      maxWidth={620}
      submitLabel="Зберегти на Prom"
      canSubmit={!isWriting && titles[language].trim() !== ''}
      isDirty={titles !== opened || Boolean(descriptions.uk || descriptions.ru)}
      error={error}
      onSubmit={() => write(save)}
      onClose={onClose}
    >
      <div className="stk-row" data-wraps>
        <GlassSeg size="sm" ariaLabel="Мова" options={LANGUAGES} value={language} onChange={setLanguage} />
        <Button icon={Sparkles} className="stk-end" isBusy={isWriting} busyLabel="ШІ пише…" onClick={askForDraft}>
          {descriptions.uk ? 'Написати ще раз' : 'Написати опис ШІ'}
        </Button>
      </div>
      <TextField
        label={`Назва · ${titles[language].length}/${LONGEST_TITLE}`}
        maxLength={LONGEST_TITLE}
        value={titles[language]}
        onChange={(text) => setTitles({ ...titles, [language]: text })}
      />
      <TextAreaField
        label="Опис — залиште порожнім, щоб не змінювати"
        placeholder="Новий опис товару (можна з абзацами)"
        rows={descriptions[language] && !isWriting ? 12 : 5}
        disabled={isWriting}
        value={isWriting ? WRITING_TEXT : descriptions[language]}
        onChange={(text) => setDescriptions({ ...descriptions, [language]: text })}
      />
      {news && <Note tone="positive">{news}</Note>}
      <p className="kx-hint">
        Зміниться на Prom одразу{descriptions.uk && descriptions.ru && ' — обидві мови'}. Артикул Prom змінювати не
        дозволяє — лише в кабінеті Prom.
      </p>
    </FormDialog>
  )
}
