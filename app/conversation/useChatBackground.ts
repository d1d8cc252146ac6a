import { usePreference } from '../shell/foundation/preferences'

export const useChatBackground = () => ({ chatPreferredBackground: usePreference('chatBackground') })
