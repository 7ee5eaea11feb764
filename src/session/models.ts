/** Bases of the classes that wrap records of the back end with accessors and questions of their own. */

const abstractError = () => new Error('Cannot create an instance of an abstract class')

export abstract class BaseModel<Attributes extends object = Record<string, unknown>> {
  protected _attributes: Attributes

  constructor(data?: Partial<Attributes>) {
    if (new.target === BaseModel) throw abstractError()
    this._attributes = this.withDefaults(data)
  }

  /** Known once in a collection. */
  abstract get uid(): string | number

  /** A getter, since the constructor reads it before the fields of a subclass are set. */
  protected get defaults(): Partial<Attributes> {
    return {}
  }

  get attributes() {
    return this._attributes
  }

  reset(data?: Partial<Attributes>) {
    this._attributes = this.withDefaults(data)
  }

  toJSON(): Attributes {
    try {
      return JSON.parse(JSON.stringify(this._attributes))
    } catch {
      return {} as Attributes
    }
  }

  clone(): this {
    return new (this.constructor as new (data: Attributes) => this)(this.toJSON())
  }

  private withDefaults(data?: Partial<Attributes>) {
    return { ...this.defaults, ...data } as Attributes
  }
}

type ModelClass<Model> = new (data?: never) => Model
/** What a collection takes: a model or the raw record of one. */
type Item<Model extends BaseModel<object>> = Model | Partial<Model['attributes']>

/** Models in their order, and by their uid. A subclass can be made without arguments, or `clone` fails. */
export abstract class BaseCollection<Model extends BaseModel<object>> {
  readonly models: Model[] = []
  protected readonly modelsTable = new Map<string, Model>() // a uid from the address bar is a text
  protected readonly createModel: (item: Item<Model>) => Model

  constructor(items: Item<Model>[], creator: ModelClass<Model> | ((item: Item<Model>) => Model)) {
    if (new.target === BaseCollection) throw abstractError()
    if (typeof creator !== 'function') throw new TypeError('Invalid argument type, function or class expected')
    this.createModel = isModelClass(creator)
      ? (item) => (item instanceof creator ? item : new creator(item as never))
      : (creator as (item: Item<Model>) => Model)
    this.merge(items)
  }

  get length() {
    return this.models.length
  }
  get first() {
    return this.models.at(0)
  }
  get last() {
    return this.models.at(-1)
  }

  getAll() {
    return this.models
  }
  filter(test: (model: Model) => boolean) {
    return this.models.filter(test)
  }
  find(test: (model: Model) => boolean) {
    return this.models.find(test)
  }
  findByUid(uid: Model['uid']) {
    return this.modelsTable.get(String(uid))
  }

  /** A model that is already here takes over the new one's values and keeps its place. */
  add(item: Item<Model>) {
    const model = this.createModel(item)
    const present = this.findByUid(model.uid)
    if (present) {
      present.reset(model.toJSON())
      return present
    }
    this.models.push(model)
    this.modelsTable.set(String(model.uid), model)
    return model
  }

  remove(model: Model) {
    this.removeByUid(model.uid)
  }

  removeByUid(uid: Model['uid']) {
    const model = this.findByUid(uid)
    if (!model) return
    this.models.splice(this.models.indexOf(model), 1)
    this.modelsTable.delete(String(uid))
  }

  /** Puts `next` where the model with its uid stands. */
  replace(_previous: Model, next: Model) {
    const present = this.findByUid(next.uid)
    if (!present) return
    this.models[this.models.indexOf(present)] = next
    this.modelsTable.set(String(next.uid), next)
  }

  merge(items: Item<Model>[]) {
    for (const item of items) this.add(item)
  }

  clear() {
    this.models.length = 0
    this.modelsTable.clear()
  }

  reset(items: Item<Model>[] = []) {
    this.clear()
    this.merge(items)
  }

  toJSON() {
    return this.models.map((model) => model.toJSON() as ReturnType<Model['toJSON']>)
  }

  clone() {
    const copy = new (this.constructor as new () => this)()
    for (const model of this.models) copy.add(model.clone())
    return copy
  }
}

const isModelClass = <Model>(creator: ModelClass<Model> | ((item: never) => Model)): creator is ModelClass<Model> =>
  creator.prototype instanceof BaseModel
