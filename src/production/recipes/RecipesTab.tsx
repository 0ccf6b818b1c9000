/*
 * Lists the recipes as cards and opens the recipe dialog for a new or an existing one. The unit
 * cost and its caption depend on the right to see costs.
 */
import { Plus, ScrollText } from 'lucide-react'
import { useState } from 'react'
import { canSeeCosts } from '@/core/rights'
import { Button } from '@/ui_kit/Button'
import { Toolbar } from '@/ui_kit/Screen'
import { formatQty } from '../figures'
import { CardList, costText } from '../pieces'
import { useRecipes } from '../productionData'
import type { BomRecord } from '../records'
import { RecipeDialog } from './RecipeDialog'

export function RecipesTab() {
  // The wrapping object tells three states apart: null is closed, an empty object is a new recipe,
  // and one with bom is an existing recipe. Storing the bare record would leave no difference
  // between closed and new. The record is the one clicked, so a later reload of the list does not
  // replace it in an open dialog.
  const [opened, setOpened] = useState<{ bom?: BomRecord } | null>(null)
  const recipes = useRecipes()
  return (
    <>
      <Toolbar className="prod-bar">
        <Button icon={Plus} kind="primary" onClick={() => setOpened({})}>
          Рецепт
        </Button>
      </Toolbar>
      <CardList
        read={recipes}
        icon={ScrollText}
        empty="Рецептів ще нема."
        emptyHint={
          <>
            Рецепт — це «з чого і скільки» робиться готовий товар. Натисни <b>«Рецепт»</b>.
          </>
        }
        cardOf={({ finished_sku, name, items, output_qty, unit_cost }) => ({
          title: (
            <>
              <code>{finished_sku}</code> {name}
            </>
          ),
          text: `${items.length} поз. сировини · випуск ${formatQty(output_qty)} шт`,
          figure: costText(unit_cost),
          remark: canSeeCosts() && 'собів / од',
        })}
        onOpen={(bom) => setOpened({ bom })}
      />
      {opened && <RecipeDialog bom={opened.bom} onClose={() => setOpened(null)} />}
    </>
  )
}
