/*
 * Button that sends the buyer of a chat thread one photo or file. The chosen file passes three
 * steps in order: fitted brings it within the channel's rules or throws, isMeant asks for a yes,
 * and sendReplyFile sends it; a failure on the way reaches onError as text. For a channel without
 * file rules no chooser opens, and a press only tells why.
 */
import { Paperclip } from 'lucide-react'
import type { CSSProperties } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { askFirst } from '@/core/askFirst'
import { whileBusy } from '@/core/events'
import { pickLang } from '@/core/lang'
import { Button } from '@/ui_kit/Button'
import { useFileChooser } from '@/ui_kit/FileButton'
import {
  CHAT_FILE_RULES,
  type ChatFileRules,
  isHeic,
  isPhoto,
  kindRefusal,
  noFilesText,
  sizeLimit,
  sizeRefusal,
} from './attachments'
import { chatErrorText } from './chatsData'
import { WINDOW_CLOSED_TEXT } from './instagram'
import { sendReplyFile } from './replies'
import './attachments.css'

const HEIC_TEXT = pickLang(
  'Не вдалося перетворити фото HEIC — оберіть JPEG або PNG',
  'Could not convert HEIC photo — choose JPEG or PNG',
)

/** The file as the channel takes it; throws why it does not. */
async function fitted(chosen: File, rules: ChatFileRules): Promise<File> {
  // Comes first, so that a file of a kind the channel refuses is not converted for nothing.
  const wrongKind = kindRefusal(rules, chosen)
  if (wrongKind) throw new Error(wrongKind)
  const limit = sizeLimit(rules, chosen)
  // HEIC is converted whatever its size, another photo only when it is over the limit: with a
  // limit of 8 MB a JPEG of 3 MB goes out untouched and one of 12 MB is recompressed. Files that
  // are not photos are left alone.
  const needsJpeg = isHeic(chosen) || (isPhoto(chosen) && chosen.size > limit)
  // The converter is loaded only when a file needs it. If it gives nothing, the chosen file is
  // taken further and judged below.
  const jpeg = needsJpeg && (await (await import('@/core/recompressToJpeg')).recompressToJpeg(chosen, limit))
  const file = jpeg || chosen
  // A file that is still HEIC here was not converted, so the advice is to choose another format,
  // whatever its size.
  const refusal = isHeic(file) ? HEIC_TEXT : sizeRefusal(rules, file)
  if (refusal) throw new Error(refusal)
  return file
}

/** It would be with the buyer for good, and may be the wrong one: names in a phone's gallery tell nothing. */
async function isMeant(file: File): Promise<boolean> {
  const picture = isPhoto(file) ? URL.createObjectURL(file) : undefined
  const title = pickLang(`Надіслати «${file.name}» покупцю?`, `Send “${file.name}” to the buyer?`)
  try {
    // The await is needed: without it the finally block would run, and revoke the picture, while
    // the question is still open.
    return await askFirst({ title, picture, verb: pickLang('Надіслати', 'Send') })
  } finally {
    // An object URL holds on to the file until it is revoked, so this runs after a yes, a no and a
    // failure alike.
    if (picture) URL.revokeObjectURL(picture)
  }
}

/**
 * Missing rules outweigh a closed window, since a channel that takes no files would not take them
 * in an open one either.
 */
function titleOf(channel: string, rules: ChatFileRules | undefined, isDisabled: boolean) {
  if (!rules) return noFilesText(channel)
  if (isDisabled) return WINDOW_CLOSED_TEXT
  return pickLang(`Надіслати фото або файл (${rules.hint})`, `Send a photo or file (${rules.hint})`)
}

interface Props {
  threadId: number
  /** As `fileChannelOf` names it. */
  marketplace: string
  disabled?: boolean
  onSent?: () => void
  /** `null` takes the last error away. */
  onError: (text: string | null) => void
  /** Side of the square, in pixels. */
  size?: number
}

export function ChatFileSendButton({ threadId, marketplace, disabled = false, onSent, onError, size }: Props) {
  const { write, isBusy } = useWrite()
  const rules = CHAT_FILE_RULES[marketplace]
  const title = titleOf(marketplace, rules, disabled)

  async function send(chosen: File, fileRules: ChatFileRules) {
    try {
      const file = await fitted(chosen, fileRules)
      // An earlier error goes away once the file fits, even if the question is then answered with
      // no.
      onError(null)
      if (!(await isMeant(file))) return
      await sendReplyFile(threadId, file)
      onSent?.()
    } catch (problem) {
      onError(chatErrorText(problem))
    }
  }
  const chooser = useFileChooser({
    accept: rules?.accept || undefined,
    // send turns its failures into text for onError itself, so the promise that write waits for
    // resolves after a failure too.
    onFile: (file) => rules && void write(() => whileBusy(send(file, rules))),
  })
  // A disabled button gets no clicks, so a channel without rules is only marked with data-useless:
  // the press must still come through to explain itself.
  return (
    <>
      <Button
        className="chat-clip"
        isBusy={isBusy}
        busyLabel="…"
        style={size ? ({ '--side': `${size}px` } as CSSProperties) : undefined}
        data-useless={!rules || undefined}
        aria-label={pickLang('Надіслати фото або файл', 'Send photo or file')}
        title={title}
        disabled={disabled}
        onClick={() => (rules ? chooser.open() : onError(title))}
      >
        {<Paperclip size={16} />}
      </Button>
      {rules && chooser.input}
    </>
  )
}
