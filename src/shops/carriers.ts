export interface MeestSettingsRecord {
  connected: boolean
  login: string
  has_password: boolean
  has_token: boolean
  contract_id: string
  sender: { name: string; phone: string; branch_id: string; branch_label: string }
  /** A branch that the shop's own orders leave from. */
  suggested_branch_id?: string
}
export interface MeestBranchRecord {
  id: string
  label: string
  /** In kg. */
  max_weight?: number
}

/** The ФОП as Ukrposhta registers it, once. */
export interface UkrposhtaSenderRequest {
  shop_id: number
  last_name: string
  first_name: string
  middle_name: string
  tin: string
  phone: string
  postcode: string
  region: string
  district: string
  city: string
  street: string
  house: string
  apartment: string
}
