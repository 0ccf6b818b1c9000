/*
 * Shows the link to the shop's goods feed, to be copied or downloaded as a file. The link is read
 * from the server, passed through safeHref and extended with a brand that the user types. The
 * brand is kept in browser storage and travels inside the address, so a link copied earlier
 * doesn't follow later edits.
 */
import { CodeXml, Download } from 'lucide-react'
import { useState } from 'react'
import { keptKey, userScopedKey } from '@/core/api/browserSession'
import { errorText } from '@/core/api/failures'
import { safeHref } from '@/core/safeLink'
import { useConnectedChannels } from '@/core/shop'
import { readText, writeText } from '@/core/storage'
import { ButtonLink } from '@/ui_kit/Button'
import { CopyField } from '@/ui_kit/CopyField'
import { Dialog } from '@/ui_kit/Dialog'
import { ErrorNote } from '@/ui_kit/ErrorNote'
import { TextField } from '@/ui_kit/Field'
import { Loading } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { isFedByFile } from '../cardPrices'
import { useFeedLink } from './importData'

/** The permanent address under which marketplaces and sites read all goods. */
export default function CatalogFeedDialog({ onClose }: { onClose: () => void }) {
  const { data, error } = useFeedLink()
  // Storage is read once, by the initializer, when the dialog mounts; after that the state is what
  // counts.
  const [brand, setBrand] = useState(() => readText(keptKey('catalog_feed_brand')) ?? '')
  const feed = safeHref(data?.url)
  // A brand of mere spaces leaves the bare address. Encoding keeps characters such as & inside the
  // value: "A&B" becomes brand=A%26B instead of starting a second parameter. The "?" relies on the
  // feed's address having no query of its own.
  const address = feed && brand.trim() ? `${feed}?brand=${encodeURIComponent(brand.trim())}` : feed

  // State and storage keep the text as typed. Trimming happens just in the address, since trimming
  // here would swallow the space between two words while they are being typed.
  function handleBrand(text: string) {
    setBrand(text)
    writeText(userScopedKey('catalog_feed_brand'), text)
  }
  // An address wins over an error, so a failed later read doesn't hide a link that is already
  // known. The download link adds its parameter with & after a brand and with ? without one.
  return (
    <Dialog icon={CodeXml} title="Вигрузка товарів у XML" maxWidth={480} onClose={onClose}>
      <div className="lg-body stk-body">
        <p className="kx-hint">
          Усі ваші товари в форматі XML (YML), як у вигрузці Prom: артикул, назви, ціна й стара ціна при знижці, фото,
          опис, групи і залишок зі Складу. Посилання вставте в імпорт Kasta, іншого майданчика чи сайту — воно постійне,
          і ціни та залишки там завжди свіжі.
        </p>
        {useConnectedChannels().some(isFedByFile) && (
          <p className="kx-hint">
            Епіцентр бере звідси ціни й залишки: у його кабінеті відкрийте «Товари» → «Імпорт» за посиланням (XML) і
            вставте посилання один раз.
          </p>
        )}
        <TextField
          label="Бренд для товарів, де його немає"
          placeholder="Напр. назва вашого магазину чи ТМ"
          hint="Kasta не приймає товар без бренду. Бренд з картки Prom (поле виробника) лишається, цей — лише там, де порожньо. Після зміни скопіюйте посилання ще раз."
          maxLength={120}
          data-kept
          value={brand}
          onChange={handleBrand}
        />
        {address && (
          <>
            <CopyField value={address} copiedMs={1_800} />
            <ButtonLink
              icon={Download}
              size="lg"
              download
              href={`${address}${address.includes('?') ? '&' : '?'}download=1`}
            >
              Завантажити файл XML
            </ButtonLink>
          </>
        )}
        {!address && error && <ErrorNote>Не вдалося отримати посилання: {errorText(error)}</ErrorNote>}
        {!data && !error && <Loading text="Завантажую…" />}
        <Note tone="warning">Не передавайте посилання стороннім: за ним видно весь ваш асортимент і ціни.</Note>
      </div>
    </Dialog>
  )
}
