import { usePreference } from '@/foundation/preferences/preferences'

export const useChatBackground = () => ({ chatPreferredBackground: usePreference('chatBackground') })
