import { ScrollText } from 'lucide-react'
import { useState } from 'react'
import { Toolbar } from '@/ui_kit/Screen'
import { formatQty, formatUahSign } from '../figures'
import { AddButton, CardList } from '../pieces'
import { useRecipes } from '../productionData'
import type { BomRecord } from '../records'
import { RecipeDialog } from './RecipeDialog'

export function RecipesTab() {
  const [opened, setOpened] = useState<{ bom?: BomRecord } | null>(null)
  const recipes = useRecipes()
  return (
    <>
      <Toolbar className="prod-bar">
        <AddButton onClick={() => setOpened({})}>Рецепт</AddButton>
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
          figure: formatUahSign(unit_cost),
          remark: 'собів / од',
        })}
        onOpen={(bom) => setOpened({ bom })}
      />
      {opened && <RecipeDialog bom={opened.bom} onClose={() => setOpened(null)} />}
    </>
  )
}
