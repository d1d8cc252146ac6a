/*
 * Turns the beats of a scenario into the rows of one run, singly while the demo plays or all at
 * once in their settled form. Both ways use the same builders and the same beat indexes, so they
 * give a beat the same kind of key.
 */
import { demoMember } from './landingScenario'
import type { AssistantRow, DemoBeat, DemoRow, DemoScenario, PresenceRow, UserRow } from './scenario'

export type Beat<Kind extends DemoBeat['kind']> = Extract<DemoBeat, { kind: Kind }>

const BEAT_CLOCK_STEP_MS = 45_000

/** The rows of one run. Their keys hold its number, so that no row is reused by the next run. */
export function createDemoRows(scenario: DemoScenario, run: number) {
  // Read once per run, so the times shown do not depend on the pace of the demo: the beat at index
  // 2 is stamped 90 seconds after the start.
  const startedAt = Date.now()
  const timeOf = (index: number) => new Date(startedAt + index * BEAT_CLOCK_STEP_MS).toISOString()
  // Somebody missing from the cast is shown under their own key instead of failing.
  const member = (who: string) => scenario.cast[who] ?? demoMember(who)

  function presence({ who }: Beat<'join'>, index: number): PresenceRow {
    return { kind: 'presence', key: `presence:${run}:${index}`, userName: member(who).name }
  }

  function user({ who, text, askFrom }: Beat<'say'>, index: number): UserRow {
    const { id, name } = member(who)
    return {
      kind: 'user',
      key: `user:${run}:${index}`,
      userId: id,
      userName: name,
      content: text,
      createdAt: timeOf(index),
      askFrom: askFrom ?? null,
      status: 'COMPLETED',
    }
  }

  function emptyAnswer({ model }: Beat<'answer'>, index: number): AssistantRow {
    const { displayName, company } = scenario.models[model] ?? { displayName: model, company: '' }
    return {
      kind: 'assistant',
      key: `assistant:${run}:${index}`,
      createdAt: timeOf(index),
      displayName,
      company,
      parts: [],
      streaming: true,
      durations: new Map(),
    }
  }

  function settledAnswer(beat: Beat<'answer'>, index: number): AssistantRow {
    const parts: AssistantRow['parts'] = [{ type: 'text', text: beat.text }, { type: 'finish' }]
    // Put in front, since the live stream also shows the reasoning before the text.
    if (beat.reasoning) parts.unshift({ type: 'reasoning', text: beat.reasoning })
    return { ...emptyAnswer(beat, index), parts, streaming: false }
  }

  // `wait` and `typing` beats leave no row, yet they still count in the index.
  const finalState = () =>
    scenario.beats.flatMap((beat, index): DemoRow[] => {
      if (beat.kind === 'join') return [presence(beat, index)]
      if (beat.kind === 'say') return [user(beat, index)]
      return beat.kind === 'answer' ? [settledAnswer(beat, index)] : []
    })

  return { member, presence, user, emptyAnswer, finalState }
}
