/*
 * Shows the settings of one landing section: its look, background tone and content fields, plus a
 * hint and the moderation issues passed in for it. The section is not copied into state here. Each
 * control spreads the given section, replaces one property and passes the whole result to
 * onChange, so the owner must hand the changed section back before it appears on screen. The
 * schema decides which variants, tones, icons and fields are offered.
 */
import { ArrowLeft } from 'lucide-react'
import { Button } from '@/ui_kit/Button'
import type { ModerationIssue } from '../adProject'
import type { LandingSection, LandingState, LandingTemplateSchema } from '../landingConfig'
import { ChipChoice, EditorField, HintNote } from './EditorControls'
import { heroHint, sectionName } from './landingBlocks'
import { LANDING_TONE_LABELS, LANDING_VARIANT_LABELS, labelOf, SECTION_HINTS } from './landingLabels'
import { ModerationNotice } from './ModerationNotice'
import { type FormContext, SchemaFieldsForm } from './SchemaFieldsForm'

interface Props extends Omit<FormContext, 'icons'> {
  section: LandingSection
  schema: LandingTemplateSchema | undefined
  product: LandingState['product']
  issues: readonly ModerationIssue[]
  onChange: (section: LandingSection) => void
  onBack: () => void
}

export function BlockEditor({ section, schema, product, photos, addPhoto, issues, onChange, onBack }: Props) {
  // Undefined without a schema or for a type the schema does not list; then the choice of variant
  // disappears and the form receives no field list.
  const spec = schema?.section_types[section.type]
  const hint = section.type === 'hero' ? heroHint(product) : SECTION_HINTS[section.type]
  // Variants are offered only from two up, since one leaves nothing to choose. A missing tone is
  // null in the section but a string among the chips, so it is converted for display and back on
  // choice.
  return (
    <>
      <Button kind="ghost" icon={ArrowLeft} onClick={onBack} autoFocus>
        Усі блоки
      </Button>
      <h2 className="ah-title">{sectionName(section.type, schema)}</h2>
      <ModerationNotice issues={issues} />
      {hint && <HintNote>{hint}</HintNote>}
      {spec && spec.variants.length > 1 && (
        <EditorField label="Вигляд">
          <ChipChoice
            options={spec.variants.map((key) => [key, labelOf(LANDING_VARIANT_LABELS, key)])}
            value={section.variant}
            onChange={(variant) => onChange({ ...section, variant })}
          />
        </EditorField>
      )}
      <EditorField label="Фон блоку">
        <ChipChoice
          small
          options={['', ...(schema?.tones ?? [])].map((key) => [key, labelOf(LANDING_TONE_LABELS, key)])}
          value={section.tone ?? ''}
          onChange={(tone) => onChange({ ...section, tone: tone || null })}
        />
      </EditorField>
      <hr />
      <SchemaFieldsForm
        fields={spec?.fields}
        value={section.content}
        onChange={(content) => onChange({ ...section, content })}
        ctx={{ photos, addPhoto, icons: schema?.icons ?? [] }}
      />
    </>
  )
}
