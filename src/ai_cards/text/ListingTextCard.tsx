/*
 * Lets the seller correct the generated listing before it is published. No copy of the text is
 * kept here: each change builds a new listing from the `listing` prop and goes through
 * `builder.editText`, and the fields then show what comes back in the state. The copy buttons
 * therefore give the text as it stands after the edits.
 */
import { CircleAlert, Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import { useIsMobile } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { CopyButton } from '@/ui_kit/CopyButton'
import { Note } from '@/ui_kit/Note'
import { Panel } from '@/ui_kit/Panel'
import type { BuilderProps } from '../builder/Builder'
import { chosenTitle } from '../builder/builderState'
import { type GeneratedListing, specLines } from '../productCard'
import { SpecsEditor, withNewSpec } from './SpecsEditor'

/** Of Prom. */
const LONGEST_TITLE = 110

/**
 * `copied` is separate from `children` because the clipboard needs plain text where the screen has
 * inputs or a list: keywords are shown as tags but copied as one line joined by commas.
 */
const Section = (props: { title: string; copied: string; action?: ReactNode; children: ReactNode }) => (
  <div className="ai-stack">
    <div className="ai-line">
      <h3 className="ai-label ai-grow">{props.title}</h3>
      {props.action}
      <CopyButton text={props.copied} copiedMs={1_500} />
    </div>
    {props.children}
  </div>
)

/**
 * `listing` has to be the listing held in `state`: the title field shows `chosenTitle(state)`,
 * while an edit is built on `listing`. Were they to differ, typing a title would mix two texts.
 */
export function ListingTextCard({ builder, state, listing }: BuilderProps & { listing: GeneratedListing }) {
  // Only `warnings` may be missing. The other fields are read at once, so they must be there, if
  // only as an empty array, string or record.
  const { title_variants, description, specs, keywords, warnings = [] } = listing
  const isMobile = useIsMobile()
  // The merge is shallow: a changed field replaces the old one whole, so callers pass the full
  // `specs` or the full list of titles. `selectedTitle` lies beside `generated` in the state,
  // which is why the radio buttons call `editText` directly.
  const edit = (change: Partial<GeneratedListing>) => builder.editText({ generated: { ...listing, ...change } })
  const hasChoice = title_variants.length > 1
  // `with` returns a changed copy and leaves the old array alone: for A, B, C with place 1
  // selected, typing X gives A, X, C. It throws for a place outside the array, so an empty list is
  // handled apart and becomes a list of the one typed title.
  const titlesWith = (typed: string) =>
    title_variants.length > 0 ? title_variants.with(state.selectedTitle, typed) : [typed]
  // The title choices are keyed by place because their text changes with each letter typed into
  // the field below. `maxLength` only limits typing: a generated title that is already longer is
  // shown uncut.
  return (
    <Panel title="Чернетка ШІ — можна редагувати">
      {warnings.length > 0 && (
        <Note tone="warning">
          <b className="ai-line">
            <CircleAlert size={15} aria-hidden /> Варто доправити перед публікацією:
          </b>
          {warnings.map((warning) => (
            <div key={warning}>{warning}</div>
          ))}
        </Note>
      )}
      {/* The text that is on its way would replace whatever is typed meanwhile. */}
      <fieldset className="ai-text" disabled={state.busy.gen}>
        <Section title={hasChoice ? 'Назва — оберіть варіант' : 'Назва'} copied={chosenTitle(state)}>
          {hasChoice &&
            [...title_variants.entries()].map(([place, title]) => (
              <label key={place} className="ai-choice">
                <input
                  type="radio"
                  name="ai-title"
                  checked={place === state.selectedTitle}
                  onChange={() => builder.editText({ selectedTitle: place })}
                />
                {title}
              </label>
            ))}
          {hasChoice && <p className="ai-quiet">Обрану назву можна виправити:</p>}
          <input
            className="lg-input"
            aria-label="Назва"
            maxLength={LONGEST_TITLE}
            value={chosenTitle(state)}
            onChange={({ target }) => edit({ title_variants: titlesWith(target.value) })}
          />
        </Section>
        <Section title={`Опис (${description.length} симв.)`} copied={description}>
          <textarea
            className="lg-input"
            aria-label="Опис"
            rows={isMobile ? 6 : 8}
            value={description}
            onChange={({ target }) => edit({ description: target.value })}
          />
        </Section>
        <Section
          title="Характеристики"
          copied={specLines(specs)}
          action={
            <Button icon={Plus} onClick={() => edit({ specs: withNewSpec(specs) })}>
              Додати
            </Button>
          }
        >
          <SpecsEditor specs={specs} onChange={(changed) => edit({ specs: changed })} />
        </Section>
        {keywords.length > 0 && (
          <Section title={`Ключові слова (${keywords.length})`} copied={keywords.join(', ')}>
            <ul className="ai-tags">
              {keywords.map((word) => (
                <li key={word}>{word}</li>
              ))}
            </ul>
          </Section>
        )}
      </fieldset>
    </Panel>
  )
}
