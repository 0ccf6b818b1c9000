/*
 * Draws one section as a row of the block list, with buttons to open, hide, move, copy and delete
 * it. The row changes nothing by itself: it reports each press through a callback, and the list's
 * owner applies it and renders the row again. What the schema says about the section's type
 * decides the shown name, whether the variant is worth naming and whether a copy may be made.
 */
import { ArrowDown, ArrowUp, Copy, Eye, EyeOff, GripVertical, Trash2, TriangleAlert } from 'lucide-react'
import type { PointerEvent } from 'react'
import { dotted } from '@/core/format'
import type { LandingSection, SectionTypeSpec } from '../landingConfig'
import { EditorIconButton } from './EditorControls'
import { LANDING_VARIANT_LABELS, labelOf } from './landingLabels'
import { SEVERITY_INKS } from './ModerationNotice'

const FLAG_TITLES = { block: 'Є заборонені формулювання', warn: 'Є поради щодо тексту' }

interface Props {
  section: LandingSection
  spec: SectionTypeSpec | undefined
  isFirst: boolean
  isLast: boolean
  /**
   * Undefined means no warning sign; otherwise the key picks both the title and the ink of the
   * sign.
   */
  flag: keyof typeof FLAG_TITLES | undefined
  isDragged: boolean
  /** Without it the row has no handle. */
  onGrab?: (event: PointerEvent<HTMLElement>) => void
  onOpen: () => void
  onToggle: () => void
  onMove: (step: -1 | 1) => void
  onDup: () => void
  onDel: () => void
}

/**
 * The callbacks not named here are gathered in on. onGrab is named because its absence also
 * removes the handle.
 */
export function BlockRow({ section, spec, isFirst, isLast, flag, isDragged, onGrab, ...on }: Props) {
  const { type, variant, enabled, content } = section
  // Parts that do not apply arrive as false or undefined. A hidden section with a single variant
  // and the title "Sale" gives its hidden mark, false and "Sale"; with an empty title the headline
  // is used instead.
  const about = dotted(
    !enabled && 'приховано',
    spec && spec.variants.length > 1 && labelOf(LANDING_VARIANT_LABELS, variant),
    content?.title || content?.headline,
  )
  // Types that are not repeatable get an empty gap in place of the copy button, so the delete
  // buttons stay aligned between rows.
  return (
    <li className="le-row" data-hidden={!enabled} data-dragged={isDragged}>
      {onGrab && (
        <span className="le-grip" onPointerDown={onGrab}>
          <GripVertical size={15} aria-hidden="true" />
        </span>
      )}
      <button type="button" className="le-row-name" onClick={on.onOpen}>
        <b>{spec?.name ?? type}</b>
        <span className="ah-hint">{about}</span>
      </button>
      {flag && (
        <span className="le-flag" title={FLAG_TITLES[flag]} data-ink={SEVERITY_INKS[flag]}>
          <TriangleAlert size={15} aria-label={FLAG_TITLES[flag]} />
        </span>
      )}
      <EditorIconButton
        icon={enabled ? Eye : EyeOff}
        title={enabled ? 'Приховати' : 'Показати'}
        onClick={on.onToggle}
      />
      <EditorIconButton icon={ArrowUp} title="Вище" disabled={isFirst} onClick={() => on.onMove(-1)} />
      <EditorIconButton icon={ArrowDown} title="Нижче" disabled={isLast} onClick={() => on.onMove(1)} />
      {spec?.repeatable ? (
        <EditorIconButton icon={Copy} title="Дублювати" onClick={on.onDup} />
      ) : (
        <span className="le-icon-gap" />
      )}
      <EditorIconButton icon={Trash2} title="Видалити" danger onClick={on.onDel} />
    </li>
  )
}
