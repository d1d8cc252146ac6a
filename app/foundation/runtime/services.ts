/**
 * The application's long-lived services, each provided by one start-up hook.
 * A room declares its own:
 *   declare module '@/foundation/runtime/services' { interface AppServices { $api: Client } }
 * @public
 */
// biome-ignore lint/suspicious/noEmptyInterface: rooms add their services by declaration merging
export interface AppServices {}

const services: Partial<AppServices> = {}

export function provideService<Name extends keyof AppServices>(name: Name, service: AppServices[Name]) {
  services[name] = service
}

export function useService<Name extends keyof AppServices>(name: Name): AppServices[Name] {
  const service = services[name]
  if (service === undefined) throw new Error(`The service ${String(name)} has not started`)
  return service as AppServices[Name]
}

export function findService<Name extends keyof AppServices>(name: Name): AppServices[Name] | undefined {
  return services[name]
}
