/*
 * Turns a saved recipe into editable text and that text back into a request body, with a running
 * cost estimate between the two. recipeDraft fills the form, or gives one blank line for a new
 * recipe. estimateUnitCost and recipeBody both read that draft, and they share outputOf, so the
 * estimate divides by the same output that is saved.
 */
import { keyed } from '@/stock/keyedRows'
import { decimalOrZero, fieldText, isBlank, textOrNull, wholeOrZero } from '../figures'
import type { RecipeBody } from '../productionContract'
import type { BomRecord, MaterialRecord } from '../records'

/** A line keeps both its material and its SKU, so that changing its kind and back loses neither. */
export const BLANK_LINE = { isComponent: false, material: '', sku: '', qty: '' }

export function recipeDraft(bom?: BomRecord) {
  // Figures of a new recipe stay blank instead of showing a number that nobody entered.
  const text = (figure: number | undefined) => (bom ? fieldText(figure) : '')
  const lines = bom?.items.map((line) => ({
    isComponent: line.is_component,
    material: String(line.material_id ?? ''),
    sku: line.component_sku ?? '',
    qty: fieldText(line.qty_per),
  }))
  return {
    sku: bom?.finished_sku ?? '',
    name: bom?.name ?? '',
    output: fieldText(bom?.output_qty ?? 1),
    labor: text(bom?.labor_cost),
    overhead: text(bom?.overhead_cost),
    shelfLife: text(bom?.shelf_life_days),
    minStock: text(bom?.min_stock),
    lines: (lines ?? [BLANK_LINE]).map((line) => keyed(line)),
  }
}
type RecipeDraft = ReturnType<typeof recipeDraft>

/**
 * A blank or zero output counts as 1, which also keeps the estimate from dividing by zero.
 */
export const outputOf = (draft: RecipeDraft) => decimalOrZero(draft.output) || 1

export function estimateUnitCost(
  draft: RecipeDraft,
  materials: readonly Pick<MaterialRecord, 'id' | 'avg_cost'>[],
  recipes: readonly Pick<BomRecord, 'finished_sku' | 'unit_cost'>[],
) {
  // The kind of the line decides which key is looked up, so a leftover value of the other kind has
  // no effect. Ids are compared as text because the form holds them so.
  const costOf = ({ isComponent, material, sku }: typeof BLANK_LINE) =>
    isComponent
      ? recipes.find((one) => one.finished_sku === sku)?.unit_cost
      : materials.find((one) => String(one.id) === material)?.avg_cost
  // A line whose item is not found adds 0 instead of turning the sum into NaN.
  const lines = draft.lines.reduce((sum, line) => sum + decimalOrZero(line.qty) * (costOf(line) ?? 0), 0)
  return (lines + decimalOrZero(draft.labor) + decimalOrZero(draft.overhead)) / outputOf(draft)
}

/**
 * Gives the key that is in force for the line's kind, for the filter below and for checks of
 * half-filled lines.
 */
export const itemOf = ({ isComponent, sku, material }: typeof BLANK_LINE) => (isComponent ? sku : material)

/** Lines that name nothing, or no quantity, are left out. */
export const recipeBody = (draft: RecipeDraft): RecipeBody => ({
  finished_sku: draft.sku.trim(),
  name: textOrNull(draft.name),
  output_qty: outputOf(draft),
  labor_cost: decimalOrZero(draft.labor),
  overhead_cost: decimalOrZero(draft.overhead),
  shelf_life_days: wholeOrZero(draft.shelfLife),
  min_stock: decimalOrZero(draft.minStock),
  items: draft.lines
    .filter((line) => decimalOrZero(line.qty) > 0 && !isBlank(itemOf(line)))
    .map(({ isComponent, material, sku, qty }) => ({
      ...(isComponent ? { component_sku: sku.trim() } : { material_id: Number(material) }),
      qty_per: decimalOrZero(qty),
    })),
})
