/*
 * Asks for a new production order and creates it. The fields live in one draft of strings, started
 * from an optional prefill; choosing a recipe rewrites several of them at once through fromRecipe.
 * On submit the draft is checked, turned into the order's values and sent through
 * useProductionWrite, whose error the form shows. What was made goes to onCreated, so the caller
 * decides what opens next.
 */
import { ClipboardList } from 'lucide-react'
import { FieldRow, SelectField, TextAreaField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { isBlank, textOrNull, wholeOrZero } from '../figures'
import type { Made } from '../productionContract'
import { createOrder, useProductionWrite, useRecipes } from '../productionData'
import type { ToProduceRecord } from '../records'
import { useDraft } from '../useDraft'
import { fromRecipe } from './newOrder'

/**
 * Carries a recommendation into the form. The quantity is a number here and becomes text in the
 * draft.
 */
export type OrderPrefill = Pick<ToProduceRecord, 'bom_id' | 'finished_sku' | 'name'> & { qty: number }

interface Props {
  initial?: OrderPrefill
  onCreated: (order: Made) => void
  onClose: () => void
}
export function NewProductionOrderDialog({ initial, onCreated, onClose }: Props) {
  // Every field is a string, as the inputs need: a prefill with bom_id 4 and qty 10 starts as '4'
  // and '10', and no prefill leaves them empty.
  const { draft, bind, change, isDirty } = useDraft(() => ({
    recipe: String(initial?.bom_id ?? ''),
    sku: initial?.finished_sku ?? '',
    name: initial?.name ?? '',
    qty: String(initial?.qty ?? ''),
    specs: '',
    note: '',
  }))
  const { data, error: readError } = useRecipes()
  // Until the recipes are there the select offers just the empty choice, so an order without a
  // recipe can be made even if they fail to load.
  const recipes = data?.items ?? []
  const { write, error, setError } = useProductionWrite()

  async function create() {
    const qty = wholeOrZero(draft.qty)
    // The checks run in this order and stop at the first problem: a blank SKU together with
    // quantity 0 reports the SKU alone. Nothing is sent in that case.
    if (isBlank(draft.sku)) return setError('Введи SKU готового товару')
    if (qty <= 0) return setError('Кількість має бути більше 0')
    // The recipe goes back from text to a number: '4' gives 4, while '' gives 0 and so null, an
    // order without a recipe.
    const order = {
      finished_sku: draft.sku.trim(),
      finished_name: textOrNull(draft.name),
      qty,
      bom_id: Number(draft.recipe) || null,
      specs: textOrNull(draft.specs),
      note: textOrNull(draft.note),
    }
    // onCreated is passed as onDone rather than called after the await, so this function need not
    // look at the outcome itself.
    await write(() => createOrder(order), { onDone: onCreated })
  }

  return (
    <FormDialog
      // The buyer's wishes can't be added to an order once it is made.
      isFinal
      icon={ClipboardList}
      title="Нове виробниче замовлення"
      subtitle="Завершиш — сировина спишеться, готове стане на склад"
      submitLabel="Створити"
      busyLabel="…"
      {...{ isDirty, error, onClose }}
      onSubmit={create}
    >
      <SelectField
        label="Рецепт (необов'язково)"
        problem={!data && readError ? 'Не вдалося завантажити рецепти' : null}
        options={[
          ['', '— без рецепта (сировину вкажеш при завершенні) —'],
          ...recipes.map(
            ({ id, finished_sku, name }) => [String(id), name ? `${finished_sku} · ${name}` : finished_sku] as const,
          ),
        ]}
        value={draft.recipe}
        onChange={(recipe) => change(fromRecipe(recipe, draft, recipes))}
      />
      <FieldRow>
        <TextField label="SKU готового товару" placeholder="JACKET-1" isMono {...bind('sku')} />
        <TextField label="Кількість" placeholder="10" inputMode="numeric" {...bind('qty')} />
      </FieldRow>
      <TextField label="Назва (необов'язково)" placeholder="Куртка" {...bind('name')} />
      <TextAreaField
        label="Індивідуальне замовлення (розміри, дизайн, побажання)"
        placeholder="напр. розмір 48, тканина синя, вишивка логотипу…"
        rows={3}
        {...bind('specs')}
      />
      <TextField label="Нотатка" placeholder="Партія, замовник…" {...bind('note')} />
    </FormDialog>
  )
}
