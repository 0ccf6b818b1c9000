import { useEffect, useRef, useState } from 'react'
import type { Write } from '@/core/api/useWrite'
import { isSameValue } from '@/core/merged'
import { prefillBrief, proposeAngles } from '../creativeData'
import type { BriefState, MotionBrief } from '../generation'
import { loadStoredJson, saveStoredJson } from '../hub/storedJson'

const ASK_ANEW = 'Бриф буде заповнено заново, і ваші правки пропадуть. Продовжити?'
export const MOTION_BRIEF_STEPS = ['Бриф', 'Підхід', 'Голос']
export const [BRIEF_STEP, ANGLES_STEP, VOICE_STEP] = [0, 1, 2]

interface WizardState extends BriefState {
  step: number
  used_ai?: boolean
}

/** One product's brief and approaches. The saved state is taken once: mount its user anew for another product. */
export function useBriefWizard(project: string, saved: BriefState | null | undefined, { write }: Write) {
  const key = `adshub_motion_brief_${project}` as const
  const [state, setState] = useState<WizardState>(() => ({
    ...saved,
    brief: (loadStoredJson(key) as MotionBrief | null) ?? saved?.brief,
    step: BRIEF_STEP,
  }))
  const { brief, angles = [], angle_id } = state
  useEffect(() => {
    if (brief) saveStoredJson(key, brief)
  }, [key, brief])

  const update = (change: Partial<WizardState>) => setState((known) => ({ ...known, ...change }))

  function edit(change: Partial<MotionBrief>) {
    const ai_suggested = brief?.ai_suggested?.filter((name) => !(name in change)) ?? []
    if (brief) update({ brief: { ...brief, ...change, ai_suggested } })
  }
  /** As it was filled in here last: what differs, or was opened, may be the seller's own. */
  const filled = useRef<BriefState['brief']>(null)
  function prefill() {
    if (brief && !isSameValue(brief, filled.current) && !confirm(ASK_ANEW)) return
    return write(async () => {
      const answer = await prefillBrief(project)
      filled.current = answer.brief
      // Also for whoever has left meanwhile. What he has typed since stays.
      if (isSameValue(loadStoredJson(key), brief)) saveStoredJson(key, answer.brief)
      update({ ...answer, angles: [], angle_id: null, step: BRIEF_STEP })
    })
  }
  const askAngles = (exclude: string[]) =>
    brief &&
    write(async () => update({ ...(await proposeAngles(project, brief, exclude)), angle_id: null, step: ANGLES_STEP }))

  return { ...state, angles, angle: angles.find(({ id }) => id === angle_id), update, edit, prefill, askAngles }
}
export type BriefWizard = ReturnType<typeof useBriefWizard>
