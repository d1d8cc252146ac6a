/** A robot of dots, its face chosen by the person's id. */
export { default as userAvatarStyle } from '@dicebear/styles/pixelbot.json'
