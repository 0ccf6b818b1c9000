import { loadable } from '@/core/loading/loadable'

/** For what the first screen draws: its few dialogs bring the modal when they open. */
export const glassModal = loadable(async () => ({ default: (await import('./LiquidGlassModal')).LiquidGlassModal }))
