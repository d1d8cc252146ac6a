/** A robot whose face depends on the user id. */
export { default as userAvatarStyle } from '@dicebear/styles/pixelbot.json'
