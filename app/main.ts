import './theme.css'
import { untilLoaded } from './shell/foundation/untilLoaded'

// The doubles of phone and desktop shell stand on the window before any module asks where it runs.
if (__DOUBLES__)
  await import('./shell/foundation/doubles/installDoubles').then((doubles) => doubles.installDoubles())

const { start } = await untilLoaded(() => import('./start'))
await start()
