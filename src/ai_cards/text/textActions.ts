import { whileBusy } from '@/core/events'
import type { Builder, HeldCard } from '../builder/Builder'
import { scrapeProduct, writeListing } from '../builder/builderData'
import { chosenTitle, wholeListing } from '../builder/builderState'
import { mayLeaveCard, saveToDrafts } from '../builder/saveToDrafts'
import { downscaleToJpeg } from '../photos/photoActions'

const NOT_WRITTEN = 'Не вдалося згенерувати опис'
const ASK_ANEW = 'Опис буде написано заново, і ваші правки пропадуть. Продовжити?'

/** The apps of marketplaces share a link with words around it. */
const linkIn = (text: string) => /https?:\/\/\S+/i.exec(text)?.[0] ?? text.trim()

export async function loadProductByLink(builder: Builder) {
  const url = linkIn(builder.state.url)
  if (!url || builder.state.busy.scrape || !(await mayLeaveCard(builder)) || builder.state.busy.scrape) return
  builder.beginCard({})
  const load = async (card: HeldCard) => {
    // What was entered by hand meanwhile holds, with its photos: neither the answer nor a failure touches it.
    const isEntered = () => builder.state.scraped !== null
    const scraped = await scrapeProduct(url).catch((problem) => {
      if (!isEntered()) throw problem
    })
    if (scraped && !isEntered()) card.set({ scraped })
  }
  void whileBusy(builder.call('scrape', load, 'Не вдалося завантажити товар'))
}

/**
 * Whether the fields for a product without a link may open. Over a card with a text, also one that is only being written,
 * the next product would be written.
 */
export async function mayEnterByHand(builder: Builder) {
  const { state } = builder
  const name = chosenTitle(state) || state.scraped?.title || 'Без назви'
  const question = `Це новий товар? Почнемо для нього нову картку. «Скасувати» — змінити дані «${name}».`
  if (!(state.generated || state.busy.gen) || !confirm(question)) return true
  const mayBegin = await mayLeaveCard(builder)
  const { url, cardUrl } = builder.state
  if (mayBegin) builder.beginCard({ url: url === cardUrl ? '' : url })
  return mayBegin
}

export function generateListingText(builder: Builder) {
  if (builder.state.isTextOwn && !confirm(ASK_ANEW)) return
  const write = async (card: HeldCard): Promise<void> => {
    const { scraped, images, url } = builder.state
    if (!scraped) return
    card.set({ isRewriteOffered: false, cardUrl: url })
    const own = images.filter(({ uploaded }) => uploaded).slice(0, 2)
    const photos = await Promise.all(own.map(({ source }) => downscaleToJpeg(source, 1024, 0.85)))
    const generated = wholeListing(await writeListing(scraped, photos))
    if (!card.isCurrent()) return
    // What was entered by hand meanwhile is what the text is to be about.
    if (builder.state.scraped !== scraped) return write(card)
    if (!generated.description && generated.title_variants.length === 0) throw new Error(NOT_WRITTEN)
    card.set({ generated, selectedTitle: 0, isTextUnsaved: true, isTextOwn: false })
    void saveToDrafts(builder, { auto: true })
  }
  void whileBusy(builder.call('gen', write, NOT_WRITTEN))
}

export function resetBuilder(builder: Builder) {
  if (confirm('Скинути все: URL, текст, фото?')) builder.beginCard({ url: '', customPrompt: '' })
}
