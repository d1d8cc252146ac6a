/**
 * Holds one scripted model turn, fifteen short thoughts broken up by two tool calls, as input for
 * the reasoning replay. Array order is time order: the replay lays the events end to end. A
 * thought's playback length comes from the words in its body, while durationMs is the time shown
 * in labels, so the two can be changed apart. The thoughts before the first call last 8, 2, 2 and
 * 3 seconds, which the group label adds up to 15s. Editing a body or a ticks value moves the slots
 * that the replay tests name.
 */
export interface Thought {
  kind: 'thought'
  key: string
  title: string
  body: string
  durationMs: number
}

/**
 * A call has no text to reveal word by word, so its playback length is stated in ticks: 26 for the
 * web search and 18 for the code run.
 */
export interface ToolEvent {
  kind: 'tool'
  /**
   * Serves as toolCallId too when the replay turns the event into a ToolCall, so two calls must
   * not share one.
   */
  key: string
  toolName: string
  /**
   * Shown in lower case in the status line while the call runs: 'Searching the web' becomes 'tool
   * · searching the web'.
   */
  liveLabel: string
  input: unknown
  /**
   * Present in the fixture from the start, but withheld by toToolSegment until the call has
   * settled. The shape differs between calls: the search holds its results directly, while the
   * code run nests them in value, next to a type of json.
   */
  output: unknown
  /** How many slots of the replay the call takes. */
  ticks: number
}

/**
 * The kind field tells the two apart, and the replay branches on it for slots, grouping and
 * status.
 */
export type StackEvent = Thought | ToolEvent

/**
 * Takes seconds and stores milliseconds, and pads the step number to two digits so that keys sort
 * in order: step 1 with 8 seconds gives step-01 and 8000. Steps are numbered by hand, so inserting
 * one means renumbering those after it to keep the keys unique.
 */
const thought = (step: number, seconds: number, title: string, body: string): Thought => ({
  kind: 'thought',
  key: `step-${String(step).padStart(2, '0')}`,
  title,
  body,
  durationMs: seconds * 1000,
})

/** One turn of a model that thinks in many short steps: it plans a short story. */
export const REASONING_STACK_FIXTURE: readonly StackEvent[] = [
  thought(
    1,
    8,
    'Reading the request',
    'They want a short story of about three thousand words, set in a lighthouse, with a quiet ending. No genre is named. The tone of the message is warm, so I should avoid horror and keep it human.',
  ),
  thought(
    2,
    2,
    'Finding a premise',
    'The last keeper learns that the lamp will be automated on Friday. That gives me a clock, a loss and a single clear place.',
  ),
  thought(
    3,
    2,
    'Choosing the keeper',
    'Call her Maren. She is sixty, exact in her habits, and writes a log that nobody on the mainland has read for eleven years.',
  ),
  thought(
    4,
    3,
    'Checking the setting',
    'I know the look of a lighthouse but not its working day. What did a keeper do at dusk, how often was the clockwork wound, and who came to switch it all over? A few true details will carry more than any invented ones.',
  ),
  {
    kind: 'tool',
    key: 'tool-01',
    toolName: 'webSearch',
    liveLabel: 'Searching the web',
    input: { query: 'daily routine of a lighthouse keeper before automation' },
    output: {
      results: [
        { url: 'https://coast.example/a-keepers-day', title: 'A keeper’s day, from dusk to dawn' },
        { url: 'https://museum.example/clockwork', title: 'The clockwork that turned the lens' },
        { url: 'https://archive.example/logbooks', title: 'What the logbooks recorded' },
        { url: 'https://harbour.example/last-watch', title: 'The last watch on the rock' },
        { url: 'https://optics.example/lenses', title: 'How a stepped lens bends light' },
      ],
    },
    ticks: 26,
  },
  thought(
    5,
    2,
    'Sorting the details',
    'The sources agree on three things: the lens was covered by day, the weights were wound every two hours, and the weather went into the log at fixed times. The winding is the best of them. It breaks her sleep into pieces, and she will go on waking after it is no use.',
  ),
  thought(
    6,
    4,
    'Raising the stakes',
    'Losing a job is too thin by itself. One fisherman still steers by her light and flashes his lamp in return each night. They have never met or spoken a word.',
  ),
  thought(
    7,
    2,
    'Adding a visitor',
    'The engineer who brings the new lamp should be young and kind. If he is a villain, her grief turns into nothing but a quarrel.',
  ),
  thought(
    8,
    2,
    'Picking a voice',
    'Close third person, past tense, with short log entries between the scenes. The entries can stay dry while the scenes say what she leaves out of the book.',
  ),
  thought(
    9,
    5,
    'Drafting the outline',
    'Five sections. The letter arrives; the engineer lands; a storm delays the switch by one night; the new lamp is lit; she rows to the harbour. Each section opens with the weather as it stands in her log.',
  ),
  thought(
    10,
    5,
    'Testing the middle',
    'The storm must not prove the machine wrong, which would be too easy. It only gives her one more night, and lets the engineer wind the weights with her.',
  ),
  thought(
    11,
    4,
    'Shaping the ending',
    'She sits in the fisherman’s boat and sees her light from the water for the first time. She counts its turns aloud.',
  ),
  thought(
    12,
    1,
    'Cutting clichés',
    'Nothing about beacons of hope, weathered faces or merciless oceans. Ordinary words suit her better.',
  ),
  thought(
    13,
    2,
    'Checking continuity',
    'If the storm comes on Thursday, the switch moves to Saturday and the boat trip to Sunday. The dates in the log have to follow that, as does the moon.',
  ),
  thought(
    14,
    2,
    'Budgeting the words',
    'The storm deserves the most room and the ending the least. I will give each of the five sections a budget and add them up before I start to write.',
  ),
  {
    kind: 'tool',
    key: 'tool-02',
    toolName: 'codeInterpreter',
    liveLabel: 'Running code',
    input: { code: 'sections = [500, 600, 900, 600, 400]\nprint(sum(sections))' },
    output: { type: 'json', value: { stdout: '3000', exitCode: 0, durationMs: 812 } },
    ticks: 18,
  },
  thought(
    15,
    3,
    'Starting to write',
    'The budgets add up to three thousand exactly. I will open with the log entry for Monday, wind from the west, and let the letter lie unopened beside it until noon.',
  ),
]
