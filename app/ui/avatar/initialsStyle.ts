import { Style } from '@dicebear/core'
import initials from '@dicebear/styles/initials.json'

export const initialsStyle = new Style(initials)
