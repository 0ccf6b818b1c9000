export interface KitComponent {
  sku: string
  /** Pieces in one kit. */
  qty: number
}
export interface ProductKitRecord {
  sku: string
  name: string
  /** How many kits the components' stock makes up. */
  available: number
  /** What the stock holds for the kit's own article. */
  qty: number | null
  components: (KitComponent & { name: string; stock: number | null })[]
}
export interface SavedKit extends ProductKitRecord {
  synced?: { old_qty: number; new_qty: number }
}
export interface KitList {
  items: ProductKitRecord[]
  stock_sync_enabled: boolean
}

export const MOST_COMPONENTS = 20
export const MOST_OF_COMPONENT = 1000
