/*
 * Prepares the text of a Telegram post for a product, typed by hand or written by AI, and
 * publishes it. `caption` is what the field holds and `settled` is the last text that was
 * generated or posted; their difference decides whether closing or generating anew could lose the
 * user's work. Both requests go through one `useWrite`, under separate keys, so their buttons are
 * busy independently while the error is shared.
 */
import { Send, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { pickLang } from '@/core/lang'
import { safePictureSrc } from '@/core/safeLink'
import { Button } from '@/ui_kit/Button'
import { bringIntoView } from '@/ui_kit/bringIntoView'
import { CopyButton } from '@/ui_kit/CopyButton'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { publishToTelegram, writePostCaption } from '../catalogueData'
import { type ManualProductRecord, productName } from '../manualProduct'

const ASK_ANEW = pickLang(
  'Ваш текст буде замінено новим. Продовжити?',
  'Your text will be replaced by a new one. Continue?',
)

export function PublishToTelegramDialog({ product, onClose }: { product: ManualProductRecord; onClose: () => void }) {
  const [caption, setCaption] = useState('')
  /** The text that was posted, or written by the AI: it may go unasked. */
  const [settled, setSettled] = useState('')
  const [isPublished, setPublished] = useState(false)
  const { write, isRunning, error, setError } = useWrite({ otherwise: pickLang('помилка', 'error') })
  // The image is drawn only if the address gives a usable source; the dialog works without one.
  const picture = safePictureSrc(product.image_url)
  // Blank text is nothing to lose. After "abc" was generated, "abc" is settled and "abcd" is
  // unsaved.
  const isUnsaved = caption.trim() !== '' && caption !== settled

  function handleGenerate() {
    if (isUnsaved && !confirm(ASK_ANEW)) return
    // Takes away the note of an earlier success, which would not hold for the new text.
    setPublished(false)
    const generate = async () => {
      const written = await writePostCaption(product)
      if (!written) return
      // What was typed while the answer was on its way stays.
      setCaption((now) => (now === caption ? written : now))
      // Set even when the typed text was kept: the caption then differs from it and still counts
      // as unsaved.
      setSettled(written)
    }
    void write(generate, { key: 'caption' })
  }

  async function handlePost() {
    if (!caption.trim())
      return setError(pickLang('Спершу згенеруй або впиши текст', 'Generate or type the post text first'))
    // Cleared before sending, so a failed second post does not stand beside the success note of
    // the first.
    setPublished(false)
    const isPosted = await write(() => publishToTelegram(product, caption), { key: 'post', ...ONLY_ONCE })
    setPublished(isPosted)
    // This is the caption as it was sent. Anything typed while the request ran differs from it and
    // stays unsaved.
    if (isPosted) setSettled(caption)
  }

  return (
    <Dialog
      icon={Send}
      title={pickLang('Опублікувати товар', 'Publish product')}
      subtitle={productName(product)}
      zIndex={1450}
      isDirty={isUnsaved}
      onClose={onClose}
    >
      <div className="lg-body own-post">
        {picture && <img src={picture} alt="" />}
        <Button icon={Sparkles} disabled={isRunning('caption')} onClick={handleGenerate}>
          {isRunning('caption') ? pickLang('Генерую…', 'Generating…') : pickLang('AI-текст поста', 'AI post caption')}
        </Button>
        <textarea
          className="lg-input"
          aria-label={pickLang('Текст поста', 'Post caption')}
          placeholder={pickLang(
            'Текст поста (згенеруй AI або напиши свій)',
            'Post caption (generate with AI or write your own)',
          )}
          data-kept={!isUnsaved}
          value={caption}
          onChange={({ target }) => setCaption(target.value)}
        />
        <ErrorNote error={error} />
        {isPublished && (
          <Note ref={bringIntoView} tone="positive">
            {pickLang('Опубліковано в Telegram ✓', 'Published to Telegram ✓')}
          </Note>
        )}
      </div>
      <DialogFooter>
        <div className="kx-dialog-aside">
          <CopyButton text={caption} copiedMs={1500} />
        </div>
        <Button size="lg" kind="primary" disabled={isRunning('post') || !caption.trim()} onClick={handlePost}>
          {isRunning('post') ? pickLang('Публікую…', 'Posting…') : pickLang('В Telegram', 'Post to Telegram')}
        </Button>
      </DialogFooter>
    </Dialog>
  )
}
