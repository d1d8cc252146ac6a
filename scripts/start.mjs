// Starts the local service and the application; Ctrl-C ends both.
import concurrently from 'concurrently'

const { result } = concurrently(
  [
    { name: 'service', command: 'tsx watch --clear-screen=false service/main.ts' },
    { name: 'app', command: 'vite' },
  ],
  { killOthersOn: ['failure', 'success'], prefixColors: ['magenta', 'blue'] },
)
await result.catch(() => process.exit(1))
