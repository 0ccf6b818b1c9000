export const MASCOT_MOODS = ['idle', 'happy', 'think', 'point', 'wow', 'sad', 'hold', 'look', 'left', 'right'] as const
export type Mood = (typeof MASCOT_MOODS)[number]
export const moodFramePath = (mood: Mood | 'peek') => `/blymash/${mood}.webp`
export const knownMood = (mood: string | undefined): Mood => MASCOT_MOODS.find((one) => one === mood) ?? 'idle'

/** A button; `go` is a code for `runAssistantAction`. */
export interface AssistantAction {
  label: string
  go: string
}

export interface AssistantAnswer {
  text: string
  mood?: Mood
  actions?: AssistantAction[]
  /** The file was refused. */
  blocked?: boolean
}

export interface AssistantTip extends AssistantAction {
  id: string
  title: string
  text: string
}

export interface AssistantAlert extends AssistantTip {
  mood?: Mood
  /** How many of its events the seller has not been told of. */
  new?: number
  go2?: string
  label2?: string
  /** The chat thread of a buyer who waits. */
  reply?: number
  /** Orders by marketplace. */
  by?: Record<string, number>
}

export interface AssistantFollowup {
  id: number
  /** `admin_chat`, `admin_bubble`, `update`; any other is a late answer. */
  kind: string
  question?: string | null
  text: string
  actions?: AssistantAction[]
}

export const ASSISTANT_FILE_MB = 10
