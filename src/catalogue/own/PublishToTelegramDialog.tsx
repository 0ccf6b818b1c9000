import { Send, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { pickLang } from '@/core/lang'
import { safePictureSrc } from '@/core/safeLink'
import { Button } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { Dialog, DialogFooter } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { Note } from '@/ui_kit/Note'
import { publishToTelegram, writePostCaption } from '../catalogueData'
import { type ManualProductRecord, productName } from '../manualProduct'

export function PublishToTelegramDialog({ product, onClose }: { product: ManualProductRecord; onClose: () => void }) {
  const [caption, setCaption] = useState('')
  /** What somebody has written, and not posted yet. */
  const [isUnsaved, setUnsaved] = useState(false)
  const [isPublished, setPublished] = useState(false)
  const { write, isRunning, error, setError } = useWrite({ otherwise: pickLang('помилка', 'error') })
  const picture = safePictureSrc(product.image_url)

  function handleGenerate() {
    setPublished(false)
    const generate = async () => {
      const written = await writePostCaption(product)
      // What was typed while the answer was on its way stays.
      setCaption((now) => (now === caption && written ? written : now))
    }
    void write(generate, { key: 'caption' })
  }

  function handleType(text: string) {
    setCaption(text)
    setUnsaved(text.trim() !== '')
  }

  async function handlePost() {
    if (!caption.trim())
      return setError(pickLang('Спершу згенеруй або впиши текст', 'Generate or type the post text first'))
    setPublished(false)
    const isPosted = await write(() => publishToTelegram(product, caption), { key: 'post', ...ONLY_ONCE })
    setPublished(isPosted)
    if (isPosted) setUnsaved(false)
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
          value={caption}
          onChange={({ target }) => handleType(target.value)}
        />
        <ErrorNote error={error} />
        {isPublished && <Note tone="positive">{pickLang('Опубліковано в Telegram ✓', 'Published to Telegram ✓')}</Note>}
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
