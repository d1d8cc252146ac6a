import type { ProductAnalytics } from '@/foundation/analytics/analyticsVendors'
import { readCampaign } from '@/foundation/analytics/campaign'
import type { SessionUser } from '@/session/state/sessionSnapshot'

/** Returns a function to call with the user of each settled session. */
export function createIdentitySync(brand: string) {
  let signature = ''

  return (library: ProductAnalytics, user: SessionUser | undefined) => {
    // Uses the library's stored id, since the session may have ended while no page was open.
    const known = library.identifiedUid()
    if (known && known !== user?.uid) library.reset()

    const previous = signature
    signature = user ? [user.uid, user.email, user.name, user.image ?? '', user.locale ?? ''].join(' ') : ''
    if (!user || signature === previous) return
    library.identify(
      user.uid,
      { email: user.email, name: user.name, avatar: user.image ?? null, locale: user.locale ?? null },
      { joined_at: new Date(user.createdAt).toJSON(), initial_brand: brand, ...readCampaign() },
    )
  }
}
