import type { Mood } from '../advice'

export type SceneAction = [label: string, code: string, primary?: boolean]

/** What the panel shows for a step or a stop of the tour. */
export interface AssistantScene {
  mood: Mood
  title: string
  text: string
  points?: string[]
  /** Seconds of the presentation. */
  clip?: [from: number, to: number]
  video?: string
  /** With the mascot's own film. */
  intro?: boolean
  choices?: { icon: 'tour' | 'setup'; title: string; sub: string; go: string }[]
  actions?: SceneAction[]
}

export interface SceneSetting {
  /** The first shop's. */
  shopId?: number
  /** Orders come by themselves, be it from neither Prom nor Rozetka. */
  isConnected: boolean
  mobile: boolean
  mobileContinue: boolean
  /** The wizard or the first sync covers the page. */
  quiet: boolean
}

/** "Олена, чим допомогти?" or "Чим допомогти?" */
export const addressed = (name: string | undefined, words: string) =>
  name ? `${name}, ${words}` : words.charAt(0).toUpperCase() + words.slice(1)
