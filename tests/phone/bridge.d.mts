export interface BridgeSettings {
  platform?: 'ios' | 'android'
  build?: number
  permission?: string
  isFaceKnown?: boolean
}
export function playBridge(settings: BridgeSettings): void

declare global {
  interface Window {
    played: { calls: string[]; permission: string; isFaceKnown: boolean; fire: (event: string, what?: unknown) => void }
  }
}
