import { setTimeout as pause } from 'node:timers/promises'
import { Hono } from 'hono'
import { phoneUpdate } from '../phoneUpdate'
import { ServiceError, type Services, type ServiceUser } from '../route'
import type { CreateAccount } from '../start'
import { addMember } from '../workspaces'
import { dictateAnswer } from './dictateAnswer'
import { fillBrains } from './fillBrains'
import { fillUsage } from './fillUsage'
import { fillWorkspace } from './fillWorkspace'
import { TEST_PASSWORD } from './testPassword'

/** A simulated fault for the next calls of an operation. */
export interface Mishap {
  operation: string
  /** Only this person's calls. */
  email?: string
  times?: number
  delay?: number
  refuse?: { status: number; code: string }
  /** Executes the call, but closes the connection before the response. */
  loseResponse?: boolean
  /** The response to a question is sent only when the model's answer has ended. */
  respondLate?: boolean
  /** Overwrites fields of the response, by paths like `conversations.0.title`. */
  change?: Record<string, unknown>
}

interface Call {
  operation: string
  user: ServiceUser
  cutConnection: () => void
}

export type TestControl = ReturnType<typeof createTestControl>

/** Test endpoints. Only available if the service is started with `testing`. */
export function createTestControl(services: Services, createAccount: CreateAccount) {
  const mishaps: (Mishap & { times: number })[] = []
  let people = 0

  const routes = new Hono()
    .post('/mishaps', async (context) => {
      mishaps.push({ times: 1, ...(await context.req.json<Mishap>()) })
      return context.body(null, 204)
    })
    /** A new person, so that tests don't see each other's conversations. `joins` names the owner of a workspace. */
    .post('/people', async (context) => {
      const { name, joins } = await context.req.json<{ name: string; joins?: string }>()
      const email = `person-${Date.now()}-${++people}@zorvan.test`
      const account = { name, email, password: TEST_PASSWORD }
      const person = await createAccount(account)
      const { store } = services
      const joined =
        joins && store.one<{ id: string }>('SELECT id FROM workspaces WHERE ownerId = ?', joins)?.id
      if (joined) addMember(store, joined, person.uid, 'MEMBER')
      return context.json({ ...account, ...person })
    })
    /** `{ uid, conversations, messages }` answers where they are. */
    .post('/fill', async (context) => context.json(fillWorkspace(services.store, await context.req.json())))
    .post('/fill-brains', async (context) =>
      context.json(fillBrains(services.store, await context.req.json())),
    )
    .post('/fill-usage', async (context) => {
      fillUsage(services.store, await context.req.json())
      return context.json({})
    })
    .post('/dictate', async (context) => {
      await dictateAnswer(services, await context.req.json())
      return context.json({})
    })
    .route('/phone-update/bad-digest', phoneUpdate('bad-digest'))
    .route('/phone-update/cut', phoneUpdate('cut'))
    .route('/phone-update/error', phoneUpdate('error'))
    .route('/phone-update/foreign', phoneUpdate('foreign'))
    .post('/cut-sockets', async (context) => {
      const { email } = await context.req.json<{ email: string }>()
      const person = services.store.one<{ uid: string }>('SELECT uid FROM "user" WHERE email = ?', email)
      if (person) services.realtime.cutSockets([person.uid])
      return context.body(null, 204)
    })

  return {
    routes,
    /** `perform` answers a repeated call as the first time, whatever work it is given. */
    async play<Result>(
      { operation, user, cutConnection }: Call,
      perform: (work?: () => Result) => Result | Promise<Result>,
    ) {
      const mishap = mishaps.find(
        (each) =>
          each.times > 0 && each.operation === operation && (!each.email || each.email === user.email),
      )
      if (!mishap) return perform()
      mishap.times--
      if (mishap.delay) await pause(mishap.delay)
      const { refuse } = mishap
      const result = await perform(refuse && (() => fail(refuse)))
      if (mishap.loseResponse) cutConnection()
      const conversationId = (result as { conversation?: { id: string } } | undefined)?.conversation?.id
      if (mishap.respondLate && conversationId) await services.answers.get(conversationId)?.finished
      return mishap.change ? withChanges(result, mishap.change) : result
    },
  }
}

function fail({ status, code }: NonNullable<Mishap['refuse']>): never {
  throw new ServiceError(status, code)
}

interface Fields {
  [name: string]: Fields
}

function withChanges<Result>(result: Result, changes: Record<string, unknown>): Result {
  const changed = structuredClone(result)
  for (const [path, value] of Object.entries(changes)) {
    const names = path.split('.')
    const field = names.pop()!
    names.reduce((record, name) => record[name]!, changed as Fields)[field] = value as Fields
  }
  return changed
}
