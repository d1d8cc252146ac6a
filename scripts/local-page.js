// Cookies of the local service need the same host name.
if (location.hostname === 'localhost')
  location.hostname = '127.0.0.1'

  // Stands in for the bot check's own script: the local service answers every challenge with a one-time value.
;(() => {
  const service = globalThis.__RUNTIME__.public.API_ENDPOINT
  let callbacks
  let answer = ''
  globalThis.grecaptcha = {
    render(_container, options) {
      callbacks = options
      return 0
    },
    reset() {
      answer = ''
    },
    getResponse: () => answer,
    async execute() {
      try {
        const response = await fetch(`${service}/bot-check`, { method: 'POST' })
        answer = (await response.json()).value
        callbacks.callback(answer)
      } catch {
        callbacks['error-callback']()
      }
    },
  }
})()
