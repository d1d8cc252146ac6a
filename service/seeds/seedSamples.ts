import { randomInt } from 'node:crypto'
import type { Services, ServiceUser } from '../route'
import { writeSetting } from '../settings'
import type { CreateAccount } from '../start'
import { addMember, addWorkspace } from '../workspaces'
import { daysAgo } from './daysAgo'
import { seedBrains, seedClientBrains, seedNoteSources, seedTeamBrain } from './seedBrains'
import { seedConversations, seedLooseConversations, seedTeamConversations } from './seedConversations'
import { drawSampleFiles, seedFiles } from './seedFiles'
import { seedLaboratories } from './seedLaboratories'
import { seedTickets } from './seedTickets'
import { seedUsage } from './seedUsage'

const PEOPLE = [
  { name: 'مینا رستمی', email: 'mina@zorvan.test' },
  { name: 'امید صادقی', email: 'omid@zorvan.test' },
  { name: 'سارا نیک‌پور', email: 'sara@zorvan.test' },
  { name: 'Kian Farahmand', email: 'kian@zorvan.test' },
]

const FAVORITE_MODELS = ['birch-2.5', 'alder-4', 'elm/reasoner', 'fir-coder']

/** Fills an empty service with people and two years of their conversations. */
export async function seedSamples(
  services: Pick<Services, 'store' | 'origin'>,
  createAccount: CreateAccount,
  passwordOf: (email: string) => string | undefined = () => undefined,
) {
  const { store } = services
  const accounts = PEOPLE.map((person) => ({
    ...person,
    password: passwordOf(person.email) ?? drawPassword(),
  }))
  const people = await Promise.all(accounts.map(createAccount))
  const [mina, omid, sara, kian] = people as [ServiceUser, ServiceUser, ServiceUser, ServiceUser]
  const sampleFiles = await drawSampleFiles()

  store.transaction(() => {
    for (const { uid } of people) {
      store.run('UPDATE "user" SET createdAt = ? WHERE uid = ?', daysAgo(765), uid)
    }
    // Everybody's own workspace is the oldest, so that it is the one that opens first.
    store.run('UPDATE workspaces SET createdAt = ?', daysAgo(760))
    const homeOf = ({ uid }: ServiceUser) =>
      store.one<{ id: string }>('SELECT id FROM workspaces WHERE ownerId = ?', uid)!.id
    const home = homeOf(mina)
    seedLooseConversations(store, { workspaceId: homeOf(sara), ownerId: sara.uid })
    store.update('workspaces', home, { name: 'کارگاه مینا' })
    addMember(store, home, omid.uid, 'ADMIN')
    addMember(store, home, sara.uid, 'MEMBER')
    store.insert('invitations', {
      id: crypto.randomUUID(),
      token: crypto.randomUUID(),
      status: 'PENDING',
      workspaceId: home,
      inviterId: mina.uid,
      toEmail: kian.email,
      description: 'بیا با هم روی خبرنامه کار کنیم.',
      createdAt: daysAgo(1),
    })

    const team = addWorkspace(store, { ownerId: omid.uid, name: 'Sepidar Team', at: daysAgo(400) })
    addMember(store, team, sara.uid, 'ADMIN')
    addMember(store, team, mina.uid, 'MEMBER')
    const allowed = ['sample-model-01', 'sample-model-04']
    store.update('workspaces', team, { whiteList: JSON.stringify(allowed) })

    const closed = addWorkspace(store, { ownerId: sara.uid, name: 'پروژهٔ پاییز', at: daysAgo(300) })
    addMember(store, closed, mina.uid, 'MEMBER')
    store.update('workspaces', closed, { enabled: 0 })

    const files = seedFiles(services, mina.uid, sampleFiles)
    const { bakery: brainId } = seedBrains(store, { workspaceId: home, createdBy: mina.uid })
    seedConversations(store, { workspaceId: home, mina, omid, sara, files, brainId })
    seedNoteSources(store, brainId)
    seedTeamBrain(store, { workspaceId: team, createdBy: omid.uid })
    seedClientBrains(store, { workspaceId: team, createdBy: sara.uid }, 120)
    seedTeamConversations(store, { workspaceId: team, authors: [omid, sara, mina] })
    seedUsage(store, mina.uid)
    writeSetting(store, mina.uid, 'favoriteModels', {
      models: FAVORITE_MODELS.map((modelName, index) => ({ modelName, index })),
    })
    seedTickets(store, mina)
  })
  await seedLaboratories(store, mina.uid)
  return accounts
}

/** Easy to read aloud and to type, and far too many to guess through the sign-in. */
function drawPassword() {
  const letter = (letters: string) => letters[randomInt(letters.length)]!
  const syllable = () => letter('bdfghjklmnprstvz') + letter('aeiou')
  const word = () => syllable() + syllable() + syllable()
  return `${word()}-${word()}-${randomInt(10, 100)}`
}
