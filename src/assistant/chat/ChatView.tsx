/*
 * Renders the conversation with the assistant from the shared chat state. An empty conversation
 * gets a greeting and starter chips, chosen by whether the seller has a shop. Chips carry action
 * codes and hand them to the assistant's `run`, so a starter question and an action offered in an
 * answer take the same path. While a reply is awaited, animated dots close the list.
 */
import { FileText } from 'lucide-react'
import { canDo, canSeePage, isFieldHidden } from '@/core/rights'
import { Bubble } from '@/ui_kit/Bubble'
import type { AssistantAction } from '../advice'
import { useAssistant } from '../widget/useAssistant'
import type { AssistantMessage } from './useChat'
import './chat.css'

/** `isOpen`: to whom the figures that it asks for are. */
const STARTER_CHIPS_SHOP: (AssistantAction & { isOpen?: () => boolean })[] = [
  {
    label: 'Перевір мій магазин',
    go: 'ask:Зроби повну перевірку мого акаунта: що зламано і що покращити?',
    // One visible page out of the three is enough, or the right to settings. These checks are
    // functions so that rights are read when the chips render, not when the module loads.
    isOpen: () => (['orders', 'chats', 'stock'] as const).some(canSeePage) || canDo('settings'),
  },
  { label: 'Що докупити?', go: 'ask:Що мені терміново докупити?', isOpen: () => canSeePage('stock') },
  {
    label: 'Виручка за тиждень',
    go: 'ask:Яка виручка й прибуток за тиждень проти попереднього тижня?',
    // Both conditions are needed: someone may see the overview page while the revenue figure is
    // hidden from them.
    isOpen: () => canSeePage('overview') && !isFieldHidden('revenue'),
  },
  {
    label: 'Найприбутковіший товар',
    go: 'ask:Який товар найприбутковіший за місяць?',
    isOpen: () => canSeePage('overview') && !isFieldHidden('profit'),
  },
]
const STARTER_CHIPS_NEW: AssistantAction[] = [
  { label: 'Що вміють AI-картки?', go: 'ask:Як ШІ пише опис товару в AI-картках?' },
  { label: 'Як виписати ТТН?', go: 'ask:Як виписати ТТН Нової Пошти прямо із замовлення?' },
]
const BLYMASH = 'Блимаш'
const GREETING_SHOP =
  'Питайте про свої продажі, прибуток, склад — порахую за вашими даними. Або як щось зробити в Kordyx.'
const GREETING_NEW = 'Питайте про Kordyx що завгодно: як підключити магазин, де що знайти, як щось зробити.'

export function ChatView() {
  const { chat, state } = useAssistant()
  return (
    <div className="gb-chat" role="log" aria-label="Розмова з Блимашем">
      {chat.messages.length === 0 && (
        <>
          <Bubble author={BLYMASH} text={state.has?.shop ? GREETING_SHOP : GREETING_NEW} />
          <StarterChips />
        </>
      )}
      {chat.messages.map((message) => (
        <Message key={message.id} message={message} />
      ))}
      {chat.isBusy && <Dots label="Блимаш думає" />}
    </div>
  )
}

/**
 * One message can give two bubbles: its file, always shown as the user's own, and its text. The
 * text bubble is left out only when there is a file and no text. A thumbnail that fails to load is
 * hidden, and the file name below it remains.
 */
function Message({ message: { who, text, file, blocked, actions } }: { message: AssistantMessage }) {
  return (
    <div className="gb-chat" data-blocked={blocked || undefined}>
      {file && (
        <Bubble author="Ви" isOwn>
          {file.thumb && <img src={file.thumb} alt="" onError={({ currentTarget }) => (currentTarget.hidden = true)} />}
          <p>
            {!file.thumb && <FileText size={14} aria-hidden />} {file.name}
          </p>
        </Bubble>
      )}
      {(text || !file) && <Bubble author={who === 'u' ? 'Ви' : BLYMASH} isOwn={who === 'u'} text={text} />}
      {actions && actions.length > 0 && <Chips actions={actions} />}
    </div>
  )
}

/**
 * The dots are bare elements without text, so the label is what a screen reader announces.
 */
export const Dots = ({ label }: { label: string }) => (
  <Bubble author={null}>
    <span className="gb-dots" role="img" aria-label={label}>
      <i />
      <i />
      <i />
    </span>
  </Bubble>
)

/**
 * A chip without an `isOpen` check is shown to everyone with a shop. Sellers without one get the
 * other list unfiltered, as its questions ask for no figures of theirs.
 */
export const StarterChips = () => (
  <Chips
    actions={
      useAssistant().state.has?.shop
        ? STARTER_CHIPS_SHOP.filter(({ isOpen }) => !isOpen || isOpen())
        : STARTER_CHIPS_NEW
    }
  />
)

/**
 * The code is the key as well as the action, so two chips of one message must not share it.
 */
function Chips({ actions }: { actions: AssistantAction[] }) {
  const { run } = useAssistant()
  return (
    <div className="gb-buttons">
      {actions.map(({ label, go }) => (
        <button key={go} type="button" className="gb-chip" onClick={() => run(go)}>
          {label}
        </button>
      ))}
    </div>
  )
}
