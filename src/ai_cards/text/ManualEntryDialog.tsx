/*
 * Builds a product from typed text and photo links, in the same `scraped` shape that a loaded link
 * gives, so that the text can be written from either. The typed entry belongs to the page and
 * reaches the builder only on submit. Files from the computer take another way: they go to the
 * builder as soon as they are picked.
 */
import { ArrowRight, Sparkles, Upload } from 'lucide-react'
import { TextAreaField, TextField } from '@/ui_kit/Field'
import { FileButton } from '@/ui_kit/FileButton'
import { FormDialog } from '@/ui_kit/FormDialog'
import type { BuilderProps } from '../builder/Builder'
import { addPhotoFile } from '../photos/photoActions'
import { photoOfAddress } from '../productCard'

type Entry = Record<'name' | 'description' | 'links', string>
interface Props extends BuilderProps {
  /** Kept by the page: closing the dialog loses nothing. */
  entry: Entry
  onEntry: (entry: Entry) => void
  onUsed: () => void
  onClose: () => void
}

const LINKS_EXAMPLE = [1, 2, 3].map((number) => `https://example.com/photo-${number}.jpg`).join('\n')

export default function ManualEntryDialog({ builder, state, entry, onEntry, onUsed, onClose }: Props) {
  // Trimmed once for both uses: a name or a description of spaces alone does not enable the submit
  // button. One of the two is enough, but photos without either are not.
  const [title, description] = [entry.name.trim(), entry.description.trim()]
  const uploaded = state.images.filter((photo) => photo.uploaded).length
  // Spread into a field, this ties it to one key of `entry`; a change passes the whole entry up
  // with the other two keys as they were.
  const bound = (name: keyof Entry) => ({
    value: entry[name],
    onChange: (text: string) => onEntry({ ...entry, [name]: text }),
    'data-kept': true,
  })

  function handleFiles(files: File[]) {
    // The limit of three holds for one pick, so a second pick can add more. The uploads start side
    // by side and are not awaited.
    for (const file of files.slice(0, 3)) void addPhotoFile(builder, file)
  }

  function handleSubmit() {
    // Lines that do not begin with http or https are dropped without a message, so blank lines and
    // stray notes between the links do no harm.
    const images = entry.links
      .split('\n')
      .map((line) => line.trim())
      .filter((line) => /^https?:\/\//i.test(line))
    const known = new Set(state.images.map(({ source }) => source))
    // Repeats are removed here and photos already on the card are skipped. With `a` on the card
    // and the lines a, b, b, only `b` is added, and submitting the same entry twice adds nothing
    // new.
    const added = [...new Set(images)].filter((source) => !known.has(source))
    // Photos and product are set in one call. The new `scraped` object also steers work in
    // progress: a link load that ends later sees it and leaves it alone, and a text being written
    // for the former product is written again for this one. New photos are numbered on from the
    // known ones: after two of those they get 2 and 3.
    builder.set({
      images: [
        ...state.images,
        ...added.map((source, place) => ({ ...photoOfAddress(source, known.size + place), isUnsaved: true })),
      ],
      scraped: {
        source_url: '',
        source_site: 'manual',
        title,
        description,
        images,
        price: null,
        currency: null,
        specs: {},
      },
    })
    // Comes after `set`, so the page carries on with a builder that already has the product;
    // writing the text is not started here.
    onUsed()
    return true
  }

  return (
    <FormDialog
      isFinal
      icon={Sparkles}
      title="Опис вручну"
      subtitle="Якщо сайт блокує scrape — встав текст і фото"
      maxWidth={560}
      submitLabel={
        <>
          Зберегти і генерувати <ArrowRight size={15} />
        </>
      }
      canSubmit={Boolean(title || description)}
      error={state.error}
      onSubmit={handleSubmit}
      onClose={onClose}
    >
      <TextField label="Назва товару" placeholder="Бездротові навушники TWS Pro 3" {...bound('name')} />
      <TextAreaField
        label="Опис / характеристики"
        rows={5}
        placeholder="Все що знаєш про товар: матеріал, розмір, бренд, фічі, ціна, для чого підходить. Чим більше деталей — тим краще опис від AI."
        hint="Можна копіпастити з будь-якого сайту, AliExpress-чату, фідбеку постачальника."
        {...bound('description')}
      />
      <TextAreaField
        className="ai-mono"
        label="Посилання на фото (по одному на рядок)"
        rows={3}
        placeholder={LINKS_EXAMPLE}
        hint="Дроп URL з Google Картинок, або з постачальника. Можна без фото — AI згенерує сам."
        {...bound('links')}
      />
      <div className="kx-field">
        <FileButton accept="image/*" onFiles={handleFiles}>
          <Upload size={15} /> Фото з компʼютера{uploaded > 0 && ` · ${uploaded}`}
        </FileButton>
        <span className="kx-hint">
          ШІ подивиться на ваше фото й опише те, що видно: колір, форму, комплектацію, написи на корпусі.
        </span>
      </div>
    </FormDialog>
  )
}
