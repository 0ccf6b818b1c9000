import { whileBusy } from '@/core/events'
import type { Builder, HeldCard } from '../builder/Builder'
import { scrapeProduct, writeListing } from '../builder/builderData'
import { wholeListing } from '../builder/builderState'
import { mayLeaveCard, saveToDrafts } from '../builder/saveToDrafts'
import { downscaleToJpeg } from '../photos/photoActions'

export async function loadProductByLink(builder: Builder) {
  const url = builder.state.url.trim()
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

export function generateListingText(builder: Builder) {
  const write = async (card: HeldCard): Promise<void> => {
    const { scraped, images } = builder.state
    if (!scraped) return
    card.set({ isRewriteOffered: false })
    const own = images.filter(({ uploaded }) => uploaded).slice(0, 2)
    const photos = await Promise.all(own.map(({ source }) => downscaleToJpeg(source, 1024, 0.85)))
    const generated = wholeListing(await writeListing(scraped, photos))
    if (!card.isCurrent()) return
    // What was entered by hand meanwhile is what the text is to be about.
    if (builder.state.scraped !== scraped) return write(card)
    card.set({ generated, selectedTitle: 0, isTextUnsaved: true })
    void saveToDrafts(builder, { auto: true })
  }
  void whileBusy(builder.call('gen', write, 'Не вдалося згенерувати опис'))
}

export function resetBuilder(builder: Builder) {
  if (confirm('Скинути все: URL, текст, фото?')) builder.beginCard({ url: '', customPrompt: '' })
}
