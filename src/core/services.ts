const instances = new Map<new () => object, object>()

/** The one instance of a class that the whole panel shares, made on the first request: `useService(MainService)`. */
export function useService<Service extends object>(Class: new () => Service) {
  let instance = instances.get(Class)
  if (!instance) instances.set(Class, (instance = new Class()))
  return instance as Service
}
