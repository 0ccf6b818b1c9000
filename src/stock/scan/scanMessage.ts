export interface ScanMessage {
  tone: 'success' | 'warning'
  text: string
}
export const CAMERA_PROBLEMS = {
  unsupported: 'Камера не підтримується — користуйся сканером',
  refused: 'Немає доступу до камери',
}
