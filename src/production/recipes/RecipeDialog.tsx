/*
 * Form dialog for a recipe: which materials and semi-finished goods go into one output batch, with
 * labour, overheads, shelf life and minimum stock. The fields edit a text draft, which recipeBody
 * turns into the request body on saving. A new recipe is sent as it is, while an existing one goes
 * through saveForm with the opened, typed and stored versions. The estimated unit cost is worked
 * out again from the draft, the materials and the other recipes on each render. A missing material
 * can be added from a second dialog without leaving the recipe.
 */
import { Plus, ScrollText } from 'lucide-react'
import { useState } from 'react'
import { canDo } from '@/core/rights'
import { NO_AUTO_KEYBOARD } from '@/core/useIsMobile'
import { Button } from '@/ui_kit/Button'
import { DeleteButton } from '@/ui_kit/DeleteButton'
import { FieldRow, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Note } from '@/ui_kit/Note'
import { AmountField } from '@/ui_kit/NumberFields'
import { saveForm } from '@/ui_kit/saveForm'
import { formatQty, formatUahSign } from '../figures'
import { LineEditor, LineInput, LineQuantity, MaterialChoice, materialOf, useMaterialChoices } from '../LineEditor'
import { lineProblem } from '../lineProblem'
import { MaterialDialog } from '../MaterialDialog'
import { Cost, Toned, TotalBox } from '../pieces'
import type { RecipeBody } from '../productionContract'
import { addRecipe, deleteRecipe, recipeIn, saveRecipe, useProductionWrite, useRecipes } from '../productionData'
import type { BomRecord, MaterialRecord } from '../records'
import { useDraft } from '../useDraft'
import { BLANK_LINE, estimateUnitCost, itemOf, outputOf, recipeBody, recipeDraft } from './recipeDraft'

/**
 * Labels by the field names of the request body, not of the draft. The SKU is absent because its
 * field is disabled for an existing recipe, and only that path uses these names.
 */
const RECIPE_FIELDS = {
  name: 'Назва',
  output_qty: 'Випуск, шт',
  labor_cost: 'Вартість праці на випуск, ₴',
  overhead_cost: 'Накладні на випуск, ₴',
  shelf_life_days: 'Термін, днів',
  min_stock: 'Мін. запас',
  items: 'Склад рецепта',
}

/**
 * Without bom the dialog makes a new recipe: the SKU can be typed and there is no delete button.
 * With bom the SKU is locked.
 */
export function RecipeDialog({ bom, onClose }: { bom?: BomRecord; onClose: () => void }) {
  const { draft, first, bind, change, isDirty } = useDraft(() => recipeDraft(bom))
  // The material dialog is drawn inside this one, which stays mounted, so the recipe draft
  // survives while a material is being added.
  const [isAddingMaterial, setAddingMaterial] = useState(false)
  const { materials, hasNone, problem } = useMaterialChoices()
  // Until the recipes have loaded the estimate works with an empty list, so its figure may change
  // once they arrive.
  const recipes = useRecipes().data?.items ?? []
  const { write, isBusy, error, setError } = useProductionWrite()

  function save() {
    // Built before the checks because the first two read the finished body: they judge what would
    // be sent, not the raw text in the fields.
    const body = recipeBody(draft)
    if (!body.finished_sku) return setError('Введи SKU готового товару')
    if (body.items.length === 0) return setError('Додай хоч одну позицію')
    // Looks at the draft lines and not at body.items, so that a line filled in only partly is
    // reported to the user. The first problem found stops the save.
    const half = lineProblem(draft.lines, BLANK_LINE, itemOf)
    if (half) return setError(half)
    if (!bom) return write(() => addRecipe(body))
    // The stored recipe takes the same way through recipeDraft and recipeBody as the opened and
    // typed ones. All three are then written alike, and a difference between them is one of
    // content, not of form.
    const record = recipeIn(bom.id, (now) => recipeBody(recipeDraft(now)))
    const form = { opened: recipeBody(first), typed: body, names: RECIPE_FIELDS, textOf: valueText }
    return write(() => saveForm(record, form, saveRecipe))
  }
  // Gives saveForm readable text for the list of lines, one per row, such as 'Cotton × 2'. For
  // other fields it returns undefined and so leaves their wording to saveForm.
  function valueText(field: string, value: unknown) {
    // A line is a semi-finished one if it has component_sku, and then shows that SKU. Otherwise
    // the material is looked up by id, and one that is not among the loaded materials shows as a
    // dash.
    const lineText = (line: RecipeBody['items'][number]) =>
      `${'component_sku' in line ? line.component_sku : (materials.find(({ id }) => id === line.material_id)?.name ?? '—')} × ${formatQty(line.qty_per)}`
    return field === 'items' ? (value as RecipeBody['items']).map(lineText).join('\n') : undefined
  }
  async function remove({ id, finished_sku }: BomRecord) {
    // Closes only when the deletion has succeeded. After a refusal or a failure the dialog stays,
    // with the draft untouched.
    if (confirm(`Видалити рецепт «${finished_sku}»?`) && (await write(() => deleteRecipe(id)))) onClose()
  }

  return (
    <FormDialog
      isFinal
      icon={ScrollText}
      title={bom ? 'Рецепт' : 'Новий рецепт'}
      subtitle="Скільки сировини йде на один випуск готового"
      maxWidth={580}
      cancelLabel="Закрити"
      submitLabel="Зберегти рецепт"
      busyLabel="…"
      actions={bom && canDo('stock_edit') && <DeleteButton disabled={isBusy} onClick={() => remove(bom)} />}
      {...{ isBusy, isDirty, error, onClose }}
      onSubmit={save}
    >
      {problem}
      {hasNone && (
        <Note tone="warning">Спершу додай сировину у вкладці «Сировина» — тоді її можна обрати в рецепті.</Note>
      )}
      <FieldRow>
        <TextField
          label="SKU готового товару"
          placeholder="JACKET-1"
          isMono
          disabled={Boolean(bom)}
          autoFocus={!bom && !NO_AUTO_KEYBOARD}
          {...bind('sku')}
        />
        <AmountField label="Випуск, шт" {...bind('output')} />
      </FieldRow>
      <TextField label="Назва (необов'язково)" placeholder="Куртка демісезонна" {...bind('name')} />
      <LineEditor
        label={`Склад рецепта на випуск (${formatQty(outputOf(draft))} шт)`}
        lines={draft.lines}
        blank={BLANK_LINE}
        addLabel="Додати рядок"
        actions={
          <Button icon={Plus} kind="ghost" onClick={() => setAddingMaterial(true)}>
            Нова сировина
          </Button>
        }
        onChange={(lines) => change({ lines })}
      >
        {(line, changeLine) => <RecipeLine line={line} materials={materials} onChange={changeLine} />}
      </LineEditor>
      <AmountField label="Вартість праці на випуск, ₴ (необов'язково)" placeholder="0" {...bind('labor')} />
      <div className="prod-fields" data-first="wide">
        <AmountField label="Накладні на випуск, ₴ (електрика, газ, оренда…)" placeholder="0" {...bind('overhead')} />
        <AmountField label="Термін, днів" placeholder="0" inputMode="numeric" {...bind('shelfLife')} />
        <AmountField label="Мін. запас" placeholder="0" {...bind('minStock')} />
      </div>
      <Cost>
        <TotalBox label="Розрахункова собівартість одиниці">
          <Toned tone="positive">{formatUahSign(estimateUnitCost(draft, materials, recipes))}</Toned>
        </TotalBox>
      </Cost>
      {isAddingMaterial && <MaterialDialog onClose={() => setAddingMaterial(false)} />}
    </FormDialog>
  )
}

/**
 * The line type is taken from BLANK_LINE, so a field added there reaches this row too. onChange
 * takes only the changed part, not the whole line.
 */
interface LineProps {
  line: typeof BLANK_LINE
  materials: readonly MaterialRecord[]
  onChange: (part: Partial<typeof BLANK_LINE>) => void
}
/**
 * Switching the kind sends isComponent alone. The SKU or material entered under the other kind is
 * not cleared here, so it is isComponent that tells which of the two applies. Semi-finished goods
 * are counted in pieces; a material brings its own unit, which is undefined until one is chosen.
 */
const RecipeLine = ({ line, materials, onChange }: LineProps) => (
  <>
    <select
      className="lg-input prod-line-kind"
      aria-label="Вид"
      value={line.isComponent ? 'component' : 'material'}
      onChange={({ target }) => onChange({ isComponent: target.value === 'component' })}
    >
      <option value="material">Сировина</option>
      <option value="component">Напівфаб.</option>
    </select>
    {line.isComponent ? (
      <LineInput
        label="SKU напівфабрикату"
        placeholder="SKU напівфабрикату"
        className="prod-line-main"
        inputMode="text"
        value={line.sku}
        onChange={(sku) => onChange({ sku })}
      />
    ) : (
      <MaterialChoice materials={materials} value={line.material} onChange={(material) => onChange({ material })} />
    )}
    <LineQuantity
      unit={line.isComponent ? 'шт' : materialOf(materials, line.material)?.unit}
      value={line.qty}
      onChange={(qty) => onChange({ qty })}
    />
  </>
)
